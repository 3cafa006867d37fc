#pragma once

#include "platform/graphics/Pixel.h"
#include "platform/metal/MTLBuffer.h"

#include <QRect>

class CGImage;

// A picture that changes, premultiplied 0xAARRGGBB. It is clear at first.
class MTLTexture final : public Object {
public:
    // Nothing when memory does not hold it.
    static Ref<MTLTexture> withSize(int width, int height);
    MTLTexture(int width, int height, const Ref<MTLBuffer>& memory)
        : width(width)
        , height(height)
        , memory(memory) {}

    Pixel* at(int x, int y) const { return memory->contents<Pixel>() + std::ptrdiff_t(y) * width + x; }

    // A part of it for layers, without a copy: nobody may paint there before `reader` has expired.
    struct Shown {
        Ref<CGImage> image;
        std::weak_ptr<const void> reader;
    };
    Shown show(const QRect& part) const;

    const int width, height;

private:
    const Ref<MTLBuffer> memory;
};
