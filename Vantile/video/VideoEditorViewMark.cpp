#include "Vantile/document/ClipTrim.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/AVAssetTimeSelector.h"
#include "Vantile/video/CardsTimelineView.h"
#include "Vantile/video/ClipMarkView.h"
#include "Vantile/video/ComponentsView.h"
#include "Vantile/video/VideoEditorView.h"
#include "Vantile/video/model/ClipTiming.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/media/AVAsset.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIFeedbackGenerator.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPanGestureRecognizer.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

// The clip that somebody has marked on a wide screen: its ends are dragged to trim it, and the whole clip to another
// place.

namespace {

constexpr double noticeable = 0.001;

} // namespace

void VideoEditorView::addMark() {
    markView->setHidden(true);
    jointLine->setHidden(true);
    jointLine->setUserInteractionEnabled(false);
    jointLine->setBackgroundColor(UIColor::named(u"premium_subtitles"_s));
    jointLine->layer()->setCornerRadius(2);
    scrollView->addSubview(markView);
    addSubview(jointLine);

    const auto press = make<UILongPressGestureRecognizer>(this, &VideoEditorView::endPulled);
    press->minimumPressDuration = 0;
    markView->addGestureRecognizer(press);
    // Fingers move the film, the mouse a clip of it.
    const auto drag = make<UIPanGestureRecognizer>(this, &VideoEditorView::clipDragged);
    drag->delegate = this;
    drag->mouseThreshold = 8;
    clipDrag = drag;
    interactionHost->addGestureRecognizer(drag);
    scrollView->panGestureRecognizer()->requireToFail(drag);
}

std::optional<int> VideoEditorView::markedClip() const {
    const auto found = std::ranges::find(clipStarts, marked.lock(), &ClipStart::clip);
    return found == clipStarts.end() ? std::nullopt : std::optional(int(found - clipStarts.begin()));
}

void VideoEditorView::markClip(std::optional<int> clip) {
    if (!isStill()) clip = std::nullopt;
    const Ref<VideoItem> next =
        clip && *clip >= 0 && *clip < int(clipStarts.size()) ? clipStarts[std::size_t(*clip)].clip : nullptr;
    if (next == marked.lock()) return;
    // Either a clip is chosen or something that lies over it.
    const auto source = next ? dataSource.lock() : nullptr;
    if (source && source->focusedModelIDPublisher().get()) source->selectComponent(nullptr);
    marked = Weak<VideoItem>(next);
    placeMark();
    const auto frame = next && displayMode_ == TimelineDisplayMode::timeline ? clipFrame(*clip) : std::nullopt;
    if (frame && (frame->maxX() < 0 || frame->minX() > bounds().width()))
        scrollView->setContentOffset(
            scrollView->withinContents({scrollView->contentOffset().x + frame->midX() - bounds().width() / 2, 0}),
            true);
    if (markChanged) markChanged();
}

void VideoEditorView::markJoint(const Ref<VideoItem>& clipBefore) {
    openJoint = Weak<VideoItem>(clipBefore);
    layoutChips();
    cardsView->markJoint(clipBefore);
}

void VideoEditorView::placeMark() {
    const auto clip = markedClip();
    markView->setHidden(!clip || displayMode_ == TimelineDisplayMode::cards);
    cardsView->markClip(clip ? marked.lock() : nullptr);
    layoutChips();
    if (clip) markView->setFrame(interactionHost->convertTo(scrollView.get(), stripFrame(*clip)).insetBy(0, -1));
}

bool VideoEditorView::shouldReceiveTouch(const UIGestureRecognizer& gesture, const UITouch& touch) {
    return &gesture != clipDrag.get() || (isStill() && touch.isMouse() && clipStarts.size() > 1);
}

bool VideoEditorView::shouldRecognizeSimultaneously(const UIGestureRecognizer& gesture, const UIGestureRecognizer&) {
    return &gesture != clipDrag.get();
}

void VideoEditorView::scrollBy(double step) {
    scrollView->setContentOffset(scrollView->withinContents(scrollView->contentOffset() + CGPoint{step, 0}));
    if (carried) carry(carried->finger);
}

// Trimming

void VideoEditorView::endPulled(UILongPressGestureRecognizer& press) {
    using State = UIGestureRecognizer::State;
    const double finger = press.locationIn(this).x;
    if (press.state() == State::began) {
        beginTrim(markView->endAt(press.locationIn(markView.get())));
        if (trimming) trimming->finger = finger;
    } else if (press.state() == State::changed && trimming) {
        trimming->now = finger;
        if (std::exchange(isTrimDue, true)) return;
        // A film takes a moment to be put together: not for each step of the mouse.
        constexpr double moment = 0.04;
        DispatchQueue::main().asyncAfter(moment, weakly(this, [](VideoEditorView& self) {
                                             self.isTrimDue = false;
                                             self.trimToFinger();
                                         }));
    } else {
        if (press.state() == State::ended) trimToFinger();
        if (press.state() == State::cancelled && trimming) trimming->clip->cancel();
        endTrim();
    }
}

void VideoEditorView::beginTrim(PullViewPosition end) {
    const auto clip = markedClip();
    if (!clip || end == PullViewPosition::none) return;
    if (timesWillChange) timesWillChange();
    pause();
    const CGRect place = *clipFrame(*clip);
    const bool isStart = end == PullViewPosition::left;
    trimming.emplace(std::make_unique<ClipTrim>(model, *clip, isStart), isStart ? place.maxX() : place.minX());
    markView->setPulled(end, shownSeconds(*clip));
}

void VideoEditorView::trimToFinger() {
    // Whoever only touches an end stays at the time that is shown.
    if (trimming && trimming->now)
        trimBy((*trimming->now - trimming->finger) * secondsPerScreen / scrollView->bounds().width());
}

void VideoEditorView::trimBy(double seconds) {
    if (!trimming || trimming->clip->isGone()) return;
    const ClipTrim& trim = *trimming->clip;
    trimming->clip->moveTo(seconds);
    const auto range = *model->clipTimeRange(trim.clip);
    // After a transition, where nothing else is seen.
    const double start = range.start + model->transitionOverlap(trim.clip - 1) + noticeable;
    model->currentTime = CMTime::fromSeconds(trim.isStart ? start : std::max(range.end - 2 * noticeable, 0.0), 1000);
    markView->setPulled(trim.isStart ? PullViewPosition::left : PullViewPosition::right, shownSeconds(trim.clip));
}

void VideoEditorView::endTrim() {
    if (!trimming) return;
    trimming.reset();
    markView->setPulled(PullViewPosition::none);
    layoutTimeline();
    scrollView->setContentOffset(scrollView->withinContents(scrollView->contentOffset()), true);
}

double VideoEditorView::shownSeconds(int clip) const {
    return shownDuration(*model->videoClips[std::size_t(clip)]).seconds();
}

// Another order

void VideoEditorView::clipDragged(UIPanGestureRecognizer& pan) {
    using State = UIGestureRecognizer::State;
    const double finger = pan.locationIn(this).x;
    if (pan.state() == State::began) {
        const CGPoint start = pan.locationIn(interactionHost.get()) - pan.translationIn(interactionHost.get());
        if (const auto clip = clipAt(start)) lift(*clip, finger);
    } else if (pan.state() == State::changed) {
        if (!carried) return;
        carry(finger);
        sideScrolling.moveTo(convertTo(nullptr, CGPoint{finger, 0}).x);
    } else {
        drop(pan.state() == State::ended);
    }
}

void VideoEditorView::lift(int clip, double finger) {
    constexpr double widest = 220, rise = 18, alpha = 0.9;
    pause();
    markClip(clip);
    const CGRect seen = assetBackgroundView->frame().intersection(*clipFrame(clip));
    const double width = std::min(seen.width(), widest);
    const double left = std::clamp(finger - width / 2, seen.minX(), seen.maxX() - width);
    const CGRect part = convertTo(assetBackgroundView.get(), CGRect(left, seen.minY(), width, seen.height()));
    const auto picture = assetBackgroundView->snapshotView(part);
    picture->setUserInteractionEnabled(false);
    picture->layer()->setShadowOpacity(0.5);
    picture->layer()->setShadowRadius(10);
    picture->layer()->setShadowOffset({0, 4});
    picture->setFrame(assetBackgroundView->convertTo(this, part));
    addSubview(picture);
    carried = {clip, clip, picture, picture->center().x - finger, finger};
    // What lies below stays in sight.
    UIView::animate(0.15, [&] {
        picture->setTransform(CGAffineTransform::translation(0, -rise));
        picture->setAlpha(alpha);
    });
    sideScrolling.begin(convertTo(nullptr, CGPoint{finger, 0}).x);
    UIImpactFeedbackGenerator().impactOccurred();
    carry(finger);
}

void VideoEditorView::carry(double finger) {
    constexpr double lineWidth = 4;
    carried->finger = finger;
    carried->picture->setCenter({finger + carried->grip, carried->picture->center().y});
    const double place = convertTo(interactionHost.get(), CGPoint{finger, 0}).x;
    const auto jointAt = [&](int joint) {
        return joint < int(clipStarts.size()) ? stripFrame(joint).minX() : stripFrame(joint - 1).maxX();
    };
    int nearest = 0;
    for (int joint = 1; joint <= int(clipStarts.size()); ++joint) {
        if (std::abs(jointAt(joint) - place) < std::abs(jointAt(nearest) - place)) nearest = joint;
    }
    // On either side of the clip itself nothing changes.
    const bool isSame = nearest == carried->clip || nearest == carried->clip + 1;
    if (std::exchange(carried->joint, nearest) != nearest && !isSame) UISelectionFeedbackGenerator().selectionChanged();
    jointLine->setHidden(isSame);
    const CGRect strip = assetBackgroundView->frame();
    const double line = interactionHost->convertTo(this, CGPoint{jointAt(nearest), 0}).x;
    jointLine->setFrame(
        {line - lineWidth / 2, strip.minY() - 2 * lineWidth, lineWidth, strip.height() + 4 * lineWidth});
    bringSubviewToFront(jointLine);
}

bool VideoEditorView::letGo() {
    const bool isHeld = trimming || state_ == VideoEditorState::reschedule;
    trimToFinger();
    endTrim();
    componentsView->endPulling();
    return isHeld;
}

bool VideoEditorView::isCarryingClip() const {
    return carried || cardsView->isCarrying();
}

void VideoEditorView::drop(bool isMoved) {
    if (!carried) return;
    sideScrolling.end();
    const Carried dropped = *std::exchange(carried, std::nullopt);
    jointLine->setHidden(true);
    UIView::animate(
        0.15, [&] { dropped.picture->setAlpha(0); },
        [picture = dropped.picture](bool) { picture->removeFromSuperview(); });
    const int place = dropped.joint > dropped.clip ? dropped.joint - 1 : dropped.joint;
    if (!isMoved || place == dropped.clip) return;
    if (timesWillChange) timesWillChange();
    model->moveClip(dropped.clip, place);
}

// Keys

bool VideoEditorView::takeKey(const UIKey& key) {
    using Code = UIKey::Code;
    if (key.control || key.alt || (key.code != Code::left && key.code != Code::right)) return false;
    if (state_ == VideoEditorState::selection || state_ == VideoEditorState::reschedule) return false;
    applyState(VideoEditorState::normal);
    const int way = key.code == Code::left ? -1 : 1;
    if (isRearranging()) return cardsView->go(way), true;
    const double now = model->currentTime->seconds();
    // A hair after its beginning, or the one before would be seen.
    const double next = key.shift ? now + way : pictureBeside(now, way) + noticeable;
    model->currentTime = std::clamp(CMTime::fromSeconds(next, 1000), minimumPlaybackTime,
                                    std::max(model->pageDuration(), minimumPlaybackTime));
    return true;
}

double VideoEditorView::pictureBeside(double time, int way) const {
    const auto place = model->clipLocation(CMTime::fromSeconds(time, 1000));
    const Ref<AVURLAsset> film = place ? model->videoClips[std::size_t(place->clip)]->asset() : nullptr;
    const auto tracks = film ? film->tracks(AVMediaType::video) : std::vector<Ref<AVAssetTrack>>();
    constexpr double usualRate = 30;
    const double rate =
        !tracks.empty() && tracks[0]->nominalFrameRate() > 0 ? tracks[0]->nominalFrameRate() : usualRate;
    // Times are whole milliseconds.
    return (std::floor((time + noticeable) * rate) + way) / rate;
}

CMTime VideoEditorView::playhead() const {
    return model->currentTime;
}

bool VideoEditorView::keyPressed(const UIKey& key) {
    const int way = key.code == UIKey::Code::left ? -1 : key.code == UIKey::Code::right ? 1 : 0;
    if (way == 0 || key.control || key.alt) return UIView::keyPressed(key);
    const auto clip = markedClip();
    if (const PullViewPosition end = markView->endWithKeys(); clip && end != PullViewPosition::none) {
        beginTrim(end);
        const auto place = *model->clipTimeRange(*clip);
        const double middle = (place.start + place.end) / 2;
        trimBy(key.shift ? way : way * (pictureBeside(middle, 1) - pictureBeside(middle, 0)));
        endTrim();
        return true;
    }
    if (!interactionHost->isFirstResponder() || clipStarts.empty()) return UIView::keyPressed(key);
    const int count = int(clipStarts.size());
    markClip(clip ? (*clip + way + count) % count : way > 0 ? 0 : count - 1);
    return true;
}
