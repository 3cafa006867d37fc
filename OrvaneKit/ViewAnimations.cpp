/*
 * Brings views in, sends them away and draws attention to them by animating transform and alpha,
 * while the layout stays as it is. Slides, bounces and pops that come in share `comeBack`, which
 * jumps to a start state and animates to the identity transform; moves in several stages share
 * `follow`, which turns a list of steps into keyframes. The functions return the view without
 * waiting for the animation, and the completion is moved out of `timing`, so it can be handed over
 * only once.
 */
#include "OrvaneKit/ViewAnimations.h"

#include "platform/ui/UIView.h"

namespace {

using Edge = SimpleAnimationEdge;

// Just outside of the superview.
CGPoint edgeOffset(const UIView& view, Edge edge) {
    // Without a superview there is no edge to cross: the offset is zero, and only the further way
    // of the caller is left.
    if (!view.superview()) return {};
    const CGRect frame = view.frame();
    const CGSize room = view.superview()->frame().size;
    switch (edge) {
    case Edge::none:
        return {};
    case Edge::top:
        // A frame from y 100 to 150 moves by -150, so its lower side ends at the top of the
        // superview.
        return {0, -frame.maxY()};
    case Edge::bottom:
        // In a superview 800 high, a frame that begins at y 700 moves down by 100.
        return {0, room.height - frame.minY()};
    case Edge::left:
        return {-frame.maxX(), 0};
    case Edge::right:
        return {room.width - frame.minX(), 0};
    }
    return {};
}

CGPoint direction(Edge edge) {
    switch (edge) {
    case Edge::none:
        return {};
    case Edge::top:
        return {0, -1};
    case Edge::bottom:
        return {0, 1};
    case Edge::left:
        return {-1, 0};
    case Edge::right:
        return {1, 0};
    }
    return {};
}

CGAffineTransform moved(CGPoint way) {
    return CGAffineTransform::translation(way.x, way.y);
}

CGAffineTransform scaled(double factor) {
    return CGAffineTransform::scale(factor, factor);
}

UIView& comeBack(UIView& view, const CGAffineTransform& from, double alpha, double damping, double velocity,
                 AnimationTiming& timing) {
    // If the caller is itself inside an animation, the jump to the start state would be animated
    // too without this.
    UIView::performWithoutAnimation([&] {
        view.setHidden(false);
        view.setAlpha(alpha);
        view.setTransform(from);
    });
    UIView::animate(
        {.duration = timing.duration,
         .delay = timing.delay,
         .curve = CAMediaTimingFunction::easeOut(),
         .springDamping = damping,
         .springVelocity = velocity},
        [&] {
            view.setTransform({});
            // The end is full alpha whatever the start was, so a half clear view that slides in
            // becomes opaque.
            view.setAlpha(1);
        },
        std::move(timing.completion));
    return view;
}

struct Step {
    double start, duration;
    CGAffineTransform transform;
};

// Between its steps the view rests.
UIView& follow(UIView& view, const std::vector<Step>& steps, const CAMediaTimingFunction& curve,
               AnimationTiming& timing, std::optional<double> lastAlpha = {}) {
    UIView::animateKeyframes(
        {.duration = timing.duration, .delay = timing.delay, .curve = curve},
        [&] {
            for (const Step& step : steps) {
                // Start and duration are parts of the whole: {0.4, 0.6} in an animation of 2
                // seconds runs from 0.8 to 2 seconds.
                UIView::addKeyframe(step.start, step.duration, [&] {
                    view.setTransform(step.transform);
                    // Comparing addresses finds the last step, which works only while the loop
                    // takes the steps by reference.
                    if (lastAlpha && &step == &steps.back()) view.setAlpha(*lastAlpha);
                });
            }
        },
        std::move(timing.completion));
    return view;
}

// Slows down at each turn.
constexpr CAMediaTimingFunction smooth = CAMediaTimingFunction::easeInEaseOut();

} // namespace

UIView& fadeIn(UIView& view, AnimationTiming timing) {
    if (view.alpha() != 0) return view;
    // A clear view may be hidden as well, and alpha alone would not show it.
    view.setHidden(false);
    UIView::animate(
        {.duration = timing.duration, .delay = timing.delay}, [&] { view.setAlpha(1); }, std::move(timing.completion));
    return view;
}

UIView& fadeOut(UIView& view, AnimationTiming timing) {
    if (view.alpha() != 1) return view;
    UIView::animate(
        {.duration = timing.duration, .delay = timing.delay, .curve = CAMediaTimingFunction::easeOut()},
        [&] { view.setAlpha(0); }, std::move(timing.completion));
    return view;
}

UIView& slideIn(UIView& view, Edge from, AnimationTiming timing) {
    return slideIn(view, from, {}, std::move(timing));
}

UIView& slideIn(UIView& view, Edge from, CGPoint further, AnimationTiming timing) {
    // With a damping of 2 the spring settles without swinging past its goal, unlike the 0.58 of
    // `bounceIn`.
    return comeBack(view, moved(edgeOffset(view, from) + further), view.alpha(), 2, 0, timing);
}

UIView& slideOut(UIView& view, Edge to, AnimationTiming timing) {
    return slideOut(view, to, {}, std::move(timing));
}

UIView& slideOut(UIView& view, Edge to, CGPoint further, AnimationTiming timing) {
    const CGPoint way = edgeOffset(view, to) + further;
    UIView::animate(
        {.duration = timing.duration, .delay = timing.delay, .curve = CAMediaTimingFunction::easeOut()},
        [&] { view.setTransform(moved(way)); }, std::move(timing.completion));
    return view;
}

UIView& bounceIn(UIView& view, Edge from, AnimationTiming timing) {
    return bounceIn(view, from, {}, std::move(timing));
}

UIView& bounceIn(UIView& view, Edge from, CGPoint further, AnimationTiming timing) {
    return comeBack(view, moved(edgeOffset(view, from) + further), view.alpha(), 0.58, 3, timing);
}

UIView& bounceOut(UIView& view, Edge to, AnimationTiming timing) {
    return bounceOut(view, to, {}, std::move(timing));
}

UIView& bounceOut(UIView& view, Edge to, CGPoint further, AnimationTiming timing) {
    const CGPoint way = edgeOffset(view, to) + further;
    // For a way of 300 the view first backs off by 60, rests until 0.4 of the time, and then
    // travels to 300.
    return follow(view, {{0, 0.2, moved(way * -0.2)}, {0.4, 0.6, moved(way)}}, smooth, timing);
}

UIView& popIn(UIView& view, double fromScale, AnimationTiming timing) {
    return comeBack(view, scaled(fromScale), 0, 0.55, 3, timing);
}

UIView& popOut(UIView& view, double toScale, AnimationTiming timing) {
    // It swells to 1.1 first; the fade to 0 belongs to the last step, so it begins only at half
    // time.
    return follow(view, {{0, 0.2, scaled(1.1)}, {0.5, 0.5, scaled(toScale)}}, smooth, timing, 0);
}

UIView& hop(UIView& view, Edge toward, double amount, AnimationTiming timing) {
    const CGPoint way{direction(toward).x * amount * view.bounds().width(),
                      direction(toward).y * amount * view.bounds().height()};
    // Without a direction the way is zero and the hop becomes growth: an amount of 0.2 scales to
    // 1.1, and to 1.05 the second time.
    const double growth = toward == Edge::none ? amount / 2 : 0;
    const auto away = [&](double part) { return scaled(1 + growth * part).concatenating(moved(way * part)); };
    return follow(view, {{0, 0.28, away(1)}, {0.28, 0.28, {}}, {0.56, 0.28, away(0.5)}, {0.84, 0.16, {}}},
                  CAMediaTimingFunction::linear(), timing);
}

UIView& shake(UIView& view, Edge toward, double amount, AnimationTiming timing) {
    constexpr double step = 0.125, fading = -0.85;
    const CGPoint to = direction(toward == Edge::none ? Edge::bottom : toward);
    CGPoint way{to.x * amount * view.bounds().width(), to.y * amount * view.bounds().height()};
    std::vector<Step> steps;
    for (int i = 0; i < 7; ++i) {
        steps.push_back({i * step, step, moved(way)});
        // A quarter turn after every other step leads through both axes. From (0, 10) the places
        // are (0, 10), (-8.5, 0), (7.2, 0), (0, 6.1), (0, -5.2) and so on.
        if (toward == Edge::none && i % 2 == 0) way = {way.y, -way.x};
        way = way * fading;
    }
    // The last eighth leads home; without it the view would stay out of place.
    steps.push_back({7 * step, step, {}});
    return follow(view, steps, smooth, timing);
}
