#pragma once

#include "platform/foundation/Object.h"

class UIView;

enum class Anchor {
    left,
    top,
    right,
    bottom,
    centerX,
    centerY,
    width,
    height,
    // Of another view, which leaves some room there.
    leftMargin,
    topMargin,
    rightMargin,
    bottomMargin
};

// Holds an anchor of a view at one of another view, plus a constant that may change. `UIView::pin` makes them.
class Pin final : public Object {
public:
    Pin(UIView& view, Anchor own, const UIView* other, Anchor theirs, double constant);

    double constant() const { return distance; }
    void setConstant(double constant);

private:
    friend class PinLayout;

    const Weak<UIView> view;
    const Anchor own;
    const Anchor theirs;
    // None stands for the superview, or, for a width or height, for a measure of its own.
    const Weak<const UIView> other;
    const bool hasOther;
    double distance;
};
