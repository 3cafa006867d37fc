#pragma once

#include "platform/foundation/Task.h"

class EditorModel;
class EditorPreviewModel;

// What was copied last stays for all pages, until the program ends or something else is copied anywhere.
namespace EditorClipboard {

// Other programs get its picture.
Task<> copy(Ref<EditorPreviewModel> element, double pageRatio);
// A new element like the copied one, a little beside it and in its shape. Nothing when another program has copied
// something since, or there is nothing at all.
Ref<EditorPreviewModel> paste(const EditorModel& page);

} // namespace EditorClipboard
