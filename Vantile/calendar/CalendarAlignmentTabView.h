#pragma once

#include "Vantile/calendar/CalendarFontTarget.h"
#include "platform/declarative/View.h"

class CalendarInfo;

// How large each text is, and how it is set.
struct CalendarAlignmentTabView {
    Ref<CalendarInfo> calendar;

    struct State : ObservableObject {
        Published<CalendarFontTarget> target = CalendarFontTarget::title;
    };
    View body(const Ref<State>& s) const;
};
