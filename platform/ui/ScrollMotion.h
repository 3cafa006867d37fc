#pragma once

// How an offset moves by itself, in one direction: a place for each time since the start.
class ScrollMotion {
public:
    ScrollMotion() = default;

    // Stays.
    explicit ScrollMotion(double place)
        : from(place)
        , to(place) {}
    // Loses the same part of its speed in each millisecond and comes to rest at the target.
    static ScrollMotion gliding(double from, double to, double perMillisecond);
    // The same, but an end of the contents lies on the way: it swings beyond that and comes back.
    static ScrollMotion bouncing(double from, double to, double perMillisecond, double end);
    // From beyond an end back to it.
    static ScrollMotion returning(double from, double end, double velocity);
    // Eases in and out.
    static ScrollMotion animated(double from, double to, double duration);

    // The same movement elsewhere.
    ScrollMotion movedBy(double way) const;

    double at(double time) const;
    double duration() const { return length; }
    double target() const { return to; }

private:
    enum class Kind { still, gliding, spring, animated };

    double glideAt(double time) const;
    double springAt(double time) const;

    Kind kind = Kind::still;
    double from = 0;
    double to = 0;
    double length = 0;
    // Per second.
    double decay = 0;
    // When the spring takes over, and with which speed.
    double springBegin = 0;
    double springOffset = 0;
    double springVelocity = 0;
};
