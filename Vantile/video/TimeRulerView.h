#pragma once

#include "platform/ui/UIView.h"

#include <QString>

#include <optional>
#include <utility>

// The seconds under a timeline, with the time at the playhead.
class TimeRulerView final : public UIView {
public:
    explicit TimeRulerView(const CGRect& frame = {});

    void setPixelsPerSecond(double points);
    // In seconds.
    void setDuration(double seconds);
    void setContentOffsetX(double offset);
    // Without a place, the playhead is in the middle. Out of sight, it tells no time.
    void setPlayhead(std::optional<double> x) { change(playhead, x); }

    void draw(CGContext& context, const CGRect& rect) override;

private:
    template <class Value>
    void change(Value& value, Value next) {
        if (std::exchange(value, next) != next) setNeedsDisplay();
    }
    // Stands on the lower edge and within the sides.
    void drawLabel(CGContext& context, const QString& text, double middle, double alpha) const;

    double pixelsPerSecond = 0, duration = 0, contentOffsetX = 0;
    std::optional<double> playhead;
};
