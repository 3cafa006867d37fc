#pragma once

#include "platform/declarative/View.h"

class CalendarInfo;

// How marked days look.
struct CalendarActiveDayTabView {
    Ref<CalendarInfo> calendar;

    View body() const;
};
