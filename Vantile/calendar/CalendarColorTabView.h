/*
 * Declares the targets of the colour panel and the view itself, whose State holds the picked
 * target between calls of body.
 */
#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/Published.h"

class CalendarInfo;
class ColorPickerView;

// The parts of a calendar that have a colour of their own.
enum class CalendarColorTarget { background, border, title, year, weekday, dates, weekend, activeDay, grid };
// In the order of the cases. The texts become part of the keys in localizedTitle, so changing one
// changes which title is looked up.
constexpr auto rawTexts(CalendarColorTarget) {
    return std::array{"background", "border", "month", "year", "weekday", "dates", "weekend", "active", "grid"};
}

struct CalendarColorTabView {
    Ref<CalendarInfo> calendar;
    Ref<ColorPickerView> colorPicker;

    struct State : ObservableObject {
        Published<CalendarColorTarget> target = CalendarColorTarget::background;
    };
    View body(const Ref<State>& s) const;
};
