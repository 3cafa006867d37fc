#pragma once

#include "platform/layers/LayerDrawing.h"

#include <memory>

class VectorImage;

// A symbol or another picture without pixels on a layer: sharp at every size.
class VectorDrawing final : public LayerDrawing {
public:
    VectorDrawing(std::shared_ptr<const VectorImage> image, const CGRect& rect);

    CGRect bounds() const override { return rect; }
    void paint(QPainter& painter) const override;

private:
    const std::shared_ptr<const VectorImage> image;
    const CGRect rect;
};
