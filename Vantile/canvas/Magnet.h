#pragma once

#include <functional>
#include <optional>

// Catches on a line what is moved across it in small steps, and holds it there for a while.
class Magnet {
public:
    struct Catch {
        double way;  // to the line
        double hold; // how far the fingers go on before the magnet lets go
    };

    // Longer steps are not caught, and tear away what is held.
    explicit Magnet(double longestStep)
        : longestStep(longestStep) {}

    // How far something goes when the fingers go by `step`.
    double pull(double step, const std::function<std::optional<Catch>()>& findCatch);
    bool isHolding() const { return penalty.has_value(); }
    void release() { penalty.reset(); }

private:
    const double longestStep;
    // Of the way of the fingers, what is still to come.
    std::optional<double> penalty;
};

// Upright, lying and upside down: a turn from one angle to the other that passes there. Degrees, -180…180.
std::optional<Magnet::Catch> angleSnap(double from, double to);
