#pragma once

#include "platform/declarative/ScreenBar.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UIPresentationController.h"

// A screen in a navigation stack.
class HostedScreen final : public UIHostingController {
public:
    HostedScreen(const View& root, const Environment& around);

    void show(const View& root, const Environment& around);
    void viewWillAppear(bool animated) override;
    void removeFromParent() override;

    // What its contents say about the bar.
    ScreenBar bar{*this};
    // Called when it has left the stack.
    std::function<void()> gone;

private:
    void learn(Environment around);
};

// A presented stack of screens.
class SheetScreen final : public UINavigationController, public UIAdaptivePresentationControllerDelegate {
public:
    explicit SheetScreen(const Ref<HostedScreen>& root);

    void viewDidDisappear(bool animated) override;
    bool keyPressed(const UIKey& key) override;
    bool presentationControllerShouldDismiss(UIPresentationController&) override;
    bool programMayEnd() override;

    // Asked before a person closes the sheet, or the program around it.
    enum class Leaving { sheet, program };
    std::function<bool(Leaving)> mayLeave;

    const Ref<HostedScreen> root;
    std::function<void()> gone;
};

// The one that shows the place, however deep its controllers lie in each other.
HostedScreen* screenAround(UIViewController* controller);

// Esc and Alt+Left go back where there is a way, Ctrl+R loads anew. Without a focus keys begin at the outermost screen,
// while the one that they are meant for lies within.
bool takeKey(UIViewController& screen, const UIKey& key);

// True below a navigation stack.
extern const EnvironmentKey<bool> hasNavigation;
