#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class Timer;

// While a finger drags something near a side of the screen, what lies below moves on: the faster, the nearer it is.
class SideScrolling final {
public:
    // Hears by how many points, again and again.
    explicit SideScrolling(std::function<void(double step)> scroll)
        : scroll(std::move(scroll)) {}
    ~SideScrolling() { end(); }
    SideScrolling(const SideScrolling&) = delete;

    // Places are those on the screen.
    void begin(double x);
    void moveTo(double x);
    void end();

private:
    double step() const;

    const std::function<void(double)> scroll;
    double finger = 0;
    // How near to the side it has to be.
    double band = 0;
    Ref<Timer> timer;
};
