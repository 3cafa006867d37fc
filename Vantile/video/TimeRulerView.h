#pragma once

#include "platform/ui/UIView.h"

// The seconds under a timeline, with the time at the playhead in the middle.
class TimeRulerView final : public UIView {
public:
    explicit TimeRulerView(const CGRect& frame = {});

    void setPixelsPerSecond(double points);
    // In seconds.
    void setDuration(double seconds);
    void setContentOffsetX(double offset);
};
