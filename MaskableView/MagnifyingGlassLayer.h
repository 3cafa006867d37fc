#pragma once

#include "platform/layers/CAShapeLayer.h"

#include <utility>

class UIColor;

// A round glass beside the finger that hides what it paints on. It shows the photo there, enlarged, under its mask,
// with a ring as large as the brush in the middle.
class MagnifyingGlassLayer final : public CALayer {
public:
    MagnifyingGlassLayer(const UIColor& borderColor, double radius, double borderWidth);

    // From the finger to the middle of the glass, which comes closer near the left and the upper edge.
    static CGPoint placementOffset(CGPoint finger);

    double radius() const { return bounds().width() / 2; }
    // What lies under the photo where it is cut away.
    void setGround(const UIColor& color) { ground->setBackgroundColor(color); }
    void setOriginalImage(const Ref<CGImage>& photo) {
        imageLayer->setContents(photo);
        removedLayer->setContents(photo);
    }
    // How much is seen of what is cut away.
    void setRemovedOpacity(float opacity) { removedLayer->setOpacity(opacity); }
    // Lies over the photo in that frame.
    void setRim(const Ref<CGImage>& rim, const CGRect& frame);

    // In points of the view that is magnified.
    double brushSize = 20;
    double scale = 2;

    // The part of the view that it would show around a point.
    CGRect partAround(CGPoint point) const;
    // The glass lies beside the point by `offset`. `mask` lies in `maskFrame`, in a view of that size.
    void update(CGPoint point, CGPoint offset, const Ref<CGImage>& mask, const CGRect& maskFrame, CGSize viewSize);

private:
    // As large as the view, and enlarged.
    const Ref<CALayer> content = make<CALayer>(), ground = make<CALayer>(), removedLayer = make<CALayer>();
    const Ref<CALayer> imageLayer = make<CALayer>(), rimLayer = make<CALayer>(), maskLayer = make<CALayer>();
    const Ref<CAShapeLayer> ring = make<CAShapeLayer>();
};
