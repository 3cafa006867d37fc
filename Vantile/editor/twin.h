#pragma once

#include "platform/foundation/Object.h"

class EditorGroupModel;
class EditorPreviewModel;

// Copies with ids of their own, which can stand on the same page.
Ref<EditorPreviewModel> twin(const EditorPreviewModel& element);
// A little beside the source, so that both are seen.
Ref<EditorPreviewModel> twinBeside(const EditorPreviewModel& element);
// So is this, with its elements.
Ref<EditorGroupModel> twin(const EditorGroupModel& folder);

// How far a copy lies from its source, in parts of the page.
constexpr double besideSource = 0.01;
