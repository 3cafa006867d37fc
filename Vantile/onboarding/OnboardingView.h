#pragma once

#include "platform/ui/UIView.h"

class UIImageView;
class UILabel;

// A page with a picture, a title and a subtitle.
class OnboardingView final : public UIView {
public:
    OnboardingView();

    const Ref<UIImageView> imageView;
    const Ref<UILabel> titleLabel, subtitleLabel;
};
