#pragma once

#include "platform/graphics/Pixel.h"
#include "platform/graphics/ShrunkRows.h"

#include <QImage>
#include <QRect>
#include <QTransform>

#include <optional>

class CGImage;

// Gives the colour of each pixel of the target, also of those around the shape that it fills: edges are cut out later.
class PixelSource {
public:
    virtual ~PixelSource() = default;
    // The pixels from `begin` until `end` of the row `y`.
    virtual void read(int y, int begin, int end, Pixel* row) const = 0;
};

// A picture under any transform. Where it shrinks it stays sharp; where it meets the pixels of the target one to one,
// they are copied.
class PictureSource final : public PixelSource {
public:
    // `toPicture` leads from the target to the pixels of the image, of which `part` shows. `middle` is where the
    // picture should look best when perspective makes it shrink unevenly.
    PictureSource(const CGImage& image, const QTransform& toPicture, const QRect& part, QPointF middle);
    void read(int y, int begin, int end, Pixel* row) const override;

    // The pixels pass through unchanged.
    static bool isCopy(const QTransform& toPicture);

private:
    // At a place in 2^-32 of a pixel.
    Pixel pixelNear(std::int64_t x, std::int64_t y) const;
    void copy(int line, int shift, int begin, int end, Pixel* row) const;

    bool isCopied, isSharp = false;
    QTransform toPixels;
    QImage pixels;
    // The pixels that may be looked at.
    int left, top, right, bottom;
    // Upright and sharp.
    std::optional<ShrunkRows> rows;
};
