/*
 * Plays a moving picture by the ticks of a display link. A new image sets everything back, gets a
 * buffer for its frames, and starts if the view plays by itself and is in a window. Each tick adds
 * to the time the frame has been on screen; once that is over, the next one is taken from the
 * buffer and shown, and the one after it is requested. If it is not there yet, the view waits and
 * the clock stands still.
 */
#include "animated-image/ZqAnimatedImageView.h"

#include "animated-image/FrameBuffer.h"
#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/NotificationCenter.h"
#include "platform/ui/UIApplication.h"

ZqAnimatedImageView::ZqAnimatedImageView(const Ref<UIImage>& image)
    : UIImageView(image) {}

ZqAnimatedImageView::~ZqAnimatedImageView() {
    if (buffer) buffer->end();
    if (link) link->invalidate();
}

void ZqAnimatedImageView::setAutoPlayAnimatedImage(bool playsByItself) {
    this->playsByItself = playsByItself;
    playOrStop();
}

void ZqAnimatedImageView::imageChanged() {
    stopAnimating();
    if (buffer) buffer->end();
    buffer = nullptr;
    frame = nullptr;
    index = rounds = 0;
    shownFor = 0;
    isWaiting = false;
    // The last image may have shown just a part of itself, so the layer goes back to the whole.
    layer()->setContentsRect({0, 0, 1, 1});

    moving = as<ZqAnimatedImage>(UIImageView::shownImage());
    if (moving && moving->animatedImageFrameCount() < 2) moving = nullptr;
    if (moving) {
        buffer = std::make_shared<FrameBuffer>(moving, maxBufferSize);
        show(0, UIImageView::shownImage());
        if (!link) {
            link = make<CADisplayLink>(weakly(this, [](auto& self, const CADisplayLink& link) { self.tick(link); }));
            link->setPaused(true);
            inBackground = NotificationCenter::default_().addObserver(
                UIApplication::didEnterBackgroundNotification, weakly(this, [](auto& self, const Notification&) {
                    if (self.moving) self.buffer->keepOnly((self.index + 1) % self.moving->animatedImageFrameCount());
                }));
        }
    }
    UIImageView::imageChanged();
    playOrStop();
}

Ref<UIImage> ZqAnimatedImageView::shownImage() const {
    // The base class is asked on purpose: isAnimating() of this class is also true while the link
    // runs, and would hide the frames as they play.
    return frame && !UIImageView::isAnimating() ? frame : UIImageView::shownImage();
}

void ZqAnimatedImageView::show(int next, const Ref<UIImage>& picture) {
    index = next;
    // A damaged frame leaves the one before it on screen.
    if (picture) frame = picture;
    if (const auto part = moving->animatedImageContentsRectAtIndex(index)) {
        const CGSize whole = frame->size();
        const CGRect all(0, 0, 1, 1);
        // As fractions of the whole: a part at x 50 and 50 wide, in an image 200 points wide,
        // becomes 0.25 and 0.25.
        const CGRect seen = CGRect(part->minX() / whole.width, part->minY() / whole.height, part->width() / whole.width,
                                   part->height() / whole.height)
                                .intersection(all);
        layer()->setContentsRect(seen.isEmpty() ? all : seen);
    }
    setNeedsDisplay();
}

void ZqAnimatedImageView::playOrStop() {
    if (!playsByItself) return;
    if (superview() && window()) {
        startAnimating();
    } else {
        stopAnimating();
    }
}

void ZqAnimatedImageView::startAnimating() {
    // Pictures that somebody has put in a row come before one that moves by itself.
    if (!frames().empty()) return UIImageView::startAnimating();
    if (!moving || isAnimating()) return;
    // After the last round the first frame is due at once.
    const int total = moving->animatedImageLoopCount();
    if (total > 0 && rounds >= total) isWaiting = true;
    rounds = 0;
    // Lets the first tick count one duration of the link, not the whole pause.
    lastTick = 0;
    link->setPaused(false);
    buffer->fetch((index + 1) % moving->animatedImageFrameCount());
}

void ZqAnimatedImageView::stopAnimating() {
    UIImageView::stopAnimating();
    if (link) link->setPaused(true);
}

bool ZqAnimatedImageView::isAnimating() const {
    return UIImageView::isAnimating() || (link && !link->isPaused());
}

void ZqAnimatedImageView::setCurrentAnimatedImageIndex(int next) {
    if (!moving || next < 0 || next >= moving->animatedImageFrameCount() || next == index) return;
    show(next, moving->animatedImageFrameAtIndex(next));
    shownFor = 0;
    isWaiting = false;
    const int following = (next + 1) % moving->animatedImageFrameCount();
    buffer->keepOnly(following);
    if (isAnimating()) buffer->fetch(following);
}

int ZqAnimatedImageView::bufferedFrameCount() const {
    return buffer ? buffer->count() : 0;
}

// `moving` is set here: the link is let run by startAnimating() after it has found one, and
// imageChanged() pauses it before changing it.
void ZqAnimatedImageView::tick(const CADisplayLink& link) {
    const int next = (index + 1) % moving->animatedImageFrameCount();
    if (!isWaiting) {
        // Pictures of the screen may be left out.
        shownFor += lastTick > 0 ? link.timestamp() - lastTick : link.duration();
        lastTick = link.timestamp();
        // Time left over goes to the next frame: 0.13 s on a frame of 0.1 s leaves 0.03. After a
        // long hold-up the rest is cut to the next frame's duration, so that just this one is
        // hurried.
        const double duration = moving->animatedImageDurationAtIndex(index);
        constexpr double rounding = 1e-6;
        if (shownFor + rounding < duration) return;
        // With 2 rounds, the second step from the last frame to 0 stops here, before anything new
        // is shown.
        if (next == 0 && ++rounds == moving->animatedImageLoopCount()) return stopAnimating();
        // However late it is, no frame is left out.
        shownFor = std::min(shownFor - duration, moving->animatedImageDurationAtIndex(next));
    }
    // Renewed while waiting too, so that the wait does not count for the frame that comes.
    lastTick = link.timestamp();
    const auto arrived = buffer->take(next);
    isWaiting = !arrived;
    if (arrived) show(next, arrived->image);
    buffer->fetch(arrived ? (next + 1) % moving->animatedImageFrameCount() : next);
}
