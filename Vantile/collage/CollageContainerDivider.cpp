#include "Vantile/collage/CollageContainerDivider.h"

#include "Vantile/collage/CollagePath.h"
#include "platform/layers/CAShapeLayer.h"

CollageContainerDivider::CollageContainerDivider(const QString& pathString, const UIColor& borderColor,
                                                 double borderWidth)
    : UIView({}, make<CAShapeLayer>())
    , pathString(pathString) {
    setUserInteractionEnabled(false);
    line().setFillColor(UIColor::clear());
    setBorderColor(borderColor);
    setBorderWidth(borderWidth);
}

CAShapeLayer& CollageContainerDivider::line() const {
    return static_cast<CAShapeLayer&>(*layer());
}

void CollageContainerDivider::setBorderColor(const UIColor& color) {
    line().setStrokeColor(color);
}

void CollageContainerDivider::setBorderWidth(double width) {
    line().setStroke({.lineWidth = width, .cap = LineCap::round, .join = LineJoin::round});
    setHidden(width <= 0);
}

void CollageContainerDivider::layoutSubviews() {
    line().setPath(CollagePath::path(pathString, bounds().size));
}
