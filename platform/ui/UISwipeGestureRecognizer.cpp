#include "platform/ui/UISwipeGestureRecognizer.h"

#include <cmath>

namespace {

constexpr double shortest = 50;
constexpr double longestTime = 0.5;

} // namespace

void UISwipeGestureRecognizer::touchesBegan(const UITouches&, const UIEvent& event) {
    if (numberOfTouches() > numberOfTouchesRequired) return setState(State::failed);
    began = event.timestamp();
}

void UISwipeGestureRecognizer::touchesMoved(const UITouches& moved, const UIEvent& event) {
    using namespace UISwipeDirection;
    if (event.timestamp() - began > longestTime) return setState(State::failed);
    const CGPoint way = moved[0]->locationIn(nullptr) - moved[0]->startInWindow();
    const bool isAcross = std::abs(way.x) > std::abs(way.y);
    const double along = isAcross ? std::abs(way.x) : std::abs(way.y), aside = isAcross ? way.y : way.x;
    if (along < shortest || numberOfTouches() < numberOfTouchesRequired) return;
    const unsigned towards = isAcross ? (way.x > 0 ? right : left) : (way.y > 0 ? down : up);
    setState((direction & towards) && std::abs(aside) < along / 2 ? State::ended : State::failed);
}
