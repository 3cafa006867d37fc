/*
 * Makes textures in plain memory and shows parts of them to layers without copying.
 */
#include "platform/metal/MTLTexture.h"

#include "platform/graphics/CGImage.h"

Ref<MTLTexture> MTLTexture::withSize(int width, int height) {
    if (width <= 0 || height <= 0 || !isBearable(width, height)) return nullptr;
    const auto memory = MTLBuffer::withLength(std::size_t(width) * std::size_t(height) * sizeof(Pixel));
    return memory ? make<MTLTexture>(width, height, memory) : nullptr;
}

MTLTexture::Shown MTLTexture::show(const QRect& part) const {
    using Reader = std::shared_ptr<const Ref<MTLBuffer>>;
    // The image's cleanup deletes this holder, and `reader` expires when no copy of the image uses
    // the memory any longer. Until then the buffer lives on, even without its texture.
    auto* reader = new Reader(std::make_shared<const Ref<MTLBuffer>>(memory));
    const QImage pixels(
        reinterpret_cast<const uchar*>(at(part.left(), part.top())), part.width(), part.height(),
        qsizetype(width) * qsizetype(sizeof(Pixel)), QImage::Format_ARGB32_Premultiplied,
        [](void* reader) { delete static_cast<Reader*>(reader); }, reader);
    return {make<CGImage>(pixels), *reader};
}
