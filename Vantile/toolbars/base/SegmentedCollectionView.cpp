#include "Vantile/toolbars/base/SegmentedCollectionView.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/ui/UIBlurEffect.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UIScreen.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UIVisualEffectView.h"

#include <algorithm>
#include <cmath>

namespace {

// In seconds: how fast the strip follows, and the ring comes back to the middle.
constexpr double easing = 0.1, ringEasing = 0.12;
// The finger feels every title: it is held back near one, and the ends give way like a band.
constexpr double magnet = 0.5, resistanceZone = 18, resistance = 0.5, band = 0.55, stretch = 0.7;
constexpr double ringWidth = 5;
constexpr CGSize ringRoom{16, 10};

} // namespace

SegmentedCollectionView::SegmentedCollectionView(const CGRect& frame)
    : UIControl(frame)
    , blurView(make<UIVisualEffectView>())
    , selectionView(make<UIView>())
    , strip(make<UIView>()) {
    setClipsToBounds(true);
    blurView->setEffect(UIBlurEffect{UIBlurEffect::Style::systemThinMaterialDark});
    blurView->setClipsToBounds(true);
    blurView->setUserInteractionEnabled(false);
    selectionView->setUserInteractionEnabled(false);
    selectionView->layer()->setBorderWidth(ringWidth);
    selectionView->layer()->setBorderColor(UIColor::white());
    for (const Ref<UIView>& view : {Ref<UIView>(blurView), selectionView, strip})
        addSubview(view);
    addGestureRecognizer(make<UIPanGestureRecognizer>(this, &SegmentedCollectionView::panned));
}

SegmentedCollectionView::~SegmentedCollectionView() {
    if (link) link->invalidate();
}

void SegmentedCollectionView::setHideBackground(bool hides) {
    blurView->setHidden(hides);
}

void SegmentedCollectionView::setAvailableItems(const QStringList& next) {
    titles = next;
    for (const Ref<UILabel>& label : std::exchange(labels, {}))
        label->removeFromSuperview();
    for (int i = 0; i < titles.size(); ++i) {
        const auto label = make<UILabel>();
        label->setText(titles[i]);
        label->setFont(UIFont::system(14, UIFontWeight::bold));
        label->setTextAlignment(NSTextAlignment::center);
        label->setUserInteractionEnabled(true);
        label->tag = i;
        const auto tap = make<UITapGestureRecognizer>();
        tap->addAction(
            weakly(this, [i](SegmentedCollectionView& self, UIGestureRecognizer&) { self.goOn(i - self.selected); }));
        label->addGestureRecognizer(tap);
        strip->addSubview(label);
        labels.push_back(label);
    }
    selected = std::clamp(selected, 0, std::max(int(labels.size()) - 1, 0));
    colorLabels();
    layOutStrip();
    isCentred = false;
    setNeedsLayout();
}

std::vector<Ref<UIView>> SegmentedCollectionView::accessibilityChoices() const {
    return {labels.begin(), labels.end()};
}

void SegmentedCollectionView::goOn(int entries) {
    choose(selected + entries);
    target = middleOf(selected);
    run();
}

void SegmentedCollectionView::selectItem(int index, bool animated) {
    if (index < 0 || index >= int(labels.size())) return;
    if (index != selected) {
        selected = index;
        colorLabels();
        sizeRing(true);
    }
    target = middleOf(index);
    if (animated) return run();
    displayed = target;
    place();
}

double SegmentedCollectionView::middleOf(int index) const {
    return index >= 0 && index < int(middles.size()) ? middles[std::size_t(index)] : 0;
}

void SegmentedCollectionView::layOutStrip() {
    middles.clear();
    double x = 0;
    for (const Ref<UILabel>& label : labels) {
        const CGSize size = label->intrinsicContentSize();
        // A finger between two titles meets the nearer one.
        label->setFrame({x - itemSpacing / 2, 0, size.width + itemSpacing, bounds().height()});
        middles.push_back(x + size.width / 2);
        x += size.width + itemSpacing;
    }
}

void SegmentedCollectionView::colorLabels() {
    for (const Ref<UILabel>& label : labels)
        label->setTextColor(label->tag == selected ? selectedTextColor : normalTextColor);
}

void SegmentedCollectionView::layoutSubviews() {
    layOutStrip();
    blurView->setFrame(bounds());
    blurView->layer()->setCornerRadius(bounds().height() / 2);
    const bool isFirst = !labels.empty() && !std::exchange(isCentred, isCentred || !labels.empty());
    if (isFirst) target = displayed = middleOf(selected);
    const bool isResized = std::exchange(known, bounds().size) != bounds().size;
    place();
    if (isFirst || isResized) sizeRing(false);
}

void SegmentedCollectionView::sizeRing(bool animated) {
    if (labels.empty() || bounds().width() <= 0) return;
    const CGSize title = labels[std::size_t(selected)]->intrinsicContentSize();
    const CGSize size{title.width + 2 * ringRoom.width,
                      std::min(title.height + 2 * ringRoom.height, bounds().height())};
    const auto change = [&] {
        selectionView->setBounds({{}, size});
        selectionView->setCenter({bounds().midX(), bounds().midY()});
        selectionView->layer()->setCornerRadius(size.height / 2);
    };
    if (animated) {
        UIView::animate(0.25, change);
    } else {
        change();
    }
}

double SegmentedCollectionView::wholeWidth() const {
    return labels.empty() ? 0 : labels.back()->frame().maxX() - itemSpacing / 2;
}

bool SegmentedCollectionView::isStill() const {
    return UIScreen::main().isWide() && wholeWidth() + 2 * ringRoom.width <= bounds().width();
}

double SegmentedCollectionView::placeInMiddle() const {
    if (!UIScreen::main().isWide()) return displayed;
    constexpr double margin = 10;
    const double half = bounds().width() / 2 - ringRoom.width - margin, whole = wholeWidth();
    return isStill() ? whole / 2 : std::clamp(displayed, half, std::max(whole - half, half));
}

void SegmentedCollectionView::place() {
    const double inMiddle = placeInMiddle();
    strip->setFrame(
        {bounds().width() / 2 - inMiddle, 0, middles.empty() ? 0 : last() + bounds().width(), bounds().height()});
    if (labels.empty() || bounds().width() <= 0) return;
    if (UIScreen::main().isWide())
        return selectionView->setTransform(CGAffineTransform::translation(displayed - inMiddle, 0));
    const double over = displayed > last() ? displayed - last() : displayed < first() ? displayed - first() : 0;
    const double offset = isGrabbing  ? middleOf(grabbed) - displayed
                          : over != 0 ? -over
                                      : releaseStrength * releaseOffset;
    const double width = 1 + stretch * std::min(std::abs(over) / bounds().width(), 0.5);
    selectionView->setTransform(
        CGAffineTransform::scale(width, 1).concatenating(CGAffineTransform::translation(offset, 0)));
}

void SegmentedCollectionView::choose(int index) {
    index = std::clamp(index, 0, std::max(int(labels.size()) - 1, 0));
    if (index == selected || labels.empty()) return;
    selected = index;
    colorLabels();
    sizeRing(true);
    UISelectionFeedbackGenerator().selectionChanged();
    sendActions(UIControlEvents::valueChanged);
    if (const auto told = itemSelected) told(index);
}

int SegmentedCollectionView::indexFor(double place) const {
    if (labels.empty()) return 0;
    const int most = int(labels.size()) - 1;
    if (itemSwitchDistance && *itemSwitchDistance > 0)
        return std::clamp(panStart + int((place - panBase) / *itemSwitchDistance), 0, most);
    const double inside = std::clamp(place, first(), last());
    const auto nearest = std::min_element(middles.begin(), middles.end(), [inside](double a, double b) {
        return std::abs(a - inside) < std::abs(b - inside);
    });
    return int(nearest - middles.begin());
}

double SegmentedCollectionView::beyondEnds(double inside, double finger) const {
    const double width = std::max(bounds().width(), 1.0);
    const auto given = [width](double way) { return width * (1 - 1 / (way * band / width + 1)); };
    if (finger > last()) return last() + given(finger - last());
    if (finger < first()) return first() - given(first() - finger);
    return inside;
}

void SegmentedCollectionView::panned(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    if (labels.empty()) return;
    const double way = recognizer.translationIn(this).x, finger = isStill() ? panBase + way : panBase - way;
    switch (recognizer.state()) {
    case State::began:
        panBase = anchor = displayed;
        panStart = grabbed = selected;
        isGrabbing = true;
        releaseStrength = 0;
        break;
    case State::changed: {
        const double inside = std::clamp(finger, first(), last());
        if (const int index = indexFor(finger); index != selected) {
            choose(index);
            anchor = inside;
            releaseRing();
        }
        const double pull = (1 - magnet) * (inside - anchor), held = std::abs(pull);
        const double damped =
            held <= resistanceZone ? pull * resistance : std::copysign(held - resistanceZone * (1 - resistance), pull);
        target = beyondEnds(std::clamp(middleOf(selected) + damped, first(), last()), finger);
        run();
        break;
    }
    case State::ended:
    case State::cancelled:
        choose(indexFor(finger));
        target = middleOf(selected);
        run();
        releaseRing();
        break;
    default:
        break;
    }
}

void SegmentedCollectionView::releaseRing() {
    if (!std::exchange(isGrabbing, false)) return;
    const bool isWithin = displayed >= first() && displayed <= last();
    releaseOffset = middleOf(grabbed) - displayed;
    releaseStrength = isWithin ? 1 : 0;
    run();
}

void SegmentedCollectionView::run() {
    if (link) return;
    lastTime = 0;
    link = make<CADisplayLink>(
        weakly(this, [](SegmentedCollectionView& self, const CADisplayLink& tick) { self.step(tick); }));
}

void SegmentedCollectionView::step(const CADisplayLink& tick) {
    const double passed = lastTime == 0 ? 0 : tick.timestamp() - lastTime;
    lastTime = tick.timestamp();
    if (passed == 0) return;
    displayed += (target - displayed) * (1 - std::exp(-passed / easing));
    if (!isGrabbing && releaseStrength > 0) {
        releaseStrength *= std::exp(-passed / ringEasing);
        if (releaseStrength < 0.01) releaseStrength = 0;
    }
    if (std::abs(target - displayed) < 0.5 && releaseStrength == 0 && !isGrabbing) {
        displayed = target;
        std::exchange(link, nullptr)->invalidate();
    }
    place();
}
