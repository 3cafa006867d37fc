/*
 * Shows a part of a view enlarged in a circle, by moving and scaling layers like those of the view
 * under a fixed round edge. The constructor builds the tree once; update() then places everything
 * for each new point, with the scale and the brush size that were set before. The ring stays
 * outside the enlarged content, so its line does not grow thicker.
 */
#include "MaskableView/MagnifyingGlassLayer.h"

#include "MaskableView/checkerboard.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIColor.h"

using namespace Qt::StringLiterals;

MagnifyingGlassLayer::MagnifyingGlassLayer(const UIColor& borderColor, double radius, double borderWidth) {
    setBounds({0, 0, 2 * radius, 2 * radius});
    setCornerRadius(radius);
    setMasksToBounds(true);
    setBackgroundColor(UIColor::black());
    setBorderColor(borderColor);
    setBorderWidth(borderWidth);
    // With the anchor in the upper left corner, the position is where the origin of the view lies
    // in the glass.
    content->setAnchorPoint({});
    content->addSublayer(ground);
    removedLayer->setOpacity(0);
    content->addSublayer(removedLayer);
    content->addSublayer(imageLayer);
    imageLayer->addSublayer(rimLayer);
    imageLayer->setMask(maskLayer);
    addSublayer(content);
    ring->setFrame(bounds());
    ring->setStrokeColor(UIColor::named(u"systemYellow"_s));
    ring->setStroke({.lineWidth = 2});
    ring->setFillColor(UIColor::clear());
    addSublayer(ring);
}

CGPoint MagnifyingGlassLayer::placementOffset(CGPoint finger) {
    constexpr double usual = -75, nearEdge = 150;
    // Away from the edges the glass is up and to the left. At x = 0 it is 75 to the right, and at
    // y = 0 level with the finger.
    return {usual + std::max(nearEdge - finger.x, 0.0), usual + 0.5 * std::max(nearEdge - finger.y, 0.0)};
}

void MagnifyingGlassLayer::setRim(const Ref<CGImage>& rim, const CGRect& frame) {
    rimLayer->setFrame(frame);
    rimLayer->setContents(rim);
}

CGRect MagnifyingGlassLayer::partAround(CGPoint point) const {
    const double reach = radius() / scale;
    return {point.x - reach, point.y - reach, 2 * reach, 2 * reach};
}

void MagnifyingGlassLayer::update(CGPoint point, CGPoint offset, const Ref<CGImage>& mask, const CGRect& maskFrame,
                                  CGSize viewSize) {
    setPosition(point + offset);
    const CGRect whole{{}, viewSize};
    content->setBounds(whole);
    content->setTransform(CATransform3D::from(CGAffineTransform::scale(scale, scale)));
    // This brings the point to the middle: with radius 75, scale 2 and point (100, 40) the content
    // lies at (-125, -5), and its (200, 80) falls on (75, 75).
    content->setPosition(CGPoint{radius(), radius()} - point * scale);
    // Squares go on beyond the photo.
    ground->setFrame(checkerboardAround(whole, partAround(point)));
    removedLayer->setFrame(whole);
    imageLayer->setFrame(whole);
    maskLayer->setFrame(maskFrame);
    maskLayer->setContents(mask);
    const double size = brushSize * scale;
    ring->setPath(CGPath::oval({radius() - size / 2, radius() - size / 2, size, size}));
}
