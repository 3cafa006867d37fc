#pragma once

#include "platform/graphics/Pixel.h"

#include <QImage>
#include <QRect>

#include <cstring>
#include <new>

// The pixels of a part of the target.
struct Bitmap {
    Bitmap() = default;
    // Clear at first.
    explicit Bitmap(const QRect& area)
        : image(area.size(), QImage::Format_ARGB32_Premultiplied)
        , area(area) {
        if (area.isEmpty()) return;
        if (image.isNull()) throw std::bad_alloc();
        clear();
    }

    void clear() { std::memset(image.bits(), 0, std::size_t(image.sizeInBytes())); }

    // Within the area.
    Pixel* at(int x, int y) { return reinterpret_cast<Pixel*>(image.scanLine(y - area.top())) + (x - area.left()); }
    const Pixel* at(int x, int y) const {
        return reinterpret_cast<const Pixel*>(image.constScanLine(y - area.top())) + (x - area.left());
    }

    QImage image;
    QRect area;
};
