#pragma once

#include "platform/ui/UIView.h"

#include <functional>

// Lies over all screens while one makes way for another: nobody touches what is moving, and the next change waits for
// its turn.
class ScreenChange final : public UIView {
public:
    explicit ScreenChange(const CGRect& frame)
        : UIView(frame) {}

    // Only while none is under way.
    static Ref<ScreenChange> begin(UIWindow& window);
    static bool isUnderWay(const UIWindow& window) { return in(window) != nullptr; }
    // Runs `work` at once, or after the change that is under way.
    static void whenOver(UIWindow& window, std::function<void()> work);

    // The completion comes before those who wait.
    void end(const std::function<void()>& completion);

    void touchesBegan(const UITouches&, const UIEvent&) override {}
    void touchesMoved(const UITouches&, const UIEvent&) override {}
    void touchesEnded(const UITouches&, const UIEvent&) override {}
    void touchesCancelled(const UITouches&, const UIEvent&) override {}

private:
    static Ref<ScreenChange> in(const UIWindow& window);

    std::vector<std::function<void()>> waiting;
};
