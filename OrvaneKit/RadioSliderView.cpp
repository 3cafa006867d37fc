/*
 * Shows a horizontal strip of ticks that scrolls under a fixed mark and turns its offset into a
 * number. Layout sizes the strip and scrolls it to the start; after that, scroll events mark the
 * nearest tick and derive the value, which goes to the number view and then to onValueChange.
 * offsetOf() relies on the inset, so layoutSubviews() sets that before it scrolls. The setters for
 * range and start clear placedFor, and the next layout places the dial anew.
 */
#include "OrvaneKit/RadioSliderView.h"

#include "OrvaneKit/FadingView.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/RollingNumberView.h"
#include "platform/foundation/DispatchQueue.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double tickWidth = 5, tickSpacing = 12, stripHeight = 80, sideMargin = 40, fadeLength = 80;
constexpr double markHeight = 55, numberGap = 16, numberHeight = 66;
constexpr double valueStep = 5;
// So near to the middle, and so slowly, the dial comes to rest there.
constexpr double snapDistance = 15, snapVelocity = 0.3;

UIColor yellow() {
    return UIColor::named(u"systemYellow"_s);
}

Ref<UICollectionView> makeStrip() {
    const auto layout = make<UICollectionViewFlowLayout>();
    layout->setScrollDirection(UICollectionViewFlowLayout::ScrollDirection::horizontal);
    layout->setItemSize({tickWidth, stripHeight});
    layout->setMinimumLineSpacing(tickSpacing);
    const auto strip = make<kit::FadingCollectionView>(CGRect(), layout);
    strip->setLeftToRight(true);
    strip->setFadeWidth(fadeLength);
    strip->showsHorizontalScrollIndicator = false;
    strip->allowsSelection = false;
    return strip;
}

Ref<UIView> bar(const UIColor& color, double radius) {
    const auto view = make<UIView>();
    // The mark lies over the strip, so touches have to pass through it to reach the scrolling.
    view->setUserInteractionEnabled(false);
    view->setBackgroundColor(color);
    view->layer()->setCornerRadius(radius);
    return view;
}

} // namespace

class RadioSliderView::Tick final : public UICollectionViewCell {
public:
    Tick()
        : line(bar(UIColor::named(u"secondaryLabel"_s), 1.5))
        , dot(bar(yellow(), 5)) {
        contentView()->addSubview(line);
        contentView()->addSubview(dot);
    }

    // The one under the mark is longer. Only that in the middle of the dial has a dot.
    void show(bool isUnderMark, bool isMiddle) {
        constexpr double width = 3, dotSize = 10, dotTop = 4;
        const double height = isUnderMark ? 32 : 16;
        const CGPoint middle{tickWidth / 2, stripHeight / 2};
        line->setFrame({middle.x - width / 2, middle.y - height / 2, width, height});
        dot->setFrame({middle.x - dotSize / 2, dotTop, dotSize, dotSize});
        dot->setHidden(!isMiddle);
    }

private:
    const Ref<UIView> line, dot;
};

RadioSliderView::RadioSliderView(const CGRect& frame)
    : UIView(frame)
    , ticks(makeStrip())
    , mark(bar(yellow(), 2))
    , number(make<RollingNumberView>()) {
    ticks->registerCell<Tick>(u"RadioWaveCell"_s);
    ticks->dataSource = this;
    ticks->delegate = this;
    addSubview(ticks);
    addSubview(mark);
    addSubview(number);
}

RadioSliderView::~RadioSliderView() = default;

void RadioSliderView::setIntervalRange(int from, int to) {
    lower = from;
    upper = to;
    numberOfTicks = to - from + 1;
    placedFor = {};
    ticks->reloadData();
    setNeedsLayout();
}

void RadioSliderView::setInitialPosition(InitialPosition position) {
    start = position;
    // The later call wins: a position drops an earlier start value, which would otherwise take
    // precedence.
    startValue = {};
    placedFor = {};
    setNeedsLayout();
}

void RadioSliderView::setInitialValue(int value) {
    startValue = value;
    placedFor = {};
    setNeedsLayout();
}

void RadioSliderView::setTextFont(const UIFont& font) {
    number->setFont(font);
}

void RadioSliderView::setTextColor(const UIColor& color) {
    number->setTextColor(color);
}

void RadioSliderView::layoutSubviews() {
    const CGSize size = bounds().size;
    // Without this check, a repeated layout at the same size would throw the dial back to its
    // start.
    if (size == placedFor) return;
    placedFor = size;
    const CGRect strip(sideMargin, size.height - stripHeight, std::max(size.width - 2 * sideMargin, 0.0), stripHeight);
    ticks->setFrame(strip);
    // Room on both sides lets the first and last ticks reach the mark: a strip of 320 gets (320 -
    // 5) / 2 = 157.5 each.
    const double side = (strip.width() - tickWidth) / 2;
    ticks->setContentInset({0, side, 0, side});
    mark->setFrame({strip.midX() - tickWidth / 2, strip.midY() - markHeight / 2, tickWidth, markHeight});
    number->setFrame({0, strip.minY() - numberGap - numberHeight, size.width, numberHeight});
    scrollToInitialPosition();
}

double RadioSliderView::offsetOf(int item) const {
    // With an inset of 157.5, tick 10 needs 10 * 17 - 157.5 = 12.5.
    return item * (tickWidth + tickSpacing) - ticks->contentInset().left;
}

void RadioSliderView::scrollToInitialPosition() {
    if (numberOfTicks <= 0 || ticks->bounds().isEmpty()) return;
    const int last = numberOfTicks - 1;
    int item = start == InitialPosition::min ? 0 : start == InitialPosition::mid ? middle() : last;
    // Scales the value to a tick: 35 in 0 to 100 with 21 ticks gives 0.35 * 20 = 7. The lower
    // limit of 1 avoids a division by zero when both ends are equal.
    if (startValue) item = int(std::lround(double(*startValue - lower) / std::max(upper - lower, 1) * last));
    ticks->layoutIfNeeded();
    ticks->setContentOffset({offsetOf(std::clamp(item, 0, last)), 0});
}

int RadioSliderView::numberOfItems(UICollectionView&, int) {
    return numberOfTicks;
}

Ref<UICollectionViewCell> RadioSliderView::cellForItem(UICollectionView&, IndexPath item) {
    const auto tick = ticks->dequeueReusableCell<Tick>(u"RadioWaveCell"_s);
    tick->show(item == highlighted, item.item == middle());
    return tick;
}

void RadioSliderView::scrollViewDidScroll(UIScrollView&) {
    highlightNearest();
    readValue();
}

void RadioSliderView::highlightNearest() {
    const double place = ticks->contentOffset().x + ticks->contentInset().left;
    const IndexPath nearest(std::clamp(int(std::lround(place / (tickWidth + tickSpacing))), 0, numberOfTicks - 1));
    if (highlighted == nearest) return;
    // Updated before the redraw, because the loop compares with it to decide which tick is drawn
    // long.
    const auto before = std::exchange(highlighted, nearest);
    animate(0.3, [&] {
        for (const auto& item : {before, highlighted}) {
            // Ticks out of sight have no cell; they get their look from the data source when they
            // appear.
            if (const auto tick = item ? as<Tick>(ticks->cellForItem(*item)) : nullptr)
                tick->show(item == highlighted, item->item == middle());
        }
    });
    // No buzz when the dial is first placed, as no tick was marked before.
    if (before) Vibrate(VibroStyle::minimal);
}

void RadioSliderView::readValue() {
    const double way = offsetOf(numberOfTicks - 1) - offsetOf(0);
    if (way <= 0) return;
    // For 0 to 100 with 21 ticks and an inset of 157.5, offset 20 gives 177.5 / 340 = 0.522, so
    // 52.2 is rounded to 50. The second clamp matters where an end is no multiple of five.
    const double part = std::clamp((ticks->contentOffset().x - offsetOf(0)) / way, 0.0, 1.0);
    const double exact = lower + part * (upper - lower);
    const double value = std::clamp(std::round(exact / valueStep) * valueStep, double(lower), double(upper));
    if (std::abs(value - latest) < valueStep) return;
    latest = value;
    number->setValue(value);
    // Deferred so that the listener runs after the current scroll handling; the weak hold drops
    // the call if the dial is gone.
    DispatchQueue::main().async(weakly(this, [value](RadioSliderView& self) {
        if (self.onValueChange) self.onValueChange(value);
    }));
}

void RadioSliderView::scrollViewWillEndDragging(UIScrollView&, CGPoint velocity, CGPoint& target) {
    const double centred = offsetOf(middle());
    // Judged by where the finger lets go, not by where the scroll would end: released 12 points
    // away at speed 0.1, the dial comes to rest in the middle.
    if (std::abs(ticks->contentOffset().x - centred) > snapDistance || std::abs(velocity.x) >= snapVelocity) return;
    target.x = centred;
    Vibrate(VibroStyle::minimal);
}
