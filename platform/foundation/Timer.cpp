#include "platform/foundation/Timer.h"

#include "platform/foundation/Clock.h"

#include <algorithm>
#include <cmath>

Timer::Timer(double interval, Mode mode, std::function<void()> fire)
    : interval(std::max(interval, 0.0001))
    , mode(mode)
    , fire(std::make_shared<const std::function<void()>>(std::move(fire))) {
    schedule(Clock::current().mediaTime() + this->interval);
}

void Timer::schedule(double time) {
    Clock::current().schedule(time, [self = Ref(this), time] { self->beat(time); });
}

void Timer::beat(double time) {
    const auto running = fire; // it may invalidate the timer
    if (!running) return;
    if (mode == once) invalidate();
    (*running)();
    if (!fire) return;
    const double late = std::max(Clock::current().mediaTime() - time, 0.0);
    schedule(time + interval * (std::floor(late / interval) + 1));
}
