#pragma once

#include "platform/ui/ReadTogether.h"
#include "platform/ui/UIView.h"

#include <functional>

// The page. Fingers beside it are on it, too: so an item can be caught again that was dragged out.
class CanvasView final : public UIView, public ReadTogether {
public:
    using UIView::UIView;

    // The Tab key gets here, and then the arrows choose among what is on the page.
    bool canBecomeFirstResponder() const override { return true; }
    std::function<void(bool isReached)> reached;

    bool pointInside(CGPoint point) const override {
        return superview() && superview()->bounds().contains(convertTo(superview(), point));
    }

protected:
    void didBecomeFirstResponder() override { reached(true); }
    void didResignFirstResponder() override { reached(false); }
};
