#pragma once

#include "PellamComponents/PopupDelegate.h"
#include "platform/ui/UIView.h"

class Pin;
class UIButton;
class UIImage;
class UILabel;

// A banner with a hint for people who use something for the first time. It floats above the screen: add it to the
// window, put it where it belongs, and show it. A tap or a stroke to the right takes it away.
class TutorialView final : public UIView {
public:
    TutorialView();

    void setTitle(const QString& title);
    void setMessage(const QString& message);
    void setTextColor(const UIColor& color);
    // The sign of the tool that it is about, before the words.
    void setImage(const Ref<UIImage>& image);
    // In seconds from now. With 0 it stays, and has a button to close it.
    void setDismisTimer(double delay);
    // Hears of that button.
    void setCancelHandlerBlock(std::function<void()> handler) { cancelHandler = std::move(handler); }
    Weak<PopupDelegate> delegate;

    void showNotification();
    void hide();

private:
    void cancelButtonPressed();
    void dismissNotificationOnTap();

    const Ref<UILabel> titleLabel, subtitleLabel;
    const Ref<UIButton> closeButton;
    Ref<Pin> textStart;
    std::function<void()> cancelHandler;
};
