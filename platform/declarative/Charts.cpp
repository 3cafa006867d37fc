/*
 * Draws line charts and bar charts out of plain views and a canvas. Lines puts an optional legend
 * above a plot and a column of values; both compute the same Frame from the lines, which keeps the
 * texts level with the grid. Bars builds a row of name, bar and value for each entry and lays them
 * over an optional grid. Both wait for a GeometryReader to learn their width, and both take the
 * distance of their grid lines from chartStep().
 */
#include "platform/declarative/Charts.h"

#include "platform/declarative/ForEach.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/graphics/CGContext.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double labelSize = 11, axisHeight = 20, legendHeight = 28;
constexpr double dateWidth = 46;
// Of a line that has only one day. Around the curves there is as much room, so that what lies at the edge is seen
// whole.
constexpr double dotRadius = 3;
constexpr int mostDates = 7, steps = 5;

// Made at the first call and never destroyed, so the reference holds until the program ends.
const UIColor& quiet() {
    static const UIColor& color = *new UIColor(UIColor::named(u"secondaryLabel"_s));
    return color;
}

// With as many decimals as neighbours need to differ.
QString axisText(double value, double step) {
    // A step of 0.5 gives one decimal, since -log10(0.5) is about 0.3 and is rounded up; 0.02
    // gives two. Zero is written without decimals.
    return step < 1 && value > 0 ? decimalText(value, int(std::ceil(-std::log10(step)))) : compactText(value);
}

// Where days and values lie in the room of the curves.
struct Frame {
    // All lines share one scale. A highest value of 23 gives a step of 5, and the top is rounded
    // up to 25. Without any values the step and the top are both 1, so that y() never divides by
    // zero.
    Frame(const std::vector<ChartLine>& lines, CGSize room)
        : room(room) {
        for (const ChartLine& line : lines) {
            for (const auto& [date, value] : line.points) {
                first = std::min(first, date.timeIntervalSinceReferenceDate);
                last = std::max(last, date.timeIntervalSinceReferenceDate);
                highest = std::max(highest, value);
            }
        }
        // Days are counted in whole numbers.
        step = std::max(chartStep(highest, steps), 1.0);
        highest = std::max(std::ceil(highest / step) * step, step);
    }

    // With a single date, or none, there is no span to divide by, and the middle is taken.
    double x(Date date) const {
        return last > first ? (date.timeIntervalSinceReferenceDate - first) / (last - first) * room.width
                            : room.width / 2;
    }
    // Coordinates grow downwards: 0 lies at the full height, the highest value at 0.
    double y(double value) const { return room.height * (1 - value / highest); }

    const CGSize room;
    double first = 1e300, last = -1e300, highest = 0, step = 1;
};

// Passes through all points, and never below the zero line on its way.
CGPath curve(const std::vector<CGPoint>& points, double zero, bool isStraight) {
    CGPath path;
    for (std::size_t i = 0; i < points.size(); ++i) {
        if (i == 0) {
            path.move(points[0]);
        } else if (isStraight) {
            path.addLine(points[i]);
        } else {
            // The direction at a point follows from its two neighbours; at either end the point
            // itself stands in for the missing one. From (0, 100) to (30, 40), with (60, 100)
            // next, the control points are (5, 90) and (20, 40).
            const CGPoint before = points[i < 2 ? 0 : i - 2], from = points[i - 1], to = points[i],
                          after = points[std::min(i + 1, points.size() - 1)];
            // Below means a greater y. A Bézier curve stays within the hull of its four points, so
            // if the data lies above the zero line, holding back the control points is enough.
            const auto above = [zero](CGPoint point) { return CGPoint{point.x, std::min(point.y, zero)}; };
            path.addCurve(to, above(from + (to - before) * (1 / 6.0)), above(to - (after - from) * (1 / 6.0)));
        }
    }
    return path;
}

// The grid is painted first, so the curves lie on top of it. Points are joined in the order they
// are given, without sorting.
void paint(CGContext& context, const std::vector<ChartLine>& lines, const std::vector<Date>& dates,
           const Frame& frame) {
    for (const Date& date : dates)
        context.fill({frame.x(date) - 0.25, 0, 0.5, frame.room.height}, UIColor::gray(1, 0.08));
    // The small surplus keeps the topmost line when the repeated addition ends slightly above it.
    // With a top of 25 and a step of 5 there are six lines.
    for (double value = 0; value <= frame.highest * 1.001; value += frame.step) {
        const double width = value == 0 ? 1 : 0.5;
        context.fill({0, frame.y(value) - width / 2, frame.room.width, width},
                     UIColor::gray(1, value == 0 ? 0.2 : 0.08));
    }
    for (const ChartLine& line : lines) {
        std::vector<CGPoint> points;
        for (const auto& [date, value] : line.points)
            points.push_back({frame.x(date), frame.y(value)});
        if (points.empty()) continue;
        // A single point has no stretch to stroke, so it is drawn as a dot.
        if (points.size() == 1) {
            const CGPoint corner = points[0] - CGPoint{dotRadius, dotRadius};
            context.fill(CGPath::oval({corner, {2 * dotRadius, 2 * dotRadius}}), line.color);
            continue;
        }
        if (line.isArea) {
            CGPath area = curve(points, frame.room.height, true);
            // The outline goes down to the zero line and back beneath the first point before it is
            // closed.
            area.addLine({points.back().x, frame.room.height});
            area.addLine({points.front().x, frame.room.height});
            area.closeSubpath();
            context.fill(area, line.color.withAlphaComponent(0.14));
        }
        context.stroke(curve(points, frame.room.height, false), line.color,
                       {.lineWidth = 2, .cap = LineCap::round, .join = LineJoin::round});
    }
}

std::vector<Date> labelledDates(const std::vector<ChartLine>& lines, double width) {
    std::vector<Date> dates;
    for (const ChartLine& line : lines) {
        for (const auto& [date, value] : line.points)
            dates.push_back(date);
    }
    std::sort(dates.begin(), dates.end());
    // Lines often share dates. Sorting has to come first, as unique() only drops equal neighbours.
    dates.erase(std::unique(dates.begin(), dates.end()), dates.end());
    // A width of 320 has room for 6 dates of 46. With 20 dates every fourth is then shown.
    const auto most = std::size_t(std::clamp(width / dateWidth, 2.0, double(mostDates)));
    const std::size_t every = (dates.size() + most - 1) / most;
    std::vector<Date> shown;
    // What the steps leave over is split between both ends: for 20 dates and a step of 4, 19 % 4 /
    // 2 is 1, so the indices are 1, 5, 9, 13 and 17. Without dates the step is 0, and the check
    // for empty avoids both the remainder by 0 and the wrap of size() - 1.
    for (std::size_t i = dates.empty() ? 0 : (dates.size() - 1) % every / 2; i < dates.size(); i += every)
        shown.push_back(dates[i]);
    return shown;
}

struct Lines {
    std::vector<ChartLine> lines;
    double height;

    View body() const {
        Views names;
        for (const ChartLine& line : lines) {
            if (line.name.isEmpty()) continue;
            names.push_back(HStack(6, {Circle().fill(line.color).frame(8, 8), Text(line.name)}));
        }
        // One name alone needs no legend, as there is nothing to tell apart.
        const bool hasNames = names.size() > 1;
        // Must equal the height that plot() gives its Frame, or the values would not stand at
        // their lines. Of 200, 152 are left with a legend and 180 without.
        const double plotHeight = height - axisHeight - (hasNames ? legendHeight : 0);
        return VStack(Leading, 0,
                      {when(hasNames, [&] { return HStack(14, std::move(names)).frame({}, legendHeight, Top); }),
                       HStack(Top, 8, {plot(), values().frame({}, plotHeight)})})
            .font(UIFont::system(labelSize))
            .foreground(quiet())
            .frame({}, height);
    }

    View plot() const {
        return GeometryReader([lines = lines](CGSize size) {
            const Frame frame(lines, {size.width, std::max(size.height - axisHeight, 1.0)});
            const std::vector<Date> dates = labelledDates(lines, size.width);
            const auto paintAll = [lines, dates, frame](CGContext& context, CGSize) {
                // The canvas is larger by the radius on every side but centred on the same spot,
                // so it starts at -3. Shifting by 3 puts the coordinates of the Frame back in
                // place.
                context.translateBy(dotRadius, dotRadius);
                paint(context, lines, dates, frame);
            };
            Views parts{Canvas(paintAll)
                            .frame(frame.room.width + 2 * dotRadius, frame.room.height + 2 * dotRadius)
                            .position(frame.room.width / 2, frame.room.height / 2)};
            for (const Date& date : dates) {
                // Keeps the outer texts from running over the edges. The inner max holds the upper
                // bound at 16 or more, since std::clamp needs bounds in order.
                const double x = std::clamp(frame.x(date), 16.0, std::max(size.width - 12, 16.0));
                parts.push_back(
                    Text(dayAndMonthText(date)).lineLimit(1).fixedSize().position(x, size.height - axisHeight / 2 + 3));
            }
            return ZStack(TopLeading, std::move(parts));
        });
    }

    // Each text stands in the middle of its line and takes no height, so that the lines are as far apart as the texts.
    View values() const {
        // Only step and top are used here, so the Frame needs no room.
        const Frame frame(lines, {});
        Views texts;
        // Has to run through the same values as the grid in paint(). Each is put in front, so the
        // highest ends up on top, and the spacers share the height evenly.
        for (double value = 0; value <= frame.highest * 1.001; value += frame.step) {
            if (value > 0) texts.insert(texts.begin(), Spacer(0));
            texts.insert(texts.begin(), Text(compactText(value)).fixedSize().frame({}, 0));
        }
        return VStack(Trailing, 0, std::move(texts));
    }
};

struct Bars {
    std::vector<ChartBar> bars;
    BarChartStyle style;
    static constexpr double thickness = 17, names = 76, values = 48, gap = 8;

    // With an axis it gets room as if there were at least three.
    double height() const {
        const auto count = double(bars.size());
        // Two bars with an axis get 90 and twelve get 300, where the rows become narrower instead;
        // without an axis each bar adds 27.
        return style.hasAxis ? 30 * std::clamp(count, 3.0, 10.0) : 27 * count;
    }

    View body() const {
        return GeometryReader([chart = *this](CGSize size) { return chart.in(size); })
            .font(UIFont::system(labelSize))
            .foreground(quiet())
            .frame({}, height());
    }

    View in(CGSize size) const {
        // Needs at least one bar, which BarChart() sees to.
        const double highest = std::max_element(bars.begin(), bars.end(), [](const auto& a, const auto& b) {
                                   return a.value < b.value;
                               })->value;
        // Of a width of 320, 180 are left for the bars; with a highest value of 90 each unit is 2
        // wide. If all values are 0, so is the unit, and the bars keep their least width of 2.
        const double room = std::max(size.width - names - values - 2 * gap, 1.0);
        const double perUnit = highest > 0 ? room / highest : 0;
        const auto darker = [](double part) { return part * 0.7; };
        // Runs from left to right, from 70 percent of the colour's brightness to the colour
        // itself.
        const GradientFill fill{
            .colors = {UIColor(darker(style.color.red()), darker(style.color.green()), darker(style.color.blue())),
                       style.color},
            .start = {0, 0.5},
            .end = {1, 0.5}};
        const double below = height() - (style.hasAxis ? axisHeight : 0), row = below / double(bars.size());
        Views rows;
        for (const ChartBar& bar : bars) {
            const QString value = bar.text.isEmpty() ? compactText(bar.value) : bar.text;
            rows.push_back(
                HStack(gap, {Text(bar.name).lineLimit(1).frame(names, {}, Leading),
                             RoundedRectangle(4).fill(fill).frame(std::max(bar.value * perUnit, 2.0), thickness),
                             Text(value).lineLimit(1).fixedSize()})
                    .frame({}, row));
        }
        Views parts;
        const double step = chartStep(highest, 4);
        // The zero line stands where the bars begin, at 76 + 8 = 84. The top is not rounded up
        // here: with 90 the step is 50, and there are lines at 0 and 50 only. They are added
        // before the rows and so lie beneath them.
        for (double value = 0; style.hasAxis && value <= highest * 1.001; value += step) {
            const double x = names + gap + value * perUnit;
            parts.push_back(View(UIColor::gray(1, value == 0 ? 0.2 : 0.08)).frame(0.5, below).position(x, below / 2));
            parts.push_back(Text(axisText(value, step)).fixedSize().position(x, below + axisHeight / 2));
        }
        parts.push_back(VStack(Leading, 0, std::move(rows)));
        return ZStack(TopLeading, std::move(parts));
    }
};

} // namespace

// The smallest of 1, 2 or 5 times a power of ten that is no less than value / count. For 23 and 5
// that is 4.6, so 5; for 35 it is 7, so 10. The factor 0.999 keeps a rounding error from forcing
// the next larger step.
double chartStep(double value, int count) {
    // Written as a negation so that NaN ends here too, along with zero and negative values, before
    // the logarithm.
    if (!(value > 0)) return 1;
    const double rough = value / count, power = std::pow(10, std::floor(std::log10(rough)));
    for (const double round : {1.0, 2.0, 5.0}) {
        if (round * power >= rough * 0.999) return round * power;
    }
    return 10 * power;
}

View LineChart(std::vector<ChartLine> lines, double height) {
    return Lines{std::move(lines), height};
}

View BarChart(std::vector<ChartBar> bars, const BarChartStyle& style) {
    // Without bars there is no highest value to measure by, so nothing is shown.
    return bars.empty() ? View() : View(Bars{std::move(bars), style});
}
