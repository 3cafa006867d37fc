/*
 * Shrinks a button to 0.97 of its size when a touch begins and brings it back to 1 when the touch
 * ends or is cancelled, each time after UIButton has had the event.
 */
#include "OrvaneKit/HighlightButton.h"

#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/ViewEffects.h"

HighlightButton::HighlightButton(bool shouldHighlight, bool shouldVibro)
    : shouldHighlight(shouldHighlight)
    , shouldVibro(shouldVibro) {}

void HighlightButton::touchesBegan(const UITouches& touches, const UIEvent& event) {
    UIButton::touchesBegan(touches, event);
    show(0.97);
}

void HighlightButton::touchesEnded(const UITouches& touches, const UIEvent& event) {
    UIButton::touchesEnded(touches, event);
    show(1);
}

void HighlightButton::touchesCancelled(const UITouches& touches, const UIEvent& event) {
    UIButton::touchesCancelled(touches, event);
    show(1);
    if (shouldHighlight && shouldVibro) Vibrate(VibroStyle::minimal);
}

void HighlightButton::show(double scale) {
    // The flag is tested here, so the effect itself is always asked for in full.
    if (shouldHighlight) animateHighlight(*this, scale, true);
}
