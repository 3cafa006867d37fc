#pragma once

#include "platform/foundation/Date.h"

#include <cstdint>
#include <functional>
#include <limits>
#include <map>
#include <mutex>
#include <utility>

// The one source of time: whatever waits, measures or dates asks the current clock. Tests put one of their own in
// place.
class Clock {
public:
    static Clock& current() noexcept;

    // Puts `clock` in place of the current one, which is returned. None stands for the computer's own clock.
    static Clock* replace(Clock* clock) noexcept;

    Clock(const Clock&) = delete;
    Clock& operator=(const Clock&) = delete;

    // The date, which jumps when the computer's clock is set.
    virtual Date now() const = 0;

    // Seconds that only ever grow: for measuring and waiting.
    virtual double mediaTime() const = 0;

    // Runs `block` as a turn of the main loop once `mediaTime` is there; by time, then by age. Any thread.
    void schedule(double mediaTime, std::function<void()> block);

protected:
    static constexpr double never = std::numeric_limits<double>::infinity();

    Clock() = default;
    virtual ~Clock() = default;

    // The earliest block has changed. Called on any thread.
    virtual void rearm() {}

    double nextDue() const;
    bool runNext(double until);

private:
    mutable std::mutex lock;
    std::map<std::pair<double, std::uint64_t>, std::function<void()>> blocks; // by time, then by age
    std::uint64_t age = 0;
};
