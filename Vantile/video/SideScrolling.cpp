#include "Vantile/video/SideScrolling.h"

#include "platform/foundation/Timer.h"
#include "platform/ui/UIScreen.h"

#include <algorithm>
#include <cmath>

namespace {

double width() {
    return UIScreen::main().bounds().width();
}

double distanceToSide(double x) {
    return std::max(std::min(x, width() - x), 0.0);
}

} // namespace

// A finger that takes hold near a side may be on its way to the middle: it has to go further out first.
void SideScrolling::begin(double x) {
    band = 0;
    moveTo(x);
}

void SideScrolling::moveTo(double x) {
    finger = x;
    band = std::min(std::max(band, distanceToSide(x)), pace.band);
    if (step() == 0) {
        end();
    } else if (!timer) {
        timer = make<Timer>(pace.interval, Timer::repeating, [this] { scroll(step()); });
    }
}

void SideScrolling::end() {
    if (const auto running = std::exchange(timer, nullptr)) running->invalidate();
}

double SideScrolling::step() const {
    const double distance = distanceToSide(finger);
    return distance < band ? std::copysign(pace.longest * (1 - distance / band), finger - width() / 2) : 0;
}
