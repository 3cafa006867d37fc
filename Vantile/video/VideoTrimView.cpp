/*
 * Lets a person choose a part of a film on a strip of its pictures, and plays that part. The times
 * start and end are what counts: a drag moves the frame, reads the time off the strip at its new
 * edge and stores it through moveTime, and layOutTrim then sets the frame anew from the times.
 * Arrow keys go through moveTime too. Player ticks, drags, keys and setRange all lead to
 * timeUpdated, which stops at the end of the part, tells the delegate and moves the playhead.
 */
#include "Vantile/video/VideoTrimView.h"

#include "PellamComponents/TouchDownPanGestureRecognizer.h"
#include "PellamFoundation/TimeText.h"
#include "PellamFoundation/media/Assets.h"
#include "Vantile/video/AVAssetTimeSelector.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// From the top of the view: the time to 26, the playhead from 30 to 91, the film from 50 to 95,
// the duration from 100 to 112.
constexpr double bandTop = 50, bandHeight = 45, gap = 16;
// The sides of the frame, which lie outside the chosen part.
constexpr double sideWidth = 27, narrowestFrame = 60;
// A white line with a dark edge.
constexpr double indicatorTop = 30, indicatorWidth = 5, indicatorHeight = 61;
constexpr double labelHeight = 26, labelMargin = 12;
// How far beside a handle a finger still takes it.
constexpr double reach = 22;
// In seconds. A new film starts with at most this much chosen, and moveTime holds a moved end to
// it; setRange does not.
constexpr double longestPart = 300;

Ref<UIImage> frameImage(bool isLocked) {
    return UIImage::named(isLocked ? u"videoTrimRectangleLocked"_s : u"videoTrimRectangle"_s)
        ->resizableImage({10, sideWidth, 10, sideWidth});
}

UIButtonConfiguration playButton() {
    constexpr double aroundIcon = 12.5;
    UIButtonConfiguration look = UIButtonConfiguration::floatingIcon();
    look.contentInsets = {aroundIcon, aroundIcon, aroundIcon, aroundIcon};
    look.minimumSize = {bandHeight, bandHeight};
    return look;
}

// Times are whole milliseconds: the first one at which that picture is seen.
double pictureBeside(double time, int way, double rate) {
    // Rounding up keeps the result inside its picture. At 30 pictures a second, a step right from
    // 1 s leads to picture 31, which begins at 1.0333 s and gives 1.034. Rounded down, 1.033 would
    // still lie in picture 30, and the next step would go nowhere. The small allowance absorbs
    // floating-point error where a picture begins exactly on a millisecond.
    constexpr double imprecision = 1e-6;
    const double picture = std::floor((time + imprecision) * rate) + way;
    return std::ceil((picture / rate - imprecision) * 1000) / 1000;
}

Ref<UIView> shade() {
    const auto view = make<UIView>();
    view->setBackgroundColor(UIColor::gray(0, 0.7));
    return view;
}

} // namespace

// Shows where the keys are. What they do is up to the view around it.
class VideoTrimView::Stop final : public UIControl {
public:
    Stop(const char* name, std::function<void()> reached)
        : reached(std::move(reached)) {
        setAccessibilityLabel(localized(QString::fromLatin1(name)));
    }
    bool becomeFirstResponder() override {
        if (!UIControl::becomeFirstResponder()) return false;
        reached();
        return true;
    }
    bool keyPressed(const UIKey& key) override { return UIView::keyPressed(key); }

private:
    const std::function<void()> reached;
};

VideoTrimView::VideoTrimView(const CGRect& frame)
    : UIView(frame)
    , backgroundView(make<UIView>())
    , actionButton(make<UIButton>(playButton()))
    , trimPlaceholder(make<UIView>())
    , assetBackgroundView(make<AVAssetTimeSelector>())
    , leftDimmerView(shade())
    , rightDimmerView(shade())
    , dragImageView(make<UIImageView>(UIImage::named(u"videoTrimDrag"_s)))
    , trimImageView(make<UIImageView>(frameImage(false)))
    , indicatorView(make<UIView>())
    , timeLabel(make<UILabel>())
    , durationLabel(make<UILabel>()) {
    constexpr double wholeFilm = 100000;
    assetBackgroundView->maxDuration = wholeFilm;
    assetBackgroundView->setUserInteractionEnabled(false);
    assetBackgroundView->setClipsToBounds(true);
    assetBackgroundView->layer()->setCornerRadius(4);
    assetBackgroundView->addSubview(leftDimmerView);
    assetBackgroundView->addSubview(rightDimmerView);
    dragImageView->sizeToFit();
    trimPlaceholder->setClipsToBounds(true);
    for (const Ref<UIView>& part :
         std::initializer_list<Ref<UIView>>{assetBackgroundView, dragImageView, trimImageView})
        trimPlaceholder->addSubview(part);
    const auto stop = [this](const char* name, Handle handle) {
        const auto made = make<Stop>(name, [this, handle] { latest = handle; });
        trimPlaceholder->addSubview(made);
        return made;
    };
    // In the order in which layOutTrim places them by index.
    stops = {stop("viewer.time_start", Handle::start), stop("viewer.trimmed_part", Handle::center),
             stop("viewer.time_end", Handle::end)};
    actionButton->addTarget(this, &VideoTrimView::playOrPause, UIControlEvents::touchUpInside);
    backgroundView->addSubview(actionButton);
    backgroundView->addSubview(trimPlaceholder);
    const auto pan = make<TouchDownPanGestureRecognizer>(this, &VideoTrimView::panned);
    pan->maximumNumberOfTouches = 1;
    pan->delegate = this;
    backgroundView->addGestureRecognizer(pan);
    addSubview(backgroundView);

    durationLabel->setFont(UIFont::system(10, UIFont::Weight::medium));
    durationLabel->setTextAlignment(NSTextAlignment::right);
    addSubview(durationLabel);
    // Digits of equal width keep the label, which is sized to its text, from twitching while the
    // time runs.
    timeLabel->setFont(UIFont::system(13, UIFont::Weight::medium).withMonospacedDigits());
    timeLabel->setTextAlignment(NSTextAlignment::center);
    timeLabel->setTextColor(UIColor(0.922, 0.922, 0.961, 0.6));
    timeLabel->setBackgroundColor(UIColor::gray(0.275, 0.8));
    timeLabel->setClipsToBounds(true);
    timeLabel->layer()->setCornerRadius(labelHeight / 2);
    addSubview(timeLabel);
    indicatorView->setUserInteractionEnabled(false);
    indicatorView->setBackgroundColor(UIColor::white());
    indicatorView->layer()->setCornerRadius(indicatorWidth / 2);
    indicatorView->layer()->setBorderWidth(1);
    indicatorView->layer()->setBorderColor(UIColor::black());
    addSubview(indicatorView);
    refreshControls();
}

VideoTrimView::~VideoTrimView() = default;

void VideoTrimView::setAsset(const Ref<AVAsset>& asset) {
    assetBackgroundView->setAsset(asset);
    const double duration = videoDuration(*asset).seconds();
    durationLabel->setText(timeText(duration));
    start = CMTime::zero;
    // Cut to whole milliseconds: 12.3456 s becomes 12.345. This has to come before timeUpdated,
    // which compares with the end.
    end = CMTime(qint64(std::min(duration, longestPart) * 1000), 1000);
    timeUpdated(CMTime::zero);
    setNeedsLayout();
}

void VideoTrimView::setPlayer(const Ref<AVPlayer>& next) {
    player = next;
    timeObserver = {};
    endObserver = {};
    if (!player) return;
    // About 30 times a second. Ticks of a paused player are left out, since a drag or a key has
    // already shown the time it sought.
    timeObserver = player->addPeriodicTimeObserver({33, 1000}, weakly(this, [](VideoTrimView& self, CMTime time) {
                                                       if (self.isPlaying) self.timeUpdated(time);
                                                   }));
    // Bound to the item the player has now, so a player that is given another item has to be set
    // again. This catches a film that ends between two ticks.
    endObserver = NotificationCenter::default_().addObserver(
        AVPlayerItem::didPlayToEndTimeNotification,
        weakly(this, [](VideoTrimView& self, const Notification&) { self.finish(); }), player->currentItem().get());
}

// Both ends are stored before timeUpdated, which compares with the end and tells the delegate.
void VideoTrimView::setRange(const CMTimeRange& range) {
    start = range.start;
    end = range.end();
    isFinished = false;
    if (player) player->seek(start);
    timeUpdated(start);
    layOutTrim();
    refreshControls();
}

void VideoTrimView::setLockTrimming(bool locked) {
    // handleAt and takeKey read this flag and then leave just the middle to move.
    isLocked = locked;
    trimImageView->setImage(frameImage(locked));
}

// Playing

void VideoTrimView::playOrPause() {
    if (isPlaying) return stop();
    if (!player) return;
    // After the end it begins again at the start of the part; after a pause it goes on from where
    // it stood.
    if (std::exchange(isFinished, false)) player->seek(start);
    isPlaying = true;
    refreshControls();
    player->play();
}

void VideoTrimView::stop() {
    isPlaying = false;
    refreshControls();
    if (player) player->pause();
}

void VideoTrimView::finish() {
    // Set before stop, whose refreshControls chooses the replay icon by it.
    isFinished = true;
    stop();
}

void VideoTrimView::timeUpdated(CMTime time) {
    shown = time;
    // Holds for a dragged end as well, as its time equals the end: the next press of the button
    // then plays from the start.
    if (time >= end) finish();
    if (const auto listener = delegate.lock()) listener->trimRangeChanged();
    showPlayhead();
}

// Dragging

bool VideoTrimView::shouldReceiveTouch(const UIGestureRecognizer&, const UITouch& touch) {
    // The pan covers the button too, and without this a press on it would also count as a drag,
    // which stops the film.
    return touch.view() != actionButton;
}

// Each side can be taken from 22 points outside the frame to its inner edge: with a frame 100
// wide, from -22 to 27 and from 73 to 122. Even the narrowest frame, 60 wide, keeps these two
// apart.
VideoTrimView::Handle VideoTrimView::handleAt(CGPoint place) const {
    const CGRect frame = trimImageView->frame();
    const CGPoint p = place - frame.origin;
    const CGRect left(-reach, -reach, reach + sideWidth, frame.height() + 2 * reach);
    if (!isLocked && left.contains(p)) return Handle::start;
    if (!isLocked && left.offsetBy(frame.width() - sideWidth + reach, 0).contains(p)) return Handle::end;
    return dragImageView->frame().insetBy(-reach, -reach).contains(place) ? Handle::center : Handle::none;
}

// A finger that comes down leads to that moment of the film, whatever it takes hold of.
void VideoTrimView::panned(TouchDownPanGestureRecognizer& pan) {
    using State = UIGestureRecognizer::State;
    isFinished = false;
    // When a gesture begins, dragged is still none, so this leads to the touched moment and leaves
    // the part alone; the handle is chosen only further down.
    const double place = drag(dragged, pan.translationIn(this).x, pan.locationIn(assetBackgroundView.get()).x);
    // The next call then gets only the distance since this one, which drag adds to the frame.
    if (dragged != Handle::none) pan.setTranslation({}, this);
    if (const auto time = assetBackgroundView->timeAt(place)) moveTime(dragged, *time);
    // Puts the frame back on the stored times, also when the strip gave no time or moveTime pulled
    // the other end along.
    layOutTrim();
    if (pan.state() == State::began) {
        stop();
        dragged = handleAt(pan.locationIn(trimPlaceholder.get()));
        partBefore = {start, end - start};
        if (dragged != Handle::none) latest = dragged;
    } else if (pan.state() != State::changed) {
        // A cancelled drag restores the part; a mere seek has none to restore.
        if (std::exchange(dragged, Handle::none) != Handle::none && pan.state() == State::cancelled)
            setRange(partBefore);
        showPlayhead();
    }
    refreshControls();
}

// The frame is placed in trimPlaceholder, where the strip begins 27 points further in. So its left
// edge, read as a place in the strip, is the start of the part, and its right edge less both sides
// is the end: a frame from 10 to 164 stands for the strip from 10 to 110.
double VideoTrimView::drag(Handle handle, double distance, double touched) {
    CGRect frame = trimImageView->frame();
    const double room = trimPlaceholder->bounds().width();
    switch (handle) {
    case Handle::none:
        return touched;
    case Handle::start: {
        // At its narrowest, 60 points, the sides take 54 and leave 6 of the film between them.
        const double x = std::min(std::max(frame.minX() + distance, 0.0), frame.maxX() - narrowestFrame);
        frame = CGRect::fromEdges(x, frame.minY(), frame.maxX(), frame.maxY());
        break;
    }
    case Handle::end:
        frame.size.width = std::max(std::min(frame.width() + distance, room - frame.minX()), narrowestFrame);
        break;
    case Handle::center:
        frame.origin.x = std::min(std::max(frame.minX() + distance, 0.0), room - frame.width());
        break;
    }
    trimImageView->setFrame(frame);
    return handle == Handle::end ? frame.maxX() - 2 * sideWidth : frame.minX();
}

void VideoTrimView::moveTime(Handle handle, CMTime time) {
    // The length is taken before an end moves, since the middle keeps it. An end that would make
    // the part too long pulls the other along: with 100 to 400 s, a start moved to 50 brings the
    // end to 350.
    const CMTime longest = CMTime::fromSeconds(longestPart, 1000), length = end - start;
    if (handle == Handle::start) {
        start = time;
        end = std::min(end, start + longest);
    } else if (handle == Handle::end) {
        end = time;
        start = std::max(start, end - longest);
    } else if (handle == Handle::center) {
        start = time;
        end = time + length;
    }
    if (player) player->seek(time);
    timeUpdated(time);
}

bool VideoTrimView::takeKey(const UIKey& key) {
    using Code = UIKey::Code;
    const Ref<AVAsset>& film = assetBackgroundView->asset();
    if (!film || key.control || key.alt || (key.code != Code::left && key.code != Code::right)) return false;
    stop();
    constexpr double usualRate = 30, shortest = 0.1;
    const auto tracks = film->tracks(AVMediaType::video);
    const double rate = tracks.empty() ? 0 : tracks[0]->nominalFrameRate();
    const double first = start.seconds(), last = end.seconds(), whole = videoDuration(*film).seconds();
    const Handle handle = isLocked ? Handle::center : latest;
    const double now = handle == Handle::end ? last : first;
    const int way = key.code == Code::left ? -1 : 1;
    const double wanted = key.shift ? now + way : pictureBeside(now, way, rate > 0 ? rate : usualRate);
    // The inner min and max keep the lower bound from passing the upper one, which std::clamp
    // requires, even in a film shorter than 0.1 s. With a part from 2 to 5 s in a film of 10 s,
    // the start goes up to 4.9, the end down to 2.1, and the middle moves the start up to 7.
    const double next = handle == Handle::start ? std::clamp(wanted, 0.0, std::max(last - shortest, 0.0))
                        : handle == Handle::end ? std::clamp(wanted, std::min(first + shortest, whole), whole)
                                                : std::clamp(wanted, 0.0, std::max(whole - (last - first), 0.0));
    moveTime(handle, CMTime::fromSeconds(next, 1000));
    layOutTrim();
    return true;
}

// What is seen

void VideoTrimView::refreshControls() {
    const auto show = [this](const char* image, const char* name) {
        actionButton->setImage(UIImage::named(QString::fromLatin1(image)));
        actionButton->setAccessibilityLabel(localized(QString::fromLatin1(name)));
    };
    if (isPlaying) {
        show("pauseIcon", "pause");
    } else if (isFinished) {
        show("replayIcon", "play");
    } else {
        show("playIcon", "play");
    }
}

void VideoTrimView::layoutSubviews() {
    UIView::layoutSubviews();
    const double width = bounds().width();
    backgroundView->setFrame({0, bandTop, width, bandHeight});
    actionButton->setFrame({0, 0, bandHeight, bandHeight});
    const double left = bandHeight + gap;
    trimPlaceholder->setFrame({left, 0, width - left, bandHeight});
    assetBackgroundView->setFrame({sideWidth, 0, width - left - 2 * sideWidth, bandHeight});
    // The strip has to take on its new width before layOutTrim and showPlayhead ask it for places.
    assetBackgroundView->layoutIfNeeded();
    durationLabel->setFrame({left, bandTop + bandHeight + 5, width - left, 12});
    layOutTrim();
    showPlayhead();
}

void VideoTrimView::layOutTrim() {
    // Where the strip gives no place, both are 0 and the frame is just its two sides, 54 wide.
    const double from = assetBackgroundView->xFor(start).value_or(0), to = assetBackgroundView->xFor(end).value_or(0);
    trimImageView->setFrame({from, 0, to - from + 2 * sideWidth, bandHeight});
    dragImageView->setCenter(trimImageView->center());
    const CGRect frame = trimImageView->frame();
    stops[0]->setFrame({frame.minX(), 0, sideWidth, bandHeight});
    stops[1]->setFrame({frame.minX() + sideWidth, 0, std::max(frame.width() - 2 * sideWidth, 1.0), bandHeight});
    stops[2]->setFrame({frame.maxX() - sideWidth, 0, sideWidth, bandHeight});
    leftDimmerView->setFrame({0, 0, from, bandHeight});
    rightDimmerView->setFrame({to, 0, assetBackgroundView->bounds().width() - to, bandHeight});
}

// Within the chosen part, while its ends are dragged.
void VideoTrimView::showPlayhead() {
    const double width = assetBackgroundView->bounds().width();
    double x = assetBackgroundView->xFor(shown).value_or(0);
    // Half the line's width to the inside, so the line does not cover the edge being dragged.
    // Without a drag the shift grows with the time instead: on a strip 300 wide, 0 stays at 0 and
    // 300 becomes 297.5. A width of 0 is left out, as it would be divided by.
    if (dragged == Handle::end) {
        x -= indicatorWidth / 2;
    } else if (dragged != Handle::none) {
        x += indicatorWidth / 2;
    } else if (width > 0) {
        x *= (width - indicatorWidth / 2) / width;
    }
    const double middle = assetBackgroundView->convertTo(this, CGPoint{x, 0}).x;
    timeLabel->setText(timeText(shown.seconds()));
    const double labelWidth = timeLabel->intrinsicContentSize().width + 2 * labelMargin;
    timeLabel->setFrame({middle - labelWidth / 2, 0, labelWidth, labelHeight});
    indicatorView->setFrame({middle - indicatorWidth / 2, indicatorTop, indicatorWidth, indicatorHeight});
}
