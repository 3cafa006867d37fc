#pragma once

// How far an animation has come when a part of its time has passed: a curve from (0, 0) to (1, 1) with two control
// points.
struct CAMediaTimingFunction {
    double x1 = 0, y1 = 0;
    double x2 = 1, y2 = 1;

    static constexpr CAMediaTimingFunction linear() { return {}; }
    static constexpr CAMediaTimingFunction easeIn() { return {0.42, 0, 1, 1}; }
    static constexpr CAMediaTimingFunction easeOut() { return {0, 0, 0.58, 1}; }
    static constexpr CAMediaTimingFunction easeInEaseOut() { return {0.42, 0, 0.58, 1}; }

    double operator()(double time) const;

    bool operator==(const CAMediaTimingFunction&) const = default;
};
