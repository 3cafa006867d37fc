#pragma once

#include "platform/ui/UIView.h"

class CircleView;
class UIButton;
class UIImageView;
class UILabel;

// One of the tools for captions: an icon with its title, and a dot while it is on.
class SubtitlesToolbarView final : public UIView {
public:
    static constexpr double height = 60;

    // The names of an image and of a text.
    SubtitlesToolbarView(const char* image, const char* title);

    // Takes a menu, too.
    const Ref<UIButton> actionButton;
    std::function<void()> actionHandler;

    bool isEnabled() const { return isUserInteractionEnabled(); }
    void setEnabled(bool isEnabled);
    bool isOn() const { return on; }
    void setOn(bool isOn);

    void layoutSubviews() override;

private:
    void buttonPressed();

    const Ref<UIImageView> imageView;
    const Ref<CircleView> indicatorView;
    const Ref<UILabel> titleLabel;
    bool on = false;
};
