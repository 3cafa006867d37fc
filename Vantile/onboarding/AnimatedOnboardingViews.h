#pragma once

#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"

// The parts of a slide. Each comes and goes in its own way.

class OnboardingTitleView : public UILabel {
public:
    void appear() { appear(0); }
    void disappear();

protected:
    void appear(double delay);
};

// A moment after the title.
class OnboardingSubtitleView final : public OnboardingTitleView {
public:
    void appear() { OnboardingTitleView::appear(0.5); }
};

class OnboardingImageView final : public UIImageView {
public:
    void appear();
    void disappear();
};

// How far the person has come, in three steps.
class OnboardingProgressView final : public UIView {
public:
    static constexpr CGSize size{100, 4};

    OnboardingProgressView();

    void showFirst();
    void moveToSecond();
    void moveToThird();

private:
    const Ref<CALayer> sLayer;
};
