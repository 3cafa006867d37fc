/*
 * Builds paths as lists of moves, lines, curves and closings, and measures and transforms them.
 * Rectangles, ovals and arcs are put together from the same basic calls, with circles approximated
 * by cubic curves. Every change goes through `changeable`, which first copies a list that other
 * paths share; reading goes through `elements`, which also serves a path that has no list yet.
 */
#include "platform/graphics/CGPath.h"

#include "platform/graphics/ToQt.h"

#include <atomic>
#include <numbers>

namespace {

using std::numbers::pi;

CGPoint mix(CGPoint a, CGPoint b, double t) {
    return a + (b - a) * t;
}

// A curve turns back, in one direction, where its derivative is 0. Calls `visit` with every such place in 0…1.
template <class Visit>
void visitTurns(double p0, double p1, double p2, double p3, Visit visit) {
    // The derivative, divided by 3, is a·t² + b·t + c. For 0, 1, 1, 0 this gives a = 0, b = -2, c
    // = 1, and so the single turn at t = 0.5.
    const double a = p3 - 3 * p2 + 3 * p1 - p0, b = 2 * (p2 - 2 * p1 + p0), c = p1 - p0;
    const auto visitInside = [&](double t) {
        // The ends are left out because the caller adds the end points itself.
        if (t > 0 && t < 1) visit(t);
    };
    if (a == 0) {
        if (b != 0) visitInside(-c / b);
        return;
    }
    const double discriminant = b * b - 4 * a * c;
    if (discriminant < 0) return;
    // The form that does not lose its digits when `a` is tiny.
    const double q = -(b + std::copysign(std::sqrt(discriminant), b)) / 2;
    visitInside(q / a);
    // `q` is 0 only when `b` and `c` both are; the double root is then 0, which is no inner point,
    // and dividing by `q` would fail.
    if (q != 0) visitInside(c / q);
}

CGPoint pointOnCurve(CGPoint p0, CGPoint p1, CGPoint p2, CGPoint p3, double t) {
    const CGPoint middle = mix(p1, p2, t);
    return mix(mix(mix(p0, p1, t), middle, t), mix(middle, mix(p2, p3, t), t), t);
}

CGRect including(const CGRect& box, CGPoint point) {
    return box.union_({point, {}});
}

} // namespace

CGPath CGPath::rect(const CGRect& rect) {
    CGPath path;
    if (rect.isNull()) return path;
    path.move({rect.minX(), rect.minY()});
    path.addLine({rect.maxX(), rect.minY()});
    path.addLine({rect.maxX(), rect.maxY()});
    path.addLine({rect.minX(), rect.maxY()});
    path.closeSubpath();
    return path;
}

CGPath CGPath::oval(const CGRect& rect) {
    if (rect.isNull()) return {};
    CGPath circle;
    // A circle of diameter 1 around the origin, so that width and height serve directly as scale
    // factors and the middle as the shift.
    circle.addArc({}, 0.5, 0, 2 * pi, true);
    circle.closeSubpath();
    return circle.applying({rect.width(), 0, 0, rect.height(), rect.midX(), rect.midY()});
}

CGPath CGPath::roundedRect(const CGRect& rect, double cornerRadius) {
    CGPath path;
    if (rect.isNull()) return path;
    // At most half the shorter side, or opposite corners would overlap: 100 × 20 with a radius of
    // 30 gets 10. Straight pieces that shrink to nothing are still added, which keeps the list of
    // elements the same.
    const double radius = std::clamp(cornerRadius, 0.0, std::min(rect.width(), rect.height()) / 2);
    // How far the control points of a quarter circle lie from the corner.
    const double control = radius * (1 - 4 * (std::numbers::sqrt2 - 1) / 3);
    const double left = rect.minX(), right = rect.maxX(), top = rect.minY(), bottom = rect.maxY();
    path.move({left + radius, top});
    path.addLine({right - radius, top});
    path.addCurve({right, top + radius}, {right - control, top}, {right, top + control});
    path.addLine({right, bottom - radius});
    path.addCurve({right - radius, bottom}, {right, bottom - control}, {right - control, bottom});
    path.addLine({left + radius, bottom});
    path.addCurve({left, bottom - radius}, {left + control, bottom}, {left, bottom - control});
    path.addLine({left, top + radius});
    path.addCurve({left + radius, top}, {left, top + control}, {left + control, top});
    path.closeSubpath();
    return path;
}

void CGPath::move(CGPoint to) {
    changeable().push_back({Element::move, {to}});
}

void CGPath::addLine(CGPoint to) {
    // Without a current point there is nothing to draw from, so the line becomes the start of a
    // subpath. The curves below start at their first control point instead.
    if (isEmpty()) return move(to);
    changeable().push_back({Element::line, {to}});
}

void CGPath::addQuadCurve(CGPoint to, CGPoint control) {
    if (isEmpty()) move(control);
    changeable().push_back({Element::quadCurve, {control, to}});
}

void CGPath::addCurve(CGPoint to, CGPoint control1, CGPoint control2) {
    if (isEmpty()) move(control1);
    changeable().push_back({Element::curve, {control1, control2, to}});
}

void CGPath::addArc(CGPoint center, double radius, double startAngle, double endAngle, bool clockwise) {
    double sweep = clockwise ? endAngle - startAngle : startAngle - endAngle;
    // Only sweeps that reach a whole turn are one; others go the short way round to the same end.
    if (sweep >= 2 * pi) {
        sweep = 2 * pi;
    } else if (sweep < 0) {
        // `fmod` keeps the sign, so a turn is added where needed: clockwise from 0 to -pi/2
        // becomes 3·pi/2, three quarters round. Exactly one turn backwards becomes 0 and draws no
        // curve.
        sweep = std::fmod(sweep, 2 * pi);
        if (sweep < 0) sweep += 2 * pi;
    }
    // No part exceeds a quarter turn, beyond which the approximation gets visibly worse; 3·pi/2
    // takes three. The small subtraction keeps a rounding error from adding a part, and the
    // minimum of 1 prevents a division by zero.
    const int parts = std::max(1, static_cast<int>(std::ceil(sweep / (pi / 2) - 1e-9)));
    const double step = (clockwise ? sweep : -sweep) / parts;
    // Anticlockwise steps are negative, and so is the handle; that turns the tangents of `along`
    // round without a case of its own.
    const double handle = 4.0 / 3 * std::tan(step / 4) * radius;
    const auto at = [&](double angle) { return center + CGPoint{std::cos(angle), std::sin(angle)} * radius; };
    const auto along = [&](double angle) { return CGPoint{-std::sin(angle), std::cos(angle)} * handle; };

    // No line is needed when a move has just led to exactly this start. On an empty path `addLine`
    // turns into that move.
    if (isEmpty() || elements().back().kind != Element::move || currentPoint() != at(startAngle))
        addLine(at(startAngle));
    if (sweep == 0) return;
    for (int i = 0; i < parts; ++i) {
        const double from = startAngle + i * step, to = startAngle + (i + 1) * step;
        addCurve(at(to), at(from) + along(from), at(to) - along(to));
    }
}

void CGPath::closeSubpath() {
    if (!isEmpty() && elements().back().kind != Element::close) changeable().push_back({Element::close});
}

void CGPath::append(const CGPath& other) {
    if (isEmpty()) {
        *this = other;
        return;
    }
    // Holding the list here makes it shared, so when a path is appended to itself, `changeable`
    // copies it and the insertion does not read from the vector that it is changing.
    const auto added = other.shared;
    if (added) changeable().insert(shared->end(), added->begin(), added->end());
}

const std::vector<CGPath::Element>& CGPath::elements() const& {
    static const std::vector<Element> none;
    return shared ? *shared : none;
}

std::vector<CGPath::Element>& CGPath::changeable() {
    if (!shared) {
        shared = std::make_shared<std::vector<Element>>();
    } else if (shared.use_count() > 1) {
        shared = std::make_shared<std::vector<Element>>(*shared);
    } else {
        // Another thread may have let go of its copy just now: its reading ends before our writing begins.
        std::atomic_thread_fence(std::memory_order_acquire);
    }
    return *shared;
}

CGPoint CGPath::currentPoint() const {
    const auto& all = elements();
    if (all.empty()) return {};
    if (all.back().kind != Element::close) return all.back().end();
    // After closing, the pen is back where the last move began the subpath.
    const auto start =
        std::find_if(all.rbegin(), all.rend(), [](const Element& each) { return each.kind == Element::move; });
    return start == all.rend() ? CGPoint() : start->points[0];
}

CGRect CGPath::boundingBox() const {
    CGRect box = CGRect::null();
    CGPoint current, start;
    for (const auto& element : elements()) {
        if (element.kind == Element::close) {
            current = start;
            continue;
        }
        const CGPoint end = element.end();
        if (element.kind == Element::move) start = end;
        if (element.kind == Element::quadCurve || element.kind == Element::curve) {
            const bool isQuad = element.kind == Element::quadCurve;
            // A quadratic curve is the cubic one whose control points lie two thirds of the way
            // from each end to the single control point. From (0, 0) to (10, 0) with control (5,
            // 10), both get y = 6.67; the curve turns at y = 5, so the box is 5 high, not 10.
            const CGPoint control1 = isQuad ? mix(current, element.points[0], 2.0 / 3) : element.points[0];
            const CGPoint control2 = isQuad ? mix(end, element.points[0], 2.0 / 3) : element.points[1];
            const auto include = [&](double t) {
                box = including(box, pointOnCurve(current, control1, control2, end, t));
            };
            visitTurns(current.x, control1.x, control2.x, end.x, include);
            visitTurns(current.y, control1.y, control2.y, end.y, include);
        }
        box = including(box, end);
        current = end;
    }
    return box;
}

CGRect CGPath::controlPointBox() const {
    CGRect box = CGRect::null();
    for (const auto& element : elements()) {
        for (int i = 0; i < element.pointCount(); ++i)
            box = including(box, element.points[i]);
    }
    return box;
}

bool CGPath::contains(CGPoint point, FillRule rule) const {
    return toQt(*this, rule).contains(toQt(point));
}

CGPath CGPath::applying(const CGAffineTransform& transform) const {
    CGPath result;
    if (isEmpty()) return result;
    // A list of its own, so that the points can be changed in place while other paths keep theirs.
    // An empty path may have no list at all and has returned before.
    result.shared = std::make_shared<std::vector<Element>>(*shared);
    for (auto& element : *result.shared) {
        for (int i = 0; i < element.pointCount(); ++i)
            element.points[i] = ::applying(element.points[i], transform);
    }
    return result;
}
