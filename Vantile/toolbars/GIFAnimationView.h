#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"

class BigSlider;
class UIButton;
class UILabel;

// How often and how fast a moving sticker plays.
class GIFAnimationView final : public ToolbarView {
public:
    // Stands for a sticker without end.
    static constexpr float repeatForeverValue = 1000;

    GIFAnimationView();

    std::function<void(float)> repeatCountChanged;
    std::function<void(double)> speedChanged;
    // Tells nobody.
    void show(float repeatCount, double speed);

    double preferredHeight() const override { return 340; }
    void layoutSubviews() override;

private:
    void choose(float repeatCount);
    void updateRepeatControls();

    const Ref<UIButton> onceButton, foreverButton, minusButton, plusButton;
    const Ref<UILabel> repeatCountLabel, descriptionLabel;
    const Ref<BigSlider> speedSlider;
    float currentRepeatCount = repeatForeverValue;
    // Comes back after "forever".
    int count = 1;
};
