#pragma once

#include "platform/layers/Digest.h"
#include "platform/layers/LayerDrawing.h"
#include "platform/layers/LayerValues.h"

// The filled and stroked path of a shape layer.
class ShapeDrawing final : public LayerDrawing {
public:
    // The shape must have a path.
    explicit ShapeDrawing(const ShapeValues& shape);

    CGRect bounds() const override;
    void paint(QPainter& painter) const override;
    Digest digest() const;

private:
    ShapeValues shape;
};

// A colour that is a picture: it tiles from the top left of the bounds and goes on around them.
class PatternDrawing final : public LayerDrawing {
public:
    PatternDrawing(const UIColor& color, const CGRect& bounds);

    CGRect bounds() const override { return area; }
    void paint(QPainter& painter) const override;
    Digest digest() const;

private:
    UIColor color;
    CGRect area;
};
