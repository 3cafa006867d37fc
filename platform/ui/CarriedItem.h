#pragma once

#include "platform/ui/UIView.h"

class EdgeScrolling;
class UIScrollView;

// A picture of a cell that a finger carries through a list. Near an end of what is in sight the list scrolls on.
class CarriedItem final : public Object {
public:
    // Places of the finger are in the window.
    CarriedItem(UIScrollView& list, UIView& cell, CGPoint finger, const UIColor& surface, bool staysInColumn,
                std::function<void()> moved);
    ~CarriedItem() override;

    void follow(CGPoint finger);
    // In the points of the list.
    CGPoint finger() const;
    CGRect frame() const { return view->frame(); }
    // May be told another place while it is on its way.
    void landAt(const CGRect& frame, std::function<void()> landed);
    bool isLanding() const { return landings > 0; }

private:
    void place();

    const Weak<UIScrollView> list;
    const Ref<UIView> view;
    const bool staysInColumn;
    const std::function<void()> moved;
    CGPoint hand;
    // From the finger to the centre.
    CGPoint grip;
    const Ref<EdgeScrolling> scrolling;
    unsigned landings = 0;
};
