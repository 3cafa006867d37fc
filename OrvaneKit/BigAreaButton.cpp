/*
 * A button that can fade under the finger, takes touches by its own rectangle and reports the end
 * of its menu.
 */
#include "OrvaneKit/BigAreaButton.h"

#include "OrvaneKit/Callback.h"

BigAreaButton::BigAreaButton(bool needHightLight)
    : needHightLight(needHightLight) {}

void BigAreaButton::setHighlighted(bool isHighlighted) {
    UIButton::setHighlighted(isHighlighted);
    if (needHightLight) setAlpha(isHighlighted ? 0.5 : 1);
}

bool BigAreaButton::pointInside(CGPoint point) const {
    const CGSize size = bounds().size;
    // Negative insets move the corner out and add to the size: bounds of 40 by 20 with -14 all
    // round give 68 by 48 from (-14, -14).
    return CGRect(hitInsets.left, hitInsets.top, size.width - hitInsets.left - hitInsets.right,
                  size.height - hitInsets.top - hitInsets.bottom)
        .contains(point);
}

void BigAreaButton::menuWillEnd() {
    UIButton::menuWillEnd();
    tell(onContextMenuEnd);
}
