/*
 * Keeps a bar for each element that inOrder() yields, stacks the bars in rows by time, and follows
 * what changes them. Changes to elements, groups and times are gathered by doSoon(), which later
 * on the main queue either reloads everything or only lays out and colours. reload() reuses the
 * bars of elements that remain, then lays out, selects and colours, in that order. Which bar is
 * selected comes from the source's focused id, not straight from a tap. While pullPosition names
 * an end, layout and colouring wait.
 */
#include "Vantile/video/ComponentsView.h"

#include "PellamComponents/DottedView.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/video/AVAssetTimeSelector.h"
#include "Vantile/video/ComponentView.h"
#include "Vantile/video/componentColors.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double fadeLength = 12;

// As the layers are, from front to back. What is in a group follows it.
std::vector<Ref<EditorPreviewModel>> inOrder(const ComponentsViewDataSource& source) {
    const auto& elements = source.previewModelsPublisher().get();
    const Ref<EditorGroupModel> root = source.rootGroupPublisher();
    if (!root) return elements;
    // Elements whose id is not in the tree get no bar, and ids that belong to no element are
    // passed over. Children go to add() alone, so groups are opened one level deep.
    std::vector<Ref<EditorPreviewModel>> ordered;
    const auto add = [&](const QString& id) {
        const auto found = std::ranges::find(elements, id, [](const auto& element) { return element->id; });
        if (found != elements.end()) ordered.push_back(*found);
    };
    for (const QString& id : root->tree.get()) {
        add(id);
        if (const auto group = root->childGroup(id)) std::ranges::for_each(group->tree.get(), add);
    }
    return ordered;
}

Ref<KeyStop<UIImageView>> pullView(const char* image, const char* pulled, const char* title) {
    const auto view = make<KeyStop<UIImageView>>(UIImage::named(QString::fromLatin1(image)));
    view->setHighlightedImage(UIImage::named(QString::fromLatin1(pulled)));
    view->setAccessibilityLabel(localized(QString::fromLatin1(title)));
    // What it covers gets no taps.
    view->setUserInteractionEnabled(true);
    view->setHidden(true);
    return view;
}

} // namespace

ComponentsView::ComponentsView(const CGRect& frame)
    : KeyStop(frame)
    , leftPullView(pullView("videoLeftPull", "videoLeftPullEnabled", "viewer.time_start"))
    , rightPullView(pullView("videoRightPull", "videoRightPullEnabled", "viewer.time_end"))
    , xMagnetView(make<DottedView>()) {
    UIScrollView::delegate = this;
    showsVerticalScrollIndicator = false;
    hasLineWithin = true;
    decelerationRate = DecelerationRate::fast;
    // The ends stand outside their bar and must not be cut off. Rows scrolled out of sight are
    // hidden by the mask of updateFade() instead.
    setClipsToBounds(false);
    xMagnetView->setHidden(true);
    for (const Ref<UIView>& each : std::initializer_list<Ref<UIView>>{xMagnetView, leftPullView, rightPullView})
        addSubview(each);

    const auto press = make<UILongPressGestureRecognizer>(this, &ComponentsView::pulled);
    // The press begins at the touch, without a wait; gestureRecognizerShouldBegin() refuses it
    // anywhere but on an end.
    press->minimumPressDuration = 0;
    press->delegate = this;
    addGestureRecognizer(press);
    barDrag = make<UIPanGestureRecognizer>(this, &ComponentsView::dragged);
    barDrag->mouseThreshold = 4;
    barDrag->delegate = this;
    addGestureRecognizer(barDrag);
    // A mouse drag on a bar is to move that bar, so scrolling waits until barDrag has failed.
    panGestureRecognizer()->requireToFail(barDrag);
    doubleTap = make<UITapGestureRecognizer>(this, &ComponentsView::doubleTapped);
    doubleTap->numberOfTapsRequired = 2;
    addGestureRecognizer(doubleTap);
    // This one does not wait for the double tap to fail: the first of two taps selects at once,
    // and doubleTapped() then acts on that selection.
    addGestureRecognizer(make<UITapGestureRecognizer>(this, &ComponentsView::tapped));
    addInteraction(make<UIContextMenuInteraction>(this));
}

// What is shown

void ComponentsView::setDataSource(const Weak<ComponentsViewDataSource>& next) {
    dataSource = next;
    subscriptions.clear();
    groupSubscriptions.clear();
    const auto source = next.lock();
    if (!source) return;
    subscriptions.add(source->focusedModelIDPublisher().sink(
        weakly(this, [](ComponentsView& self, const std::optional<QString>& id) { self.select(id); })));
    subscriptions.add(
        source->previewModelsPublisher().onChange(weakly(this, [](ComponentsView& self) { self.doSoon(bars); })));
    subscriptions.add(source->rootGroupPublisher().sink(
        weakly(this, [](ComponentsView& self, const Ref<EditorGroupModel>& group) { self.followGroup(group); })));
    reload();
}

void ComponentsView::followGroup(const Ref<EditorGroupModel>& group) {
    groupSubscriptions.clear();
    if (group)
        groupSubscriptions.add(
            group->treeModified.onChange(weakly(this, [](ComponentsView& self) { self.doSoon(bars); })));
    doSoon(bars);
}

void ComponentsView::doSoon(unsigned work) {
    // Whatever was pending has its block queued already. If colors (1) is followed by places (2)
    // in the same turn, the second call only makes it 3, and one block does both. The block clears
    // the value before it works, so anything asked for meanwhile gets a block of its own.
    if (std::exchange(pendingWork, pendingWork | work)) return;
    DispatchQueue::main().async(weakly(this, [](ComponentsView& self) {
        const unsigned now = std::exchange(self.pendingWork, 0);
        if (now & bars) return self.reload();
        // What is dragged lies under the finger until that lets go.
        if (self.pullPosition != PullViewPosition::none) return;
        // Work that is dropped during a drag is not queued again; endPulling() asks for places if
        // the bar has moved. Colours are given out in the order of byTime(), so they are renewed
        // after places, too.
        if (now & places) UIView::animate(0.3, [&] { self.layoutComponents(); });
        self.updateColors();
    }));
}

void ComponentsView::reload() {
    const auto source = dataSource.lock();
    if (!source) return;
    const auto old = std::exchange(componentViews, {});
    for (const auto& element : inOrder(*source)) {
        // A bar is known by its element itself, not by the id. Keeping it spares its view and
        // state; bars that nobody claims are removed below.
        const auto known =
            std::ranges::find_if(old, [&](const Ref<ComponentView>& bar) { return bar->model.lock() == element; });
        componentViews.push_back(known == old.end() ? source->makeComponentView(element) : *known);
        if (known == old.end()) {
            addSubview(componentViews.back());
        } else {
            // Known bars come to the front in turn and new ones are added there, so the views are
            // stacked as in componentViews. This covers the pull views, which placePullViews()
            // raises again.
            bringSubviewToFront(*known);
        }
    }
    for (const auto& bar : old) {
        if (std::ranges::find(componentViews, bar) == componentViews.end()) bar->removeFromSuperview();
    }
    takesKeys = !componentViews.empty();
    setAccessibilityLabel(takesKeys ? localized("viewer.bars") : QString());
    watchElements();
    // Forgotten here so that the layout does not scroll to a bar that may be gone, and so that
    // select() takes the focused bar for another one and brings it into sight.
    selectedComponent = nullptr;
    updateTimeScale();
    UIView::performWithoutAnimation([this] { layoutComponents(); });
    select(source->focusedModelIDPublisher());
    updateColors();
}

void ComponentsView::watchElements() {
    modelSubscriptions.clear();
    const auto watch = [this](const AnyProperty& property, unsigned work) {
        modelSubscriptions.add(property.afterChange(weakly(this, [work](ComponentsView& self) { self.doSoon(work); })));
    };
    const auto watchPlace = [&](const ModelPlaceble& item) {
        watch(item.normFrame, colors);
        watch(item.transform, colors);
    };
    for (const auto& bar : componentViews) {
        const auto element = bar->model.lock();
        watchPlace(*element);
        // The times watched below belong to the present settings object. When that is replaced,
        // the reload runs this method again and watches those of the new one.
        watch(element->additionalInfo, bars);
        watch(element->additionalInfo->startTime, places);
        watch(element->additionalInfo->endTime, places);
        watch(element->additionalInfo->subtitles, places);
        const auto group = element->group.lock();
        if (group && group->id != EditorGroupModel::rootID) watchPlace(*group);
    }
}

// Places

void ComponentsView::updateTimeScale() {
    const auto timeline = assetView.lock();
    const double duration = timeline ? timeline->totalDuration() : 0;
    if (duration <= 0) return;
    // How many points a second takes: 300 points for 6 seconds give 50. Without a duration the
    // bars keep the width they had.
    const double width = *timeline->xFor(CMTime::fromSeconds(duration, 1000)) / duration;
    for (const auto& bar : componentViews)
        bar->setSecondWidth(width);
}

std::vector<Ref<ComponentView>> ComponentsView::byTime() const {
    std::vector<std::tuple<bool, CMTime, std::size_t>> order;
    for (std::size_t i = 0; i < componentViews.size(); ++i) {
        const auto model = componentViews[i]->model.lock();
        if (!model) continue;
        const ItemAdditionalInfo& settings = *model->additionalInfo.get();
        // Tuples compare from left to right: false, for subtitles, comes before true, then the
        // earlier start, then the lower index, so that bars with equal times keep their order.
        order.emplace_back(!settings.subtitles.get(), settings.startTime, i);
    }
    std::ranges::sort(order);
    std::vector<Ref<ComponentView>> sorted;
    for (const auto& [isOther, start, i] : order)
        sorted.push_back(componentViews[i]);
    return sorted;
}

void ComponentsView::layoutComponents() {
    const auto timeline = assetView.lock();
    if (!timeline) return;
    std::vector<CMTime> ends;
    for (const auto& bar : byTime()) {
        const auto& settings = bar->model.lock()->additionalInfo;
        // Captions that have lost their words with a clip stay, in case it comes back.
        const Ref<Subtitles> captions = settings->subtitles;
        bar->setHidden(captions && captions->segments.empty());
        if (bar->isHidden()) continue;
        const CMTime start = settings->startTime, end = settings->endTime;
        const auto from = timeline->xFor(start), to = timeline->xFor(end);
        if (!from || !to) return;
        // Takes the first row whose last bar has ended. Bars at 0–4, 2–6 and 5–8 seconds go to
        // rows 0, 1 and 0, since 4 <= 5. One that starts just as another ends shares its row. Only
        // the last end of a row is known, so a gap further left is not filled.
        auto row = std::ranges::find_if(ends, [&](CMTime last) { return last <= start; });
        if (row == ends.end()) row = ends.insert(row, end);
        *row = end;
        bar->setFrame({*from, double(row - ends.begin()) * cellHeight, *to - *from, cellHeight});
        // With the timeline moved by 100 points, a bar that starts at 40 has 60 of them out of
        // sight.
        bar->setOffset(offset - *from);
    }
    const auto rows = std::ranges::count_if(ends, [](CMTime end) { return end > CMTime::zero; });
    setContentSize({bounds().width(), double(rows) * cellHeight});
    setNeedsLayout();
    if (selectedComponent) scrollTo(*selectedComponent);
    placePullViews();
}

void ComponentsView::setOffset(double next) {
    offset = next;
    for (const auto& bar : componentViews)
        bar->setOffset(offset - bar->frame().minX());
}

void ComponentsView::layoutSubviews() {
    UIScrollView::layoutSubviews();
    // At the end, too, there are whole rows.
    const double hidden = contentSize().height - bounds().height();
    // Lets the farthest scroll position fall on a row. With five rows of 27 in a height of 100, 35
    // points are hidden; two rows are 54, so 19 are added below.
    setContentInset({0, 0, hidden > 0 ? std::ceil(hidden / cellHeight) * cellHeight - hidden : 0, 0});
    updateFade();
}

// The last row in sight fades out when others follow.
void ComponentsView::updateFade() {
    const CGRect& room = bounds();
    const double below = contentSize().height - room.maxY();
    // The bounds move with the scrolling, so minY is how far it has gone. Once it is above zero
    // the mask is needed even at the last row, to hide the rows above.
    if (room.minY() <= 0 && below <= 0) {
        if (std::exchange(fade, nullptr)) layer()->setMask(nullptr);
        return;
    }
    if (!fade) {
        fade = make<CAGradientLayer>();
        layer()->setMask(fade);
    }
    // Wider than the bars on both sides, or the mask would cut off the ends that stand beside
    // them.
    constexpr double besideBars = 2 * pullHeight;
    fade->setFrame(room.insetBy(-besideBars, 0));
    // The lowest edge grows clear as more lies below: with 3 points left its alpha is 0.75, with
    // 12 or more it is 0.
    fade->setColors({UIColor::black(), UIColor::gray(0, 1 - std::clamp(below / fadeLength, 0.0, 1.0))});
    // In a height of 48 the fade starts at 0.75. Below 12 points it starts at the top, and nothing
    // is divided by zero.
    fade->setLocations({1 - fadeLength / std::max(room.height(), fadeLength), 1});
    fade->setStartPoint({0.5, 0});
    fade->setEndPoint({0.5, 1});
}

void ComponentsView::scrollViewWillEndDragging(UIScrollView&, CGPoint, CGPoint& target) {
    // Comes to rest on the nearest row: a target of 40 with rows of 27 becomes 27.
    target.y = withinContents({target.x, std::round(target.y / cellHeight) * cellHeight}).y;
}

void ComponentsView::updateColors() {
    const auto bars = byTime();
    std::vector<Ref<EditorPreviewModel>> elements;
    for (const auto& bar : bars)
        elements.push_back(bar->model.lock());
    const auto colors = componentColors(elements);
    for (std::size_t i = 0; i < bars.size(); ++i)
        bars[i]->setColor(overrideColor.value_or(colors[i]));
}

// The selected one

void ComponentsView::select(const std::optional<QString>& id) {
    // An empty id equals that of no element, so no bar is selected and all of them get their full
    // alpha.
    const auto found = std::ranges::find_if(componentViews, [&](const Ref<ComponentView>& bar) {
        const auto model = bar->model.lock();
        return model && model->id == id;
    });
    const Ref<ComponentView> next = found == componentViews.end() ? nullptr : *found;
    const bool isAnother = std::exchange(selectedComponent, next) != next;
    for (const auto& bar : componentViews) {
        bar->setSelected(bar == next);
        bar->setAlpha(!next || bar == next ? 1 : 0.8);
    }
    placePullViews();
    if (isAnother && next) scrollTo(*next);
}

// What is in full sight stays in its place: a second tap is to meet it.
void ComponentsView::scrollTo(const ComponentView& bar) {
    const CGRect& row = bar.frame();
    const double rows = std::floor(bounds().height() / cellHeight) * cellHeight, now = contentOffset().y;
    // Moves no further than needed. With rows of 27 in a height of 100, three whole rows (81) fit;
    // for a bar at 108–135 the offset must lie in 54–108, so from 0 it goes to 54. Taking at least
    // one row keeps the lower bound from passing the upper one in a very low view.
    const double next = std::clamp(now, row.maxY() - std::max(rows, cellHeight), row.minY());
    if (next != now) setContentOffset(withinContents({contentOffset().x, next}), true);
}

void ComponentsView::placePullViews() {
    const bool isShown = selectedComponent && selectedComponent->isResizable();
    leftPullView->setHidden(!isShown);
    rightPullView->setHidden(!isShown);
    if (!isShown) return;
    constexpr double gap = 2, side = pullHeight;
    const CGRect bar = selectedComponent->frame();
    bringSubviewToFront(leftPullView);
    bringSubviewToFront(rightPullView);
    // For a bar from 100 to 200 the left end covers 71 to 98 and the right one 202 to 229.
    leftPullView->setFrame({bar.minX() - gap - side, bar.midY() - side / 2, side, side});
    rightPullView->setFrame({bar.maxX() + gap, bar.midY() - side / 2, side, side});
}
