#pragma once

#include "platform/foundation/Clock.h"

#include <atomic>

// A clock that stands still until the test turns it. It is the current clock during its life.
class TestClock final : public Clock {
public:
    TestClock();
    ~TestClock() override;

    Date now() const override { return start.addingTimeInterval(elapsed); }
    double mediaTime() const override { return elapsed; }

    // Runs what is posted, and what is due within the next `seconds`, by time and then by age, with all that it posts.
    void advance(double seconds);

    // Lets time go by while the main loop is busy, so that timers are late.
    void stall(double seconds) { elapsed += seconds; }

private:
    void runPosted();

    const Date start{800'000'000};      // a day in May 2026
    std::atomic<double> elapsed = 1000; // read on any thread
    Clock* const former;
};

// Runs the real main loop until the condition holds, for what comes from other threads. False if it never does: a busy
// computer may need long for what is done in a moment otherwise.
bool runUntil(const std::function<bool()>& condition, double patience = 60);
