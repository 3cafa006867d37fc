/*
 * Draws a ruler that slides under a fixed middle: the place of continuousValue is at half the
 * width, and the ticks spread from there by pointsPerUnit. Which tick is selected follows from
 * snappedValue instead. advanceAnimation moves the levels in `selection` towards their targets,
 * and draw turns them into heights. The public values are plain fields, so setting one doesn't
 * redraw the view.
 */
#include "PhotoEditorKit/TickStripView.h"

#include "platform/graphics/CGContext.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double tickHeight = 14, selectedHeight = 28;
constexpr double tickWidth = 2, bottomInset = 2, dotSize = 5;
constexpr double fallDuration = 0.1;

} // namespace

TickStripView::TickStripView() {
    setUserInteractionEnabled(false);
    setNeedsDisplay();
}

// Rounds away from zero: with 5 units per tick, 1 and 5 give 1, 6 gives 2 and -1 gives -1. Only 0
// itself gives 0.
int TickStripView::tickOf(double value) const {
    const double ticks = value / unitsPerTick;
    return int(ticks < 0 ? std::floor(ticks) : std::ceil(ticks));
}

void TickStripView::resetAnimation() {
    selection.clear();
    lastSelected.reset();
}

bool TickStripView::advanceAnimation(double seconds) {
    const int selected = tickOf(snappedValue);
    if (lastSelected != selected) {
        const int before = lastSelected.value_or(selected);
        // Ticks that were jumped over since the last call are raised too, so a fast move leaves a
        // trail: from 2 to 5, ticks 2, 3 and 4 are set here. On the first call both ends are
        // equal, and nothing is.
        for (int tick = before; tick != selected; tick += before < selected ? 1 : -1)
            selection[tick] = 1;
        selection[selected] = 1;
        lastSelected = selected;
    }
    // A frame of 1/60 s covers a sixth of the way that is left. The limit of 1 keeps a long pause
    // from overshooting the target.
    const double pace = std::min(seconds / fallDuration, 1.0);
    bool isMoving = false;
    for (auto& [tick, level] : selection) {
        const double target = tick == selected ? 1 : 0;
        level += pace * (target - level);
        isMoving |= std::abs(level - target) > 0.01;
    }
    // The way left shrinks by a part each time and would hardly reach 0, so low entries are
    // dropped to keep the map small.
    std::erase_if(selection, [&](const auto& entry) { return entry.first != selected && entry.second < 0.02; });
    if (isMoving) setNeedsDisplay();
    return isMoving;
}

double TickStripView::levelOf(int tick) const {
    const auto found = selection.find(tick);
    return found == selection.end() ? 0 : found->second;
}

// Ticks fade towards the ends.
double TickStripView::brightness(double value, double x) const {
    const double half = bounds().width() / 2;
    // 1 in the middle and 0.15 at the ends. Halfway out it is about 0.68, which a tick without a
    // marker halves to 0.34.
    const double faded = 1 - 0.85 * std::pow(std::min(std::abs(x - half) / half, 1.0), 1.4);
    const bool isMarker = std::ranges::any_of(markers, [&](double marker) { return std::abs(marker - value) < 0.01; });
    return isMarker ? std::max(faded, 0.15) : std::max(faded * 0.5, 0.05);
}

void TickStripView::draw(CGContext& context, const CGRect&) {
    const double width = bounds().width(), foot = bounds().height() - bottomInset;
    if (width <= 0) return;
    const auto placeOf = [&](double value) { return width / 2 + (value - continuousValue) * pointsPerUnit; };

    // One tick more than fits on each side: at a width of 300, with 2 points per unit and 5 units
    // per tick, 15 + 1.
    const int around = int(std::ceil(width / 2 / pointsPerUnit / unitsPerTick)) + 1;
    const int middle = int(std::round(continuousValue / unitsPerTick)), selected = tickOf(snappedValue);
    const int first = std::max(middle - around, int(std::round(lowest / unitsPerTick)));
    const int last = std::min(middle + around, int(std::round(highest / unitsPerTick)));
    for (int tick = first; tick <= last; ++tick) {
        const double value = tick * unitsPerTick, x = placeOf(value);
        if (x < -tickWidth || x > width + tickWidth) continue;
        // The selected tick has its full height at once; levels only show in those it left behind.
        const double height =
            tick == selected ? selectedHeight : tickHeight + (selectedHeight - tickHeight) * levelOf(tick);
        const UIColor color =
            tick == selected ? UIColor::named(u"systemYellow"_s) : UIColor::gray(1, brightness(value, x));
        CGPath line;
        line.move({x, foot});
        line.addLine({x, foot - height});
        context.stroke(line, color, {.lineWidth = tickWidth, .cap = LineCap::round});
    }

    const double x = placeOf(neutral);
    // The dot over neutral is hidden while the value is within half a unit of it.
    if (x < 0 || x > width || std::abs(continuousValue - neutral) <= 0.5) return;
    const CGRect dot{x - dotSize / 2, foot - selectedHeight - 2, dotSize, dotSize};
    context.fill(CGPath::oval(dot), UIColor::gray(1, 0.9));
}
