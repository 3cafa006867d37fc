#pragma once

#include "platform/foundation/Task.h"

#include <QString>

#include <optional>

class EditorGroupModel;
class EditorModel;
class EditorPreviewModel;
class UIImage;

// What was copied last stays for all pages, until the program ends or something else is copied anywhere.
namespace EditorClipboard {

void copy(const Ref<EditorPreviewModel>& element, double pageRatio);
// Gives other programs the picture of what was just copied, which takes a while.
Task<> offerPicture(Ref<EditorPreviewModel> element);
// With all that is in it; other programs get nothing.
void copy(const EditorGroupModel& folder, double pageRatio);

// A small round one, which stands for what was copied. Nothing when another program has copied something since.
Ref<UIImage> picture();

// A new element or folder like the copied one, a little beside it and in its shape. Its id; nothing when another
// program has copied something since, or there is nothing at all.
std::optional<QString> paste(EditorModel& page);

} // namespace EditorClipboard
