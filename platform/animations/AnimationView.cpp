/*
 * Turns the time from a display link into a frame number and shows the picture of that frame.
 * `play` sets the range and makes the link, `tick` picks the frame and asks for a redraw only if
 * it changed, and `display` draws it. The link also tells whether something plays: `end` clears
 * it, both for `stop` and for the last tick.
 */
#include "platform/animations/AnimationView.h"

#include "platform/animations/VectorAnimation.h"
#include "platform/foundation/CADisplayLink.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/CGImage.h"
#include "platform/ui/UIScreen.h"

#include <cmath>

AnimationView::AnimationView(const QString& file)
    : animation(std::make_unique<VectorAnimation>(file)) {
    setUserInteractionEnabled(false);
    layer()->setContentsGravity(ContentsGravity::resizeAspect);
    setNeedsDisplay();
}

AnimationView::~AnimationView() {
    if (link) link->invalidate();
}

void AnimationView::play(const AnimationLoop& next, const std::optional<AnimationFrames>& frames,
                         std::function<void(bool)> whenOver) {
    // Whoever waits for an earlier run hears false before its values are overwritten.
    stop();
    const double last = std::max(animation->numberOfFrames() - 1, 0.0);
    range = frames.value_or(AnimationFrames{0, last});
    // The last frame is limited before the first: of 60 frames, 70 to 90 becomes 59 to 59.
    range.last = std::min(range.last, last);
    range.first = std::min(range.first, range.last);
    loop = next;
    completion = std::move(whenOver);
    elapsed = 0;
    link = make<CADisplayLink>(weakly(this, [](AnimationView& self, const CADisplayLink&) { self.tick(); }));
    // Sets `latestTick`, without which the first tick would count time from before this run.
    didMoveToWindow();
    tick();
}

void AnimationView::stop() {
    if (link) end(false);
}

void AnimationView::end(bool finished) {
    // Link and completion are cleared before the call, so that the completion can start the next
    // run from within.
    std::exchange(link, nullptr)->invalidate();
    if (const auto told = std::exchange(completion, nullptr)) told(finished);
}

void AnimationView::tick() {
    const double now = Clock::current().mediaTime();
    elapsed += now - std::exchange(latestTick, now);
    const bool isReadable = animation->numberOfFrames() > 0;
    const double length = isReadable ? (range.last - range.first + 1) / animation->framesPerSecond() : 1;
    const double runs = elapsed / length;
    const double whole = std::floor(runs);
    const bool isOver = runs >= (isReadable ? loop.count * (loop.thereAndBack ? 2 : 1) : 1);
    const bool isBackwards = loop.thereAndBack && std::fmod(whole, 2) == 1;
    // Frames 0 to 59 at 60 a second, there and back: after 1.25 seconds the second run is a
    // quarter done, so the part is 0.75 and the frame 45. At the end the view rests on the first
    // frame if it went back, else on the last.
    const double part = isOver ? (loop.thereAndBack ? 0 : 1) : isBackwards ? 1 - (runs - whole) : runs - whole;
    const double next = std::min(std::floor(range.first + part * (range.last - range.first + 1)), range.last);
    if (std::exchange(frame, next) != next) setNeedsDisplay();
    if (isOver) end(true);
}

void AnimationView::didMoveToWindow() {
    if (!link) return;
    // Drops the time that passed while the link was paused.
    latestTick = Clock::current().mediaTime();
    link->setPaused(!window());
}

void AnimationView::display() {
    const double scale = UIScreen::main().scale();
    layer()->setContentsScale(scale);
    const QImage picture = animation->picture(frame, bounds().size * scale);
    layer()->setContents(picture.isNull() ? nullptr : make<CGImage>(picture));
}
