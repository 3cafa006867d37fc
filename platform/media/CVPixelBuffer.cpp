/*
 * Holds pixels in a `QImage` and puts off clearing them until they are needed. Buffers made by
 * size or from shared memory start fresh; `baseAddress` and `image` clear them once, while
 * `addressForOverwriting` only drops the mark.
 */
#include "platform/media/CVPixelBuffer.h"

#include "platform/graphics/CGImage.h"
#include "platform/media/PixelMemory.h"

#include <cstring>
#include <new>

CVPixelBuffer::CVPixelBuffer(CGSize size)
    : size_(size)
    , image_(int(std::lround(size.width)), int(std::lround(size.height)), QImage::Format_ARGB32_Premultiplied)
    , isFresh(true) {
    // `QImage` does not throw: a size that rounds to zero or a lack of memory shows only here.
    if (image_.isNull()) throw std::bad_alloc();
}

CVPixelBuffer::CVPixelBuffer(CGSize size, const std::shared_ptr<PixelMemory>& memory)
    : size_(size)
    , image_(memory->lend())
    , isFresh(true) {}

CVPixelBuffer::CVPixelBuffer(QImage pixels)
    : CVPixelBuffer({double(pixels.width()), double(pixels.height())}, pixels) {}

CVPixelBuffer::CVPixelBuffer(CGSize size, QImage pixels)
    : size_(size)
    , image_(std::move(pixels)) {}

uchar* CVPixelBuffer::baseAddress() {
    clearIfFresh();
    return image_.bits();
}

uchar* CVPixelBuffer::addressForOverwriting() {
    // Otherwise a later `image` would wipe out what was written.
    isFresh = false;
    return image_.bits();
}

void CVPixelBuffer::setOpaque() {
    image_.reinterpretAsFormat(QImage::Format_RGB32);
}

Ref<CGImage> CVPixelBuffer::image() const {
    clearIfFresh();
    return make<CGImage>(image_);
}

void CVPixelBuffer::clearIfFresh() const {
    if (!isFresh) return;
    std::memset(image_.bits(), 0, std::size_t(image_.sizeInBytes()));
    isFresh = false;
}
