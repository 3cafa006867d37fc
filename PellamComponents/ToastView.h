#pragma once

#include "PellamComponents/PopupDelegate.h"
#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UIView.h"

class FocusRing;
class Timer;
class UIButton;
class UIImage;
class UIImageView;
class UILabel;
class UILongPressGestureRecognizer;
class UIPanGestureRecognizer;
class UIStackView;

// How a toast looks. Without a colour of its own it lies on the usual glass.
struct ToastType {
    UIColor textColor;
    std::optional<UIColor> backgroundColor = {};
    Ref<UIImage> image = {};
};

// A short message that comes down over everything and leaves by itself, by a tap, or upwards by a finger:
//
//     const auto toast = make<ToastView>();
//     toast->setTitle(localized("viewer.downloading"));
//     toast->setDismisTimer();
//     toast->showNotification();
class ToastView final : public UIView, public UIGestureRecognizerDelegate {
public:
    ToastView();
    ~ToastView() override;

    // What they say may change while the toast is there.
    const Ref<UILabel> titleLabel, subtitleLabel;
    const Ref<UIImageView> imageView;
    const Ref<UIButton> closeButton;
    void setTitle(const QString& title);
    void setMessage(const QString& message);
    // Without one the texts take its room.
    void setImage(const Ref<UIImage>& image);
    void setTextColor(const UIColor& color);
    // In place of the orange glass; nothing changes it back.
    void setBackgroundColor(const UIColor& color) override;
    // All three at once.
    const std::optional<ToastType>& type() const { return look; }
    void setType(const ToastType& type);

    // In seconds from now; by itself as long as it takes to read the texts. With 0 it stays, and has a button to close
    // it.
    void setDismisTimer(std::optional<double> delay = {});
    // Hears of that button.
    void setCancelHandlerBlock(std::function<void()> handler) { cancelHandler = std::move(handler); }
    // With an action a tap does that, and the toast stays. Who has no mouse gets there by the next Tab.
    std::function<void()> onTap;
    Weak<PopupDelegate> delegate;

    void showNotification();
    void hide();

    bool canBecomeFirstResponder() const override { return onTap && !didHide; }
    bool becomeFirstResponder() override;
    bool keyPressed(const UIKey& key) override;

protected:
    void didBecomeFirstResponder() override;
    void didResignFirstResponder() override;

private:
    bool shouldReceiveTouch(const UIGestureRecognizer&, const UITouch& touch) override;
    bool shouldRecognizeSimultaneously(const UIGestureRecognizer&, const UIGestureRecognizer&) override { return true; }

    void cancelButtonPressed();
    void handlePress(UILongPressGestureRecognizer& press);
    void handlePan(UIPanGestureRecognizer& pan);
    void flyAway(double velocity);
    CGPoint restCenter() const;
    void springBack();
    void restartTimer();
    // Only the first reason to go counts.
    void makeRoomForWords(double most);
    bool beginLeaving();
    void leave();

    const Ref<UIView> glass, surface;
    const Ref<UIStackView> row;
    std::optional<ToastType> look;
    std::function<void()> cancelHandler;
    double dismissDelay = 0;
    Ref<Timer> dismissTimer;
    std::unique_ptr<FocusRing> focusRing;
    Weak<UIView> keysBelow;
    double restHeight = 0;
    double pressStart = 0;
    bool panMoved = false;
    bool isDismissing = false;
    bool didHide = false;
};

// Leaves by itself when it has been read, unless the time is 0.
Ref<ToastView> showToast(const QString& title, const QString& message, std::optional<double> seconds = {});
