#include "Vantile/video/TimeRulerView.h"

TimeRulerView::TimeRulerView(const CGRect& frame)
    : UIView(frame) {}

void TimeRulerView::setPixelsPerSecond(double) {}
void TimeRulerView::setDuration(double) {}
void TimeRulerView::setContentOffsetX(double) {}
