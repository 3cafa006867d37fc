#pragma once

#include "platform/ui/UIView.h"

#include <array>

// White discs on the corners of the selected item. Whoever has no second finger drags one of them to size and to turn
// the item. This view takes the fingers, which belong to the canvas.
class SelectionHandles final : public UIView {
public:
    explicit SelectionHandles(const Ref<UIGestureRecognizer>& drag);

    // Shows the discs in the points of the canvas. Apart, because they stay bright where the canvas ends.
    const Ref<UIView> discsView = make<UIView>();

    // On the round corners of the line around an item, on a canvas that is seen at that scale.
    void surround(const UIView& item, double zoom);

    void setHidden(bool isHidden) override;
    bool pointInside(CGPoint point) const override;

private:
    std::array<Ref<UIView>, 4> discs;
    double reach = 0;
};
