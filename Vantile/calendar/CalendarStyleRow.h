#pragma once

#include "platform/declarative/View.h"

class CalendarInfo;
class CalendarStyleInfo;

// A style as a small month: that of the calendar, with its 14th marked. It stands in the middle of its room.
struct CalendarStyleRow {
    Ref<CalendarStyleInfo> style;
    Ref<CalendarInfo> calendarInfo;
    bool selected;

    View body() const;
    bool operator==(const CalendarStyleRow&) const = default;
};
