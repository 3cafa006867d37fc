/*
 * Cuts a path into lines and curves, finds points on them and walks along them by length. The
 * overloads of `at` give point and direction for each kind, `tangentAt` makes an angle of the
 * direction, and `advance` sends a positive distance to `walk`. A walk ends with a tangent, or
 * with the length it used up if the section is too short.
 */
#include "PathText/PathSection.h"

namespace {

// Curves are measured by so many short lines.
constexpr int chords = 1000;

// The direction is the derivative and not of length 1; only its angle is used.
struct Motion {
    CGPoint point;
    CGPoint direction;
};

Motion at(const PathLineSection& line, double t) {
    const CGPoint way = line.end - line.start;
    return {line.start + way * t, way};
}

Motion at(const PathQuadCurveSection& curve, double t) {
    const double u = 1 - t;
    const auto& [p0, p1, p2] = curve;
    return {p0 * (u * u) + p1 * (2 * t * u) + p2 * (t * t), (p1 - p0) * (2 * u) + (p2 - p1) * (2 * t)};
}

Motion at(const PathCurveSection& curve, double t) {
    const double u = 1 - t;
    const auto& [p0, p1, p2, p3] = curve;
    return {p0 * (u * u * u) + p1 * (3 * t * u * u) + p2 * (3 * t * t * u) + p3 * (t * t * t),
            (p1 - p0) * (3 * u * u) + (p2 - p1) * (6 * t * u) + (p3 - p2) * (3 * t * t)};
}

PathSectionStep walk(const PathLineSection& line, double length, const PathTangent& from) {
    const double whole = distance(line.start, line.end), rest = (1 - from.t) * whole;
    // On a line of 100 from t = 0.25 the rest is 75: a length of 50 leads to t = 0.75, one of 80
    // returns 75. A line without length returns 0 before anything is divided by it.
    if (length > rest || whole == 0) return rest;
    return tangentAt(line, from.t + length / whole);
}

template <class Curve>
PathSectionStep walk(const Curve& curve, double length, const PathTangent& from) {
    double walked = 0, t = from.t;
    CGPoint here = from.point;
    while (t < 1) {
        const double next = std::min(t + 1.0 / chords, 1.0);
        const CGPoint there = at(curve, next).point;
        const double chord = distance(here, there);
        // Goes part of the last chord: from t = 0.5 with a chord of 2 and 0.5 still to go, t grows
        // by a quarter of 0.001. The chord cannot be 0 here, as `walked` is still below `length`.
        if (walked + chord >= length) return tangentAt(curve, t + (next - t) * (length - walked) / chord);
        walked += chord;
        t = next;
        here = there;
    }
    return walked;
}

} // namespace

std::vector<PathSection> sections(const CGPath& path) {
    std::vector<PathSection> found;
    // Where closing leads to: to the first start since the last closing.
    std::optional<CGPoint> start;
    CGPoint current;
    for (const CGPath::Element& element : path.elements()) {
        const auto& points = element.points;
        switch (element.kind) {
        case CGPath::Element::move:
            break;
        case CGPath::Element::line:
            found.push_back(PathLineSection{current, points[0]});
            break;
        case CGPath::Element::quadCurve:
            found.push_back(PathQuadCurveSection{current, points[0], points[1]});
            break;
        case CGPath::Element::curve:
            found.push_back(PathCurveSection{current, points[0], points[1], points[2]});
            break;
        case CGPath::Element::close:
            found.push_back(PathLineSection{current, start.value_or(CGPoint())});
            current = start.value_or(CGPoint());
            start.reset();
            continue;
        }
        if (!start) start = element.kind == CGPath::Element::move ? points[0] : CGPoint();
        current = element.end();
    }
    return found;
}

PathTangent tangentAt(const PathSection& section, double t) {
    const auto [point, direction] = std::visit([t](const auto& each) { return at(each, t); }, section);
    // Without a direction, as on a line of no length, the angle is 0.
    return {t, point, std::atan2(direction.y, direction.x)};
}

PathSectionStep advance(const PathSection& section, double distance, const PathTangent& from) {
    if (distance <= 0) return from;
    return std::visit([&](const auto& each) { return walk(each, distance, from); }, section);
}
