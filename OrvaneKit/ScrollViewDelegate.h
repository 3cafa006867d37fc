#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <functional>

class UIScrollView;
class UIView;

// What a scroll view tells and asks. Where there is no closure, it does what it does by itself.
struct ScrollViewDelegate {
    std::function<void(UIScrollView&)> didScroll;
    std::function<void(UIScrollView&)> willBeginDragging;
    // The contents come to rest at the target, which may be changed.
    std::function<void(UIScrollView&, CGPoint velocity, CGPoint& targetContentOffset)> willEndDragging;
    std::function<void(UIScrollView&, bool willDecelerate)> didEndDragging;
    std::function<void(UIScrollView&)> willBeginDecelerating;
    std::function<void(UIScrollView&)> didEndDecelerating;
    std::function<void(UIScrollView&)> didEndScrollingAnimation;
    std::function<void(UIScrollView&)> didChangeAdjustedContentInset;

    std::function<Ref<UIView>(UIScrollView&)> viewForZoomingIn;
    std::function<void(UIScrollView&, const Ref<UIView>&)> willBeginZooming;
    std::function<void(UIScrollView&)> didZoom;
    std::function<void(UIScrollView&, const Ref<UIView>&, double scale)> didEndZooming;
};

// Gives a view closures instead of a delegate:
//
//     updateWithHandler(*view, [](ScrollViewDelegate& on) {
//         on.didScroll = [](UIScrollView& view) { … };
//     });
//
// Those of earlier calls stay until they are set anew. Another delegate of the view hears nothing more. Closures that
// need the view capture it weakly. On a table or a collection view this sets the closures of that.
UIScrollView& updateWithHandler(UIScrollView& view, const std::function<void(ScrollViewDelegate&)>& handler);

// Leaves the view without a delegate.
void clearClosureDelegates(UIScrollView& view);
