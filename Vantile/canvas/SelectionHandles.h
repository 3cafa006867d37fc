#pragma once

#include "platform/ui/UIGestureRecognizer.h"
#include "platform/ui/UITouch.h"
#include "platform/ui/UIView.h"

#include <array>

// White discs on the corners of the selected item. Whoever has no second finger drags one of them to size the item, and
// the ring around it to turn the item. This view takes the fingers, which belong to the canvas.
class SelectionHandles final : public UIView, public UIGestureRecognizerDelegate {
public:
    explicit SelectionHandles(const Ref<UIGestureRecognizer>& drag);

    // Shows the discs in the points of the canvas. Apart, because they stay bright where the canvas ends.
    const Ref<UIView> discsView = make<UIView>();

    // On the round corners of the line around an item that has this scale, on a canvas that is seen at that one.
    void surround(const UIView& item, double scale, double zoom);

    enum class Grip { none, size, turn };
    Grip grip(CGPoint point) const;

    void setHidden(bool isHidden) override;
    bool pointInside(CGPoint point) const override { return grip(point) != Grip::none; }
    bool shouldReceiveTouch(const UIGestureRecognizer&, const UITouch& touch) override { return !touch.isOfHand(); }

private:
    bool isWithinItem(CGPoint point) const;

    std::array<Ref<UIView>, 4> discs;
    // From the middle of a disc. Within the item, the ring is narrower.
    double discReach = 0, ringReach = 0, innerRingReach = 0;
};
