#pragma once

#include <functional>
#include <optional>

// Catches on a line what is moved across it in small steps, and holds it there for a while.
class Magnet {
public:
    // How long lines of the page, other items and right angles hold: points of the screen at any zoom, and degrees. On
    // a full page items hold for less.
    static constexpr double pageHold = 40, itemHold = 20, angleHold = 6;
    // For a mouse on a wide screen.
    static constexpr double exactPageHold = 8, exactItemHold = 6;
    // The longest steps that are caught: points of the page, and degrees.
    static constexpr double longestMove = 20, longestTurn = 3;

    struct Catch {
        double way;  // to the line
        double hold; // how far the fingers go on before the magnet lets go
    };

    // Longer steps are not caught, and tear away what is held.
    explicit Magnet(double longestStep)
        : longestStep(longestStep) {}

    // How far something goes when the fingers go by `step`. Once the magnet has let go, it comes after them, no faster
    // than they go, until it is under them again. `findCatch` is asked for the way that it would go.
    double pull(double step, const std::function<std::optional<Catch>(double way)>& findCatch);
    bool isHolding() const { return penalty.has_value(); }
    void release();

private:
    const double longestStep;
    // Of the way of the fingers, what is still to come.
    std::optional<double> penalty;
    // By which the fingers are ahead.
    double lead = 0;
};

// Upright, lying and upside down: a turn from one angle to the other that passes there. Degrees, -180…180.
std::optional<Magnet::Catch> angleSnap(double from, double to);
