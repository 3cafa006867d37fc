#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/layers/LayerValues.h"

#include <QTransform>

#include <vector>

// Gives the colour of each pixel of the target, also of those around the shape that it fills: edges are cut out later.
class PixelSource {
public:
    virtual ~PixelSource() = default;
    // The pixels from `begin` until `end` of the row `y`.
    virtual void read(int y, int begin, int end, Pixel* row) const = 0;
};

class ColorSource final : public PixelSource {
public:
    explicit ColorSource(Pixel color)
        : color(color) {}
    void read(int y, int begin, int end, Pixel* row) const override;

private:
    Pixel color;
};

// A picture under any transform. Where it shrinks, its pixels are averaged; where it meets the pixels of the target one
// to one, they are copied.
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

    bool isCopied;
    QTransform toPixels;
    QImage pixels;
    // The pixels that may be looked at.
    int left, top, right, bottom;
};

class GradientSource final : public PixelSource {
public:
    // `toLayer` leads from the target to the layer.
    GradientSource(const GradientValues& gradient, const CGRect& bounds, const QTransform& toLayer);
    void read(int y, int begin, int end, Pixel* row) const override;

private:
    template <class Place>
    void readColors(int y, int begin, int end, Pixel* row, Place place) const;

    CAGradientLayerType type;
    // From the target to a space where the gradient runs from 0 to 1: along x, or away from (0, 0).
    QTransform toGradient;
    // The colours between the first and the last location, evenly spread.
    double firstLocation = 0;
    double perLocation = 0;
    std::vector<Pixel> colors;
};

class BitmapSource final : public PixelSource {
public:
    explicit BitmapSource(const Bitmap& bitmap)
        : bitmap(bitmap) {}
    // Clear around the bitmap.
    void read(int y, int begin, int end, Pixel* row) const override;

private:
    const Bitmap& bitmap;
};
