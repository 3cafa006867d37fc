#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/graphics/PictureSource.h"
#include "platform/layers/LayerValues.h"

#include <QTransform>

#include <vector>

class ColorSource final : public PixelSource {
public:
    explicit ColorSource(Pixel color)
        : color(color) {}
    void read(int y, int begin, int end, Pixel* row) const override;

private:
    Pixel color;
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
