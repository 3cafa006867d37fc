#pragma once

#include "platform/foundation/Object.h"

class QByteArray;
class UIImage;

namespace PhotoEditorRenderer {

// The photo with the adjustments of a stored `EditState`; whoever asks crops it afterwards. One pixel a point. Nothing
// when the state cannot be read. `base` is the picture under the adjustments, where the state itself doesn't hold it.
Ref<UIImage> render(const Ref<UIImage>& image, const QByteArray& stateData, const Ref<UIImage>& base = nullptr);

} // namespace PhotoEditorRenderer
