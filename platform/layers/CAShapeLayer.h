#pragma once

#include "platform/layers/CALayer.h"

// A path, filled and stroked, over the contents of the layer.
class CAShapeLayer : public CALayer {
public:
    CAShapeLayer() { values.kind = ShapeValues(); }

    const std::optional<CGPath>& path() const { return shape().path; }
    void setPath(const std::optional<CGPath>& path) { set(shape().path, path); }
    const UIColor& fillColor() const { return shape().fillColor; }
    void setFillColor(const UIColor& color) { set(shape().fillColor, color); }
    FillRule fillRule() const { return shape().fillRule; }
    void setFillRule(FillRule rule) { set(shape().fillRule, rule); }
    const UIColor& strokeColor() const { return shape().strokeColor; }
    void setStrokeColor(const UIColor& color) { set(shape().strokeColor, color); }
    const StrokeStyle& stroke() const { return shape().stroke; }
    void setStroke(const StrokeStyle& stroke) { set(shape().stroke, stroke); }
    // The part of the lines that shows, 0…1.
    double strokeEnd() const { return shape().strokeEnd; }
    void setStrokeEnd(double end) { set(shape().strokeEnd, end); }

private:
    ShapeValues& shape() { return std::get<ShapeValues>(values.kind); }
    const ShapeValues& shape() const { return std::get<ShapeValues>(values.kind); }
};
