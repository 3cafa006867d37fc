/*
 * Scrolls a list step by step while a finger stays near an end of its visible part. `follow` notes
 * the finger and starts a display link, whose ticks move the contents until a step changes
 * nothing. The next `follow` starts it anew.
 */
#include "platform/ui/EdgeScrolling.h"

#include "platform/foundation/CADisplayLink.h"
#include "platform/ui/UIScrollView.h"

#include <algorithm>

namespace {

// So near an end the list scrolls, and at the end itself so many points a second.
constexpr double reach = 50, fastest = 600;

// Ten points inside the beginning give (50 - 10) / 50 of `fastest`, so -480; beyond the end it
// stays at 600.
double speed(double place, double begin, double end) {
    if (place < begin + reach) return -fastest * std::min((begin + reach - place) / reach, 1.0);
    if (place > end - reach) return fastest * std::min((place - end + reach) / reach, 1.0);
    return 0;
}

} // namespace

EdgeScrolling::EdgeScrolling(UIScrollView& list, std::function<void()> scrolled)
    : list(&list)
    , scrolled(std::move(scrolled)) {}

EdgeScrolling::~EdgeScrolling() {
    stop();
}

void EdgeScrolling::follow(CGPoint next) {
    finger = next;
    if (!link) link = make<CADisplayLink>(weakly(this, [](auto& self, const CADisplayLink& tick) { self.step(tick); }));
}

void EdgeScrolling::stop() {
    if (link) std::exchange(link, nullptr)->invalidate();
}

void EdgeScrolling::step(const CADisplayLink& tick) {
    // The callback `scrolled` may let go of the last reference to this object.
    const Ref<EdgeScrolling> alive(this);
    const auto in = list.lock();
    if (!in) return;
    const CGRect room = in->bounds().inset(in->adjustedContentInset());
    const CGPoint now = in->convertFrom(nullptr, finger);
    const CGPoint way{speed(now.x, room.minX(), room.maxX()) * tick.duration(),
                      speed(now.y, room.minY(), room.maxY()) * tick.duration()};
    const CGPoint before = in->contentOffset();
    if (!(way == CGPoint())) in->setContentOffset(in->withinContents(before + way));
    if (!(in->contentOffset() == before)) return scrolled();
    stop();
}
