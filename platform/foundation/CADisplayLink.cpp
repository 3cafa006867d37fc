/*
 * Ticks by booking one work item at a time on the Clock, each beat booking the next. Frames are
 * counted in sixtieths of mediaTime(), which puts all links on the same grid.
 */
#include "platform/foundation/CADisplayLink.h"

#include "platform/foundation/Clock.h"

#include <algorithm>
#include <cmath>

std::int64_t CADisplayLink::currentFrame() {
    return static_cast<std::int64_t>(std::floor(Clock::current().mediaTime() * framesPerSecond));
}

CADisplayLink::CADisplayLink(std::function<void(const CADisplayLink&)> tick)
    : tick(std::make_shared<const std::function<void(const CADisplayLink&)>>(std::move(tick))) {
    schedule();
}

void CADisplayLink::setPaused(bool shouldPause) {
    if (paused == shouldPause) return;
    paused = shouldPause;
    if (paused) {
        next.cancel();
    } else if (tick) {
        schedule();
    }
}

void CADisplayLink::invalidate() {
    tick = nullptr;
    next.cancel();
}

void CADisplayLink::schedule() {
    next.cancel();
    // If the tick for frame 10 runs only at 13, the next is 14. The max keeps a frame from being
    // booked twice when the clock is behind.
    const std::int64_t following = std::max(currentFrame(), frame) + 1;
    next = DispatchWorkItem([self = Ref(this), following] {
        self->frame = std::max(currentFrame(), following);
        self->beat();
    });
    Clock::current().schedule(static_cast<double>(following) / framesPerSecond, [item = next] { item.run(); });
}

void CADisplayLink::beat() {
    const auto running = tick; // it may invalidate the link
    (*running)(*this);
    if (tick && !paused) schedule();
}
