/*
 * Offers easing curves as plain functions without state. The slow-ending and two-sided forms are
 * made from the ease-ins by two templates, which take the curve as a template argument, so that
 * each result is itself an ordinary function pointer and fits wherever a TimingFunction is wanted.
 */
#pragma once

// Ways from 0 to 1, for whatever moves. Each begins slowly, ends slowly, or both.
namespace TimingFunctionFactory {

using TimingFunction = double (*)(double);

// To serve easeOut and easeInOut, a curve has to give 0 at 0 and 1 at 1; otherwise the derived
// ones miss their ends or jump in the middle.
double quadraticEaseIn(double x);
double cubicEaseIn(double x);
double quarticEaseIn(double x);
double quinticEaseIn(double x);
double sineEaseIn(double x);
double circularEaseIn(double x);
double exponentialEaseIn(double x);
// Swings below 0 on its way, so whoever uses it has to cope with negative values.
double elasticEaseIn(double x);
// Backs away first: at 0.5 it gives 0.125 - 0.5 = -0.375.
double backEaseIn(double x);
double bounceEaseIn(double x);
// Up and back, and once more a third as high.
double doubleHop(double x);

template <TimingFunction easeIn>
double easeOut(double x) {
    return 1 - easeIn(1 - x);
}
// Plays the curve at half size up to the middle and its mirror image after it. Quadratic gives
// 0.125 at 0.25 and 0.875 at 0.75.
template <TimingFunction easeIn>
double easeInOut(double x) {
    return x < 0.5 ? easeIn(2 * x) / 2 : 1 - easeIn(2 - 2 * x) / 2;
}

inline constexpr TimingFunction quadraticEaseOut = easeOut<quadraticEaseIn>;
inline constexpr TimingFunction quadraticEaseInOut = easeInOut<quadraticEaseIn>;
inline constexpr TimingFunction cubicEaseOut = easeOut<cubicEaseIn>;
inline constexpr TimingFunction cubicEaseInOut = easeInOut<cubicEaseIn>;
inline constexpr TimingFunction quarticEaseOut = easeOut<quarticEaseIn>;
inline constexpr TimingFunction quarticEaseInOut = easeInOut<quarticEaseIn>;
inline constexpr TimingFunction quinticEaseOut = easeOut<quinticEaseIn>;
inline constexpr TimingFunction quinticEaseInOut = easeInOut<quinticEaseIn>;
inline constexpr TimingFunction sineEaseOut = easeOut<sineEaseIn>;
inline constexpr TimingFunction sineEaseInOut = easeInOut<sineEaseIn>;
inline constexpr TimingFunction circularEaseOut = easeOut<circularEaseIn>;
inline constexpr TimingFunction circularEaseInOut = easeInOut<circularEaseIn>;
inline constexpr TimingFunction exponentialEaseOut = easeOut<exponentialEaseIn>;
inline constexpr TimingFunction exponentialEaseInOut = easeInOut<exponentialEaseIn>;
inline constexpr TimingFunction elasticEaseOut = easeOut<elasticEaseIn>;
inline constexpr TimingFunction elasticEaseInOut = easeInOut<elasticEaseIn>;
inline constexpr TimingFunction backEaseOut = easeOut<backEaseIn>;
inline constexpr TimingFunction backEaseInOut = easeInOut<backEaseIn>;
inline constexpr TimingFunction bounceEaseOut = easeOut<bounceEaseIn>;
inline constexpr TimingFunction bounceEaseInOut = easeInOut<bounceEaseIn>;

} // namespace TimingFunctionFactory
