#pragma once

#include "PellamComponents/SliderComponent.h"

class UIGestureRecognizer;

// The slider of a strip: a thin grey line, to be tapped or dragged anywhere on its height.
class SmallSlider final : public SliderComponent {
public:
    explicit SmallSlider(const CGRect& frame = {});

    // Count from the next layout on.
    double sliderHeight = 6, thumbWidth = 24;
    // Only kept, for whoever places the slider.
    double thresholdWidth = 12, thresholdValue = 0.5;

    CGSize intrinsicContentSize() const override { return {noIntrinsicMetric, height}; }
    void layoutSubviews() override { layOut(); }

protected:
    void didInit() override;
    void updateUI(bool animated) override;
    void stateDidChange() override;
    std::unique_ptr<FocusRing> makeFocusRing() const override;

private:
    static constexpr double height = 56;

    void touched(UIGestureRecognizer& gesture);
    void layOut();

    const Ref<UIView> strip, track, thumb;
};
