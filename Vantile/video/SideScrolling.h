#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class Timer;

// While a finger drags something near a side of the screen, what lies below moves on: the faster, the nearer it is.
class SideScrolling final {
public:
    struct Pace {
        // How near to the side it has to be, and how many points it goes at most at a time.
        double band = 78, longest = 20;
        double interval = 0.033;
    };

    // Hears by how many points, again and again.
    explicit SideScrolling(std::function<void(double step)> scroll, const Pace& pace)
        : scroll(std::move(scroll))
        , pace(pace) {}
    explicit SideScrolling(std::function<void(double step)> scroll)
        : SideScrolling(std::move(scroll), {}) {}
    ~SideScrolling() { end(); }
    SideScrolling(const SideScrolling&) = delete;

    // Places are those on the screen.
    void begin(double x);
    void moveTo(double x);
    void end();

private:
    double step() const;

    const std::function<void(double)> scroll;
    const Pace pace;
    double finger = 0;
    // As near as the finger has to be now.
    double band = 0;
    Ref<Timer> timer;
};
