#pragma once

#include <vector>

class Coder;

// A knot of a curve that tells how fast a clip plays, from its trimmed start (position 0) to its end (1). Curves are
// sorted by position; fewer than two points are no curve.
struct SpeedCurvePoint {
    double position = 0;
    double speed = 1;

    void fields(Coder& c);
    bool operator==(const SpeedCurvePoint&) const = default;
};

// 0.1…5. The curve passes through all of its points.
double speedCurveSpeed(const std::vector<SpeedCurvePoint>& points, double position);

// How long the part from `start` to `end` plays, where 1 is the clip at normal speed.
double speedCurveDuration(const std::vector<SpeedCurvePoint>& points, double start, double end);
