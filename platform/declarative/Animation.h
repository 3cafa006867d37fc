#pragma once

#include "platform/declarative/AnyValue.h"
#include "platform/declarative/Layout.h"
#include "platform/ui/UIViewAnimation.h"

#include <functional>
#include <optional>

// How a change is shown. Without a curve of its own it takes a good third of a second.
struct Animation : UIViewAnimation {
    static Animation linear(double duration = 0.35) { return along(CAMediaTimingFunction::linear(), duration); }
    static Animation easeIn(double duration = 0.35) { return along(CAMediaTimingFunction::easeIn(), duration); }
    static Animation easeOut(double duration = 0.35) { return along(CAMediaTimingFunction::easeOut(), duration); }
    static Animation easeInOut(double duration = 0.35) {
        return along(CAMediaTimingFunction::easeInEaseOut(), duration);
    }
    // Swings once in `response` seconds; a damping of 1 lets it come to rest without.
    static Animation spring(double response = 0.5, double damping = 0.825) {
        return {UIViewAnimation::spring(response, damping)};
    }

    Animation after(double seconds) const;
    Animation repeatForever(bool autoreverses = true) const;

private:
    static Animation along(const CAMediaTimingFunction& curve, double duration) {
        return {UIViewAnimation{.duration = duration, .curve = curve}};
    }
};

// What `changes` writes is shown as a movement. What was written before it shows at once, so that a view which has just
// come can move from where it began.
void withAnimation(const Animation& animation, const std::function<void()>& changes);
inline void withAnimation(const std::function<void()>& changes) {
    withAnimation(Animation::easeInOut(), changes);
}

// How a view comes while changes are animated, and, the other way round, how it goes. By default it fades.
struct Transition {
    double opacity = 1;
    double scale = 1;
    // Where it comes from, in parts of its own size.
    CGPoint way;
    // Comes from where another one with this identity was that goes at the same time.
    std::optional<Identity> origin = {};

    static Transition fade() { return {.opacity = 0}; }
    static Transition scaled(double from) { return {.scale = from}; }
    // From above is Top.
    static Transition move(const Alignment& edge) { return {.way = {edge.x * 2 - 1, edge.y * 2 - 1}}; }
    Transition combined(const Transition& other) const;
};
