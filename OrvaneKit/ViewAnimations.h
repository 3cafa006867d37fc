#pragma once

#include <functional>

class UIView;
struct CGPoint;

// Ways for a view to come, to go and to call for attention. One that has left stays where it went until it is shown
// again.

// An edge of the superview, or a direction. None stands for the place itself.
enum class SimpleAnimationEdge { none, top, bottom, left, right };

struct AnimationTiming {
    double duration;
    double delay = 0;
    std::function<void(bool finished)> completion = {};
};

// Only a view that is quite clear comes, and only one that is quite opaque goes: otherwise nothing happens, and nobody
// is told.
UIView& fadeIn(UIView& view, AnimationTiming timing);
UIView& fadeOut(UIView& view, AnimationTiming timing);

// From beyond an edge and out over it, with a further way in points.
UIView& slideIn(UIView& view, SimpleAnimationEdge from, AnimationTiming timing);
UIView& slideIn(UIView& view, SimpleAnimationEdge from, CGPoint further, AnimationTiming timing);
UIView& slideOut(UIView& view, SimpleAnimationEdge to, AnimationTiming timing);
UIView& slideOut(UIView& view, SimpleAnimationEdge to, CGPoint further, AnimationTiming timing);
// The same on a spring, and after a short run-up.
UIView& bounceIn(UIView& view, SimpleAnimationEdge from, AnimationTiming timing);
UIView& bounceIn(UIView& view, SimpleAnimationEdge from, CGPoint further, AnimationTiming timing);
UIView& bounceOut(UIView& view, SimpleAnimationEdge to, AnimationTiming timing);
UIView& bounceOut(UIView& view, SimpleAnimationEdge to, CGPoint further, AnimationTiming timing);

UIView& popIn(UIView& view, double fromScale, AnimationTiming timing);
UIView& popOut(UIView& view, double toScale, AnimationTiming timing);

// Twice, the second time half as far; by a part of the size of the view.
UIView& hop(UIView& view, SimpleAnimationEdge toward, double amount, AnimationTiming timing);
// Less and less; without a direction, this way and that.
UIView& shake(UIView& view, SimpleAnimationEdge toward, double amount, AnimationTiming timing);
