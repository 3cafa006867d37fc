#pragma once

#include "platform/foundation/Object.h"

class EditorModel;
struct CGSize;

// How large a page can become as a picture or a film, in pixels. Films depend on the memory of the computer.
CGSize largestRenderSize(const EditorModel& page);
bool canImproveQuality(const EditorModel& page);

// From now on the page is exported as large as that. It can be taken back.
void improveQuality(EditorModel& page);
