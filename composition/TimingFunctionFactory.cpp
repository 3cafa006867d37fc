/*
 * Computes the curves for x from 0 to 1. The ease-ins run from 0 to 1 and are the raw material for
 * the mirrored forms in the header, while doubleHop comes back to 0.
 */
#include "composition/TimingFunctionFactory.h"

#include <cmath>
#include <numbers>

namespace TimingFunctionFactory {

namespace {

constexpr double pi = std::numbers::pi;

}

double quadraticEaseIn(double x) {
    return x * x;
}
double cubicEaseIn(double x) {
    return x * x * x;
}
double quarticEaseIn(double x) {
    return std::pow(x, 4);
}
double quinticEaseIn(double x) {
    return std::pow(x, 5);
}
double sineEaseIn(double x) {
    return 1 - std::cos(x * pi / 2);
}
double circularEaseIn(double x) {
    // Beyond 1 the root is taken of a negative number and the result is NaN, so x has to stay in
    // range.
    return 1 - std::sqrt(1 - x * x);
}
double exponentialEaseIn(double x) {
    // Without the special case the curve would begin at 2^-10, about 0.001, and not at 0.
    return x == 0 ? 0 : std::exp2(10 * (x - 1));
}
double elasticEaseIn(double x) {
    return std::sin(13 * pi / 2 * x) * std::exp2(10 * (x - 1));
}
double backEaseIn(double x) {
    return x * x * x - x * std::sin(x * pi);
}

// A ball that is dropped comes to rest after three hops. Here it is seen backwards.
double bounceEaseIn(double x) {
    const double t = 1 - x;
    // The pieces meet where the ball touches the ground: at t = 4/11 the first gives 1 - 121 *
    // (16/121) / 16 = 0, and so does the next.
    if (t < 4 / 11.0) return 1 - 121 * t * t / 16;
    if (t < 8 / 11.0) return 1 - (363 / 40.0 * t * t - 99 / 10.0 * t + 17 / 5.0);
    if (t < 9 / 10.0) return 1 - (4356 / 361.0 * t * t - 35442 / 1805.0 * t + 16061 / 1805.0);
    return 1 - (54 / 5.0 * t * t - 513 / 25.0 * t + 268 / 25.0);
}

double doubleHop(double x) {
    constexpr double first = 2 / 3.0;
    return x < first ? std::sin(x / first * pi) : std::sin((x - first) / (1 - first) * pi) / 3;
}

} // namespace TimingFunctionFactory
