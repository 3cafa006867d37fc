#pragma once

#include "platform/ui/UIView.h"

#include <map>

// The ticks of a ruler, one for every few units. The one that the value has reached stands out, and those that it has
// just passed fall back behind it.
class TickStripView final : public UIView {
public:
    TickStripView();

    double continuousValue = 0;
    double snappedValue = 0;
    double lowest = -100, highest = 100;
    double neutral = 0;
    // Values whose ticks are brighter.
    std::vector<double> markers;
    double pointsPerUnit = 2, unitsPerTick = 5;

    void resetAnimation();
    // Whether anything still moves.
    bool advanceAnimation(double seconds);

    void draw(CGContext& context, const CGRect& rect) override;

    // Counted from neutral outwards: 1 to 5 is the first.
    int tickOf(double value) const;

private:
    double levelOf(int tick) const;
    double brightness(double value, double x) const;

    // How high the ticks still stand, 0…1.
    std::map<int, double> selection;
    std::optional<int> lastSelected;
};
