#pragma once

#include <QString>

class EditorPreviewModel;

// What an element is called in lists: by its words, or by what it is.
QString elementTitle(const EditorPreviewModel& element);
