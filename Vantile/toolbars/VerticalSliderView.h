#pragma once

#include "PellamComponents/SliderComponent.h"

class CAShapeLayer;
class UIGestureRecognizer;

// A slider that stands upright: a wedge, wide above, which fills from its tip.
class VerticalSliderView final : public SliderComponent {
public:
    explicit VerticalSliderView(const CGRect& frame = {});

    void layoutSubviews() override { layOut(); }

protected:
    void didInit() override;
    void updateUI(bool animated) override;

private:
    void touched(UIGestureRecognizer& gesture);
    void layOut();

    const Ref<CAShapeLayer> track, fill;
    const Ref<CALayer> filled;
    const Ref<UIView> thumb;
};
