#pragma once

#include "platform/declarative/View.h"
#include "platform/graphics/CGPath.h"
#include "platform/layers/LayerValues.h"
#include "platform/ui/UIBlurEffect.h"

class CGContext;

// Colours that pass into one another; as a view it fills what it is offered.
struct GradientFill {
    std::vector<UIColor> colors;
    // One for each colour; none = evenly spread.
    std::vector<double> locations = {};
    CGPoint start{0.5, 0}, end{0.5, 1};
    CAGradientLayerType type = CAGradientLayerType::axial;

    View body() const;
    bool operator==(const GradientFill&) const = default;
};

// An outline for any size. As a view it is filled with the colour of the text.
class Shape {
public:
    explicit Shape(std::function<CGPath(const CGRect&)> path, std::optional<double> cornerRadius = {})
        : path(std::move(path))
        , cornerRadius(cornerRadius) {}

    // An outline that follows a number, as a ring follows how far something has come. An animated change runs through
    // all the numbers between.
    Shape(double number, std::function<CGPath(const CGRect&, double number)> path);

    View body() const;
    View fill(const UIColor& color) const;
    View fill(const GradientFill& gradient) const;
    // The line lies on the outline, or within it.
    View stroke(const UIColor& color, const StrokeStyle& style = {}) const;
    View strokeBorder(const UIColor& color, double width = 1) const;

    const std::function<CGPath(const CGRect&)> path;
    // Of a rectangle, which layers can clip without a mask.
    const std::optional<double> cornerRadius;
    const double number = 0;
    const std::function<CGPath(const CGRect&, double)> pathOfNumber;
};

Shape Rectangle();
Shape RoundedRectangle(double cornerRadius);
Shape Capsule();
Shape Ellipse();
// The largest that fits.
Shape Circle();

// Frosted glass over what lies behind.
View Material(UIBlurEffect::Style style = UIBlurEffect::Style::systemMaterialDark);

// Whatever the function paints.
View Canvas(std::function<void(CGContext&, CGSize)> paint);
