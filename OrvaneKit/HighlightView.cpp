/*
 * Scales a view by scaleBy when a touch begins and back to 1 when it ends or is cancelled, each
 * time after UIView has had the event.
 */
#include "OrvaneKit/HighlightView.h"

#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/ViewEffects.h"

HighlightView::HighlightView(bool needHighlight, double scaleBy)
    : needHighlight(needHighlight)
    , scaleBy(scaleBy) {}

void HighlightView::touchesBegan(const UITouches& touches, const UIEvent& event) {
    UIView::touchesBegan(touches, event);
    if (withVibro) Vibrate(VibroStyle::minimal);
    // needHighlight is handed on, not tested, so the call is made either way.
    animateHighlight(*this, scaleBy, needHighlight);
}

void HighlightView::touchesEnded(const UITouches& touches, const UIEvent& event) {
    UIView::touchesEnded(touches, event);
    animateHighlight(*this, 1, needHighlight);
}

void HighlightView::touchesCancelled(const UITouches& touches, const UIEvent& event) {
    UIView::touchesCancelled(touches, event);
    animateHighlight(*this, 1, needHighlight);
}
