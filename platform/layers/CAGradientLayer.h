#pragma once

#include "platform/layers/CALayer.h"

// Colours that pass into one another. Without a size of its own it fills the layer that holds it.
class CAGradientLayer : public CALayer {
public:
    CAGradientLayer() { values.kind = GradientValues(); }

    CAGradientLayerType type() const { return gradient().type; }
    void setType(CAGradientLayerType type) { set(gradient().type, type); }
    const std::vector<UIColor>& colors() const { return gradient().colors; }
    void setColors(const std::vector<UIColor>& colors) { set(gradient().colors, colors); }
    // One for each colour; none = evenly spread. They may repeat for a hard edge, start above 0 and pass 1.
    const std::vector<double>& locations() const { return gradient().locations; }
    void setLocations(const std::vector<double>& locations) { set(gradient().locations, locations); }
    // In parts of the bounds. Axial: from the first colour to the last. Radial: the middle, and the corner of a box
    // around it that the last colour touches. Conic: the middle, and where the first colour lies.
    CGPoint startPoint() const { return gradient().startPoint; }
    void setStartPoint(CGPoint point) { set(gradient().startPoint, point); }
    CGPoint endPoint() const { return gradient().endPoint; }
    void setEndPoint(CGPoint point) { set(gradient().endPoint, point); }

    void setBounds(const CGRect& bounds) override {
        set(gradient().fillsContainer, false);
        CALayer::setBounds(bounds);
    }

private:
    GradientValues& gradient() { return std::get<GradientValues>(values.kind); }
    const GradientValues& gradient() const { return std::get<GradientValues>(values.kind); }
};
