#pragma once

#include "platform/declarative/View.h"

class CalendarInfo;

// The month, and which parts of the calendar are shown.
struct CalendarSettingsTabView {
    Ref<CalendarInfo> calendar;

    View body() const;

private:
    void changeMonth(int months) const;
};
