/*
 * Marks a pan once it has gone far enough and restarts its translation from there; reset() clears
 * the mark for the next gesture.
 */
#include "Vantile/canvas/ThresholdPanGesture.h"

void ThresholdPanGesture::touchesMoved(const UITouches& touches, const UIEvent& event) {
    UIPanGestureRecognizer::touchesMoved(touches, event);
    const double threshold = touches.size() == 1 ? 30 : 60;
    if (exceeded || distance(translationIn(view()), {}) <= threshold) return;
    exceeded = true;
    setTranslation({}, view());
}

void ThresholdPanGesture::reset() {
    UIPanGestureRecognizer::reset();
    exceeded = false;
}
