/*
 * Draws a speed curve over the length of a clip and lets its points be dragged. A pan picks the
 * point near its start, moves it with the finger and reports all points through onCommit at the
 * end. Drawing and dragging share the plot area and one logarithmic speed scale, so a point stays
 * under the finger. Changes to points or duration ask for a new drawing, which reads the current
 * state.
 */
#include "Vantile/video/SpeedCurveEditorView.h"

#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextLayout.h"
#include "platform/ui/UIPanGestureRecognizer.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// In the order top, left, bottom, right. The wide left and bottom margins hold the labels for
// speed and time.
constexpr UIEdgeInsets insets{14, 36, 24, 14};
constexpr double slowest = 0.1, fastest = 5;
const double decades = std::log10(fastest / slowest);
constexpr double labelLeft = 4, labelRise = 6, labelDrop = 5;

UIColor lamp() {
    return UIColor::named(u"systemYellow"_s);
}

CGPath line(CGPoint from, CGPoint to) {
    CGPath path;
    path.move(from);
    path.addLine(to);
    return path;
}

TextLayout words(const QString& text, double size, UIFont::Weight weight, const UIColor& color) {
    return TextLayout(NSAttributedString(text, {.font = UIFont::system(size, weight), .foregroundColor = color}));
}

TextLayout axisLabel(const QString& text) {
    return words(text, 9, UIFont::Weight::regular, UIColor::gray(1, 0.5));
}

} // namespace

SpeedCurveEditorView::SpeedCurveEditorView() {
    addGestureRecognizer(make<UIPanGestureRecognizer>(this, &SpeedCurveEditorView::pan));
    setNeedsDisplay();
}

void SpeedCurveEditorView::setPoints(const std::vector<SpeedCurvePoint>& next) {
    points = next;
    setNeedsDisplay();
}

void SpeedCurveEditorView::setSourceDuration(double seconds) {
    sourceDuration = seconds;
    setNeedsDisplay();
}

// Gives 0 at the slowest speed and 1 at the fastest, by logarithm: speed 1 lies at log10(10) /
// log10(50), about 0.59. Clamping comes first, so a speed of 0 gives 0 instead of an infinite
// logarithm.
double SpeedCurveEditorView::heightOf(double speed) {
    return std::log10(std::clamp(speed, slowest, fastest) / slowest) / decades;
}

CGRect SpeedCurveEditorView::plot() const {
    return bounds().inset(insets);
}

CGPoint SpeedCurveEditorView::placeOf(const SpeedCurvePoint& point) const {
    const CGRect area = plot();
    return {area.minX() + point.position * area.width(), area.maxY() - area.height() * heightOf(point.speed)};
}

// Seconds of playing time from the start up to a position in the clip. It is 0 until there are a
// duration and at least two points.
double SpeedCurveEditorView::playedUntil(double position) const {
    return sourceDuration > 0 && points.size() > 1 ? sourceDuration * speedCurveDuration(points, 0, position) : 0;
}

// Dragging

void SpeedCurveEditorView::pan(UIPanGestureRecognizer& pan) {
    using State = UIGestureRecognizer::State;
    const CGPoint finger = pan.locationIn(this);
    // A pan is recognized only after the finger has moved. Taking off the translation gives the
    // place where it touched down, which is what the point was aimed at.
    if (pan.state() == State::began) draggingIndex = pointNear(finger - pan.translationIn(this));
    // A pan that began away from all points has no effect until it ends.
    if (!draggingIndex) return;
    if (pan.state() == State::began || pan.state() == State::changed) {
        moveDraggedPoint(finger);
    } else {
        // A cancelled pan arrives here too and commits the points as they are by then.
        draggingIndex.reset();
        if (onCommit) onCommit(points);
    }
    setNeedsDisplay();
}

std::optional<std::size_t> SpeedCurveEditorView::pointNear(CGPoint finger) const {
    constexpr double reach = 40;
    const auto distance = [&](const SpeedCurvePoint& point) {
        const CGPoint way = placeOf(point) - finger;
        return std::hypot(way.x, way.y);
    };
    const auto nearest = std::ranges::min_element(points, {}, distance);
    // The check for the end comes first, as without points there is nothing to measure.
    if (nearest == points.end() || distance(*nearest) > reach) return std::nullopt;
    return std::size_t(nearest - points.begin());
}

void SpeedCurveEditorView::moveDraggedPoint(CGPoint finger) {
    constexpr double closest = 0.02;
    const CGRect area = plot();
    const std::size_t index = *draggingIndex;
    SpeedCurvePoint& point = points[index];
    const double height = std::clamp((area.maxY() - finger.y) / area.height(), 0.0, 1.0);
    // The inverse of heightOf: half way up gives 0.1 * 50^0.5, about 0.71. The outer clamp keeps
    // rounding from leaving the range.
    point.speed = std::clamp(slowest * std::pow(fastest / slowest, height), slowest, fastest);
    // The first and last points change only their speed, so the curve keeps its ends. This also
    // makes sure that both neighbours read below exist.
    if (index == 0 || index + 1 == points.size()) return;
    const double position = std::clamp((finger.x - area.minX()) / area.width(), 0.0, 1.0);
    // Keeps the points in order and apart: between neighbours at 0.2 and 0.5, the point can go
    // from 0.22 to 0.48.
    point.position =
        std::min(std::max(position, points[index - 1].position + closest), points[index + 1].position - closest);
}

// The picture

void SpeedCurveEditorView::draw(CGContext& context, const CGRect&) {
    if (plot().isEmpty()) return;
    drawGrid(context);
    if (points.size() > 1) drawCurve(context);
    if (draggingIndex) drawDraggedPoint(context);
}

void SpeedCurveEditorView::drawGrid(CGContext& context) const {
    const CGRect area = plot();
    context.stroke(CGPath::rect(area), UIColor::gray(1, 0.12));
    // All five speeds get a line, but only 5, 1 and 0.1 get a label. Normal speed stands out with
    // a solid, brighter line.
    for (const double speed : {5.0, 2.0, 1.0, 0.3, 0.1}) {
        const double y = area.maxY() - area.height() * heightOf(speed);
        const bool isNormal = speed == 1;
        context.stroke(line({area.minX(), y}, {area.maxX(), y}), UIColor::gray(1, isNormal ? 0.35 : 0.18),
                       isNormal ? StrokeStyle() : StrokeStyle{.dash = {3, 4}});
        if (speed == fastest || isNormal || speed == slowest)
            axisLabel(decimalText(speed, speed < 1 ? 1 : 0) + u'x').draw(context, {labelLeft, y - labelRise});
    }
    axisLabel(secondsText(0, 0)).draw(context, {area.minX(), area.maxY() + labelDrop});
    // The right end shows the playing time at the curve's speeds, not the length of the source.
    const TextLayout end = axisLabel(secondsText(playedUntil(1), 1));
    end.draw(context, {area.maxX() - end.usedRect().width(), area.maxY() + labelDrop});
}

void SpeedCurveEditorView::drawCurve(CGContext& context) const {
    constexpr int steps = 120;
    CGPath curve;
    // Takes 121 samples, so that the line follows the speeds between the points as well.
    for (int i = 0; i <= steps; ++i) {
        const double position = double(i) / steps;
        const CGPoint place = placeOf({position, speedCurveSpeed(points, position)});
        i == 0 ? curve.move(place) : curve.addLine(place);
    }
    context.stroke(curve, lamp(), {.lineWidth = 2.5, .join = LineJoin::round});
    for (std::size_t i = 0; i < points.size(); ++i) {
        // Without a drag the index is empty and equals no i, so all handles have the smaller
        // radius.
        const double radius = draggingIndex == i ? 9 : 7;
        const CGPoint place = placeOf(points[i]);
        const CGPath handle = CGPath::oval({place.x - radius, place.y - radius, 2 * radius, 2 * radius});
        context.fill(handle, UIColor::gray(0.1));
        context.stroke(handle, UIColor::white(), {.lineWidth = 2.5});
    }
}

// Needs a dragged point. Dashed lines lead from it to the left and lower edges, where badges give
// its speed and the playing time up to it.
void SpeedCurveEditorView::drawDraggedPoint(CGContext& context) const {
    const CGRect area = plot();
    const SpeedCurvePoint& point = points[*draggingIndex];
    const CGPoint place = placeOf(point);
    const StrokeStyle dashed{.dash = {3, 3}};
    context.stroke(line({area.minX(), place.y}, place), lamp().withAlphaComponent(0.85), dashed);
    context.stroke(line({place.x, area.maxY()}, place), lamp().withAlphaComponent(0.85), dashed);
    drawBadge(context, decimalText(point.speed, 2) + u'x', {area.minX(), place.y});
    drawBadge(context, secondsText(playedUntil(point.position), 2), {place.x, area.maxY() + 9});
}

void SpeedCurveEditorView::drawBadge(CGContext& context, const QString& text, CGPoint middle) const {
    const TextLayout label = words(text, 10, UIFont::Weight::semibold, UIColor::black());
    const CGSize letters = label.usedRect().size, size{letters.width + 10, letters.height + 4};
    // Centres the badge on the given place, then pushes it back inside the view. With a view 300
    // wide and a badge 40 wide, a middle at 290 would start it at 270, so it starts at 260.
    const CGPoint corner{std::clamp(middle.x - size.width / 2, 0.0, bounds().width() - size.width),
                         std::clamp(middle.y - size.height / 2, 0.0, bounds().height() - size.height)};
    context.fill(CGPath::roundedRect({corner, size}, 4), lamp());
    // Half of the 10 and 4 points added to the size, which centres the text in the badge.
    label.draw(context, corner + CGPoint{5, 2});
}
