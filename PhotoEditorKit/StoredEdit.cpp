/*
 * Decodes a stored edit and reads its pictures along with it. Bytes that fail to decode give
 * nothing rather than an error, and a picture that is absent or unreadable is simply null.
 */
#include "PhotoEditorKit/StoredEdit.h"

#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

namespace {

Ref<CGImage> picture(const std::optional<QByteArray>& data) {
    const Ref<UIImage> image = data ? UIImage::fromData(*data) : nullptr;
    return image ? upright(image)->cgImage() : nullptr;
}

} // namespace

// Only the values and the crop state are copied, so the encoded pictures don't stay in memory
// twice. A crop picture without a crop state is ignored.
StoredEdit::StoredEdit(const EditState& stored)
    : state{.values = stored.values, .cropState = stored.cropState}
    , bakedBase(picture(stored.bakedBasePNG))
    , cropBase(stored.cropState ? picture(stored.cropBasePNG) : nullptr) {}

std::optional<StoredEdit> StoredEdit::read(const QByteArray& bytes) {
    try {
        return StoredEdit(decodeJSON<EditState>(bytes));
    } catch (const Error&) {
        return std::nullopt;
    }
}
