#pragma once

#include "platform/foundation/Object.h"

class QByteArray;
class UIImage;

namespace PhotoEditorRenderer {

// The photo with the adjustments of a stored `EditState`; whoever asks crops it afterwards. One pixel a point. Nothing
// when the state cannot be read.
Ref<UIImage> render(const Ref<UIImage>& image, const QByteArray& stateData);

} // namespace PhotoEditorRenderer
