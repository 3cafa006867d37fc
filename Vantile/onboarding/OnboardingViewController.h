#pragma once

#include "platform/ui/UIViewController.h"

class OnboardingBackgroundView;
class OnboardingImageView;
class OnboardingProgressView;
class OnboardingSubtitleView;
class OnboardingTitleView;
class UIButton;

// Three slides that fly in and out on one screen, after a short play of bands.
class OnboardingViewController final : public UIViewController {
public:
    OnboardingViewController();

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    void layOut();
    void revealFirstSlide();
    void showSlide(int number);
    void nextButtonPressed();

    const Ref<OnboardingBackgroundView> background;
    const Ref<OnboardingTitleView> titleLabel;
    const Ref<OnboardingSubtitleView> subtitleLabel;
    const Ref<OnboardingImageView> imageView;
    const Ref<OnboardingProgressView> progressView;
    const Ref<UIButton> nextButton;
    int currentSlide = 1;
    // The former slide is still on its way out.
    bool isChanging = false;
};
