/*
 * Passes the calls of a scroll view's delegate on to closures. Events go out through tell; the
 * question for the zoomed view goes through ask, with null as the answer to fall back on. The type
 * of the closures is left open, so that the delegate of a list can build on this class.
 */
#pragma once

#include "OrvaneKit/Callback.h"
#include "platform/ui/UIScrollView.h"

// The delegate that hands everything on to the closures of a scroll view, or of a list that has some more.
template <class Closures>
class ScrollViewAnswers : public Object, public virtual UIScrollViewDelegate {
public:
    // Needs the closures of ScrollViewDelegate by name, whatever else it has.
    Closures on;

    void scrollViewDidScroll(UIScrollView& view) override { tell(on.didScroll, view); }
    void scrollViewWillBeginDragging(UIScrollView& view) override { tell(on.willBeginDragging, view); }
    void scrollViewWillEndDragging(UIScrollView& view, CGPoint velocity, CGPoint& target) override {
        tell(on.willEndDragging, view, velocity, target);
    }
    void scrollViewDidEndDragging(UIScrollView& view, bool willDecelerate) override {
        tell(on.didEndDragging, view, willDecelerate);
        // No call of the view's own stands behind this one: it follows directly on didEndDragging,
        // and only when the contents move on.
        if (willDecelerate) tell(on.willBeginDecelerating, view);
    }
    void scrollViewDidEndDecelerating(UIScrollView& view) override { tell(on.didEndDecelerating, view); }
    void scrollViewDidEndScrollingAnimation(UIScrollView& view) override { tell(on.didEndScrollingAnimation, view); }
    void scrollViewDidChangeAdjustedContentInset(UIScrollView& view) override {
        tell(on.didChangeAdjustedContentInset, view);
    }

    Ref<UIView> viewForZooming(UIScrollView& view) override { return ask(on.viewForZoomingIn, nullptr, view); }
    void scrollViewWillBeginZooming(UIScrollView& view) override {
        // Asks viewForZoomingIn again, as the end of a zoom does too, so that closure runs more
        // often than once per zoom.
        tell(on.willBeginZooming, view, viewForZooming(view));
    }
    void scrollViewDidZoom(UIScrollView& view) override { tell(on.didZoom, view); }
    void scrollViewDidEndZooming(UIScrollView& view, double scale) override {
        tell(on.didEndZooming, view, viewForZooming(view), scale);
    }
};
