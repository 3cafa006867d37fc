/*
 * Declares the font panel, which works on the calendar and font list it is given and keeps only
 * the picked target in State.
 */
#pragma once

#include "Vantile/calendar/CalendarFontTarget.h"
#include "platform/declarative/View.h"

class CalendarInfo;
class FontsView;

// The font of each text.
struct CalendarFontTabView {
    Ref<CalendarInfo> calendar;
    Ref<FontsView> fontsView;

    struct State : ObservableObject {
        Published<CalendarFontTarget> target = CalendarFontTarget::title;
    };
    View body(const Ref<State>& s) const;
};
