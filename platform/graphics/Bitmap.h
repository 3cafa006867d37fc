#pragma once

#include "platform/graphics/Pixel.h"

#include <QImage>
#include <QRect>

#include <cstring>

// The pixels of a part of the target. Their memory is used again and again, since fresh memory costs more than most
// things that are painted on it.
struct Bitmap {
    Bitmap() = default;
    // Clear at first. Throws `std::bad_alloc`.
    explicit Bitmap(const QRect& area);
    // Holds anything at first: for whoever paints every pixel.
    static Bitmap unpainted(const QRect& area);

    void clear() { std::memset(image.bits(), 0, std::size_t(image.sizeInBytes())); }

    // Within the area.
    Pixel* at(int x, int y) { return reinterpret_cast<Pixel*>(image.scanLine(y - area.top())) + (x - area.left()); }
    const Pixel* at(int x, int y) const {
        return reinterpret_cast<const Pixel*>(image.constScanLine(y - area.top())) + (x - area.left());
    }

    QImage image;
    QRect area;
};
