#include "platform/media/CVPixelBuffer.h"

#include "platform/graphics/CGImage.h"
#include "platform/media/PixelMemory.h"

#include <cstring>
#include <new>

CVPixelBuffer::CVPixelBuffer(CGSize size)
    : size_(size)
    , image_(int(std::lround(size.width)), int(std::lround(size.height)), QImage::Format_ARGB32_Premultiplied) {
    if (image_.isNull()) throw std::bad_alloc();
    image_.fill(0);
}

CVPixelBuffer::CVPixelBuffer(CGSize size, const std::shared_ptr<PixelMemory>& memory)
    : size_(size)
    , image_(memory->lend()) {
    std::memset(image_.bits(), 0, std::size_t(image_.sizeInBytes()));
}

CVPixelBuffer::CVPixelBuffer(QImage pixels)
    : size_{double(pixels.width()), double(pixels.height())}
    , image_(std::move(pixels)) {}

Ref<CGImage> CVPixelBuffer::image() const {
    return make<CGImage>(image_);
}
