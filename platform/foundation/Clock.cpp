#include "platform/foundation/Clock.h"

#include "platform/foundation/MainLoop.h"

#include <QCoreApplication>
#include <QThread>
#include <QTimer>

#include <atomic>
#include <chrono>
#include <cmath>

namespace {

using namespace std::chrono;

class SystemClock final : public Clock {
public:
    Date now() const override {
        return Date::since1970(duration<double>(system_clock::now().time_since_epoch()).count());
    }
    double mediaTime() const override { return duration<double>(steady_clock::now().time_since_epoch()).count(); }

protected:
    void rearm() override {
        if (MainLoop::isCurrent()) {
            startTimer();
        } else {
            MainLoop::post([this] { startTimer(); });
        }
    }

private:
    void startTimer() {
        if (!timer) {
            timer = new QTimer;
            timer->setSingleShot(true);
            timer->setTimerType(Qt::PreciseTimer);
            QObject::connect(timer, &QTimer::timeout, timer, [this] { runDue(); });
        }
        if (const double due = nextDue(); due != never) {
            const double wait = std::clamp(due - mediaTime(), 0.0, 86'400.0);
            timer->start(ceil<milliseconds>(duration<double>(wait)));
        }
    }

    void runDue() {
        const double until = mediaTime();
        while (runNext(until)) {
        }
        startTimer();
    }

    QTimer* timer = nullptr;
};

std::atomic<Clock*> replacement = nullptr;

} // namespace

Clock& Clock::current() noexcept {
    // Never destroyed: blocks on other threads may still ask for the time while the program ends.
    static Clock& system = *new SystemClock;
    Clock* other = replacement.load(std::memory_order_acquire);
    return other ? *other : system;
}

Clock* Clock::replace(Clock* clock) noexcept {
    return replacement.exchange(clock, std::memory_order_acq_rel);
}

void Clock::schedule(double mediaTime, std::function<void()> block) {
    bool isEarliest = false;
    {
        const std::lock_guard guard(lock);
        const auto place = blocks.emplace(std::pair(mediaTime, ++age), std::move(block)).first;
        isEarliest = place == blocks.begin();
    }
    if (isEarliest) rearm();
}

double Clock::nextDue() const {
    const std::lock_guard guard(lock);
    return blocks.empty() ? never : blocks.begin()->first.first;
}

bool Clock::runNext(double until) {
    std::function<void()> block;
    {
        const std::lock_guard guard(lock);
        if (blocks.empty() || blocks.begin()->first.first > until) return false;
        block = std::move(blocks.begin()->second);
        blocks.erase(blocks.begin());
    }
    rearm(); // the block may run an event loop of its own
    const MainLoop::Turn turn;
    block();
    return true;
}
