#include "platform/ui/ScrollMotion.h"

#include "platform/layers/CAMediaTimingFunction.h"

#include <algorithm>
#include <cmath>

namespace {

// Closer than this is there.
constexpr double near = 0.25;
// Of the ends of the contents, per second.
constexpr double stiffness = 11;

double springLength(double offset, double velocity) {
    const double swing = std::abs(offset) + std::abs(velocity) / stiffness;
    return swing <= near ? 0 : (std::log(swing / near) + 2.5) / stiffness;
}

} // namespace

ScrollMotion ScrollMotion::gliding(double from, double to, double perMillisecond) {
    ScrollMotion motion(to);
    motion.from = from;
    motion.kind = Kind::gliding;
    motion.decay = -std::log(perMillisecond) * 1000;
    motion.length = std::max(std::log(std::abs(to - from) / near) / motion.decay, 0.0);
    return motion;
}

ScrollMotion ScrollMotion::bouncing(double from, double to, double perMillisecond, double end) {
    ScrollMotion motion = gliding(from, to, perMillisecond);
    const double left = to - end;
    motion.kind = Kind::spring;
    motion.springBegin = std::log((to - from) / left) / motion.decay;
    motion.springVelocity = left * motion.decay;
    motion.to = end;
    motion.length = motion.springBegin + springLength(0, motion.springVelocity);
    return motion;
}

ScrollMotion ScrollMotion::returning(double from, double end, double velocity) {
    ScrollMotion motion(end);
    motion.from = from;
    motion.kind = Kind::spring;
    motion.springOffset = from - end;
    motion.springVelocity = velocity;
    motion.length = springLength(motion.springOffset, velocity);
    return motion;
}

ScrollMotion ScrollMotion::animated(double from, double to, double duration) {
    ScrollMotion motion(to);
    motion.from = from;
    motion.kind = Kind::animated;
    motion.length = duration;
    return motion;
}

ScrollMotion ScrollMotion::movedBy(double way) const {
    ScrollMotion moved = *this;
    moved.from += way;
    moved.to += way;
    return moved;
}

double ScrollMotion::at(double time) const {
    if (time >= length) return to;
    switch (kind) {
    case Kind::still:
        return to;
    case Kind::gliding:
        return to + (from - to) * std::exp(-decay * time);
    case Kind::spring:
        return time < springBegin ? glideAt(time) : springAt(time - springBegin);
    case Kind::animated:
        return from + (to - from) * CAMediaTimingFunction::easeInEaseOut()(time / length);
    }
    return to;
}

double ScrollMotion::glideAt(double time) const {
    const double target = to + springVelocity / decay;
    return target + (from - target) * std::exp(-decay * time);
}

// Without swinging to the other side.
double ScrollMotion::springAt(double time) const {
    return to + (springOffset + (springVelocity + stiffness * springOffset) * time) * std::exp(-stiffness * time);
}
