#pragma once

#include "platform/declarative/View.h"

class CalendarInfo;
class CalendarStyleInfo;

// All styles, as the month looks in them.
struct CalendarStyleView {
    Ref<CalendarInfo> calendar;

    View body() const;

private:
    void applyStyle(const CalendarStyleInfo& style) const;
    void addStyle() const;
    void deleteStyle() const;
};
