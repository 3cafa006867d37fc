#pragma once

#include "platform/ui/UIView.h"

class CAShapeLayer;

// Dims all that lies outside of the canvas. A border frames the canvas while it is chosen as a whole, or while
// something is held over it that can be dropped there.
class SpotlightView final : public UIView {
public:
    explicit SpotlightView(const CGRect& frame = {});

    // Of the canvas. Those of all pages are round or square.
    double cornerRadius() const;
    static bool hasRoundCorners();
    void setRoundCorners(bool areRound);

    bool isSelected() const { return selected; }
    void setSelected(bool isSelected);
    void setActive(bool isActive);

    // The place of the canvas; how it is moved, zoomed and turned there, around its middle, is `pathTransform`.
    void updateSpotlight(const CGRect& rect, double duration);
    const CGRect& previousRect() const { return hole; }
    CGAffineTransform pathTransform;

private:
    void frameCanvas(const UIColor& color, double cornerRadius, bool isVisible);
    double defaultCornerRadius() const;

    const Ref<CAShapeLayer> spotlightMask;
    const Ref<UIView> dimmingView = make<UIView>();
    const Ref<UIView> borderView = make<UIView>();
    CGRect hole;
    bool selected = false;
};
