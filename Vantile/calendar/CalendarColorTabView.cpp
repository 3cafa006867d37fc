#include "Vantile/calendar/CalendarColorTabView.h"

#include "Vantile/calendar/CalendarTargetPills.h"
#include "Vantile/calendar/ControlBridges.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "platform/foundation/Localized.h"

namespace {

using enum CalendarColorTarget;

struct Part {
    CalendarColorTarget target;
    const char* key;
    Published<Gradient> CalendarStyleInfo::*color;
    bool (*isShown)(const CalendarStyleInfo&);
};

constexpr auto always = [](const CalendarStyleInfo&) { return true; };
const Part parts[] = {
    {background, "background", &CalendarStyleInfo::containerBackgroundColor, always},
    {border, "border", &CalendarStyleInfo::containerBorderColor, [](auto& s) { return s.showOutline.get(); }},
    {title, "month", &CalendarStyleInfo::titleColor, [](auto& s) { return s.showMonth.get(); }},
    {year, "year", &CalendarStyleInfo::yearColor, [](auto& s) { return s.showYear.get(); }},
    {weekday, "weekday", &CalendarStyleInfo::weekdayTextColor, [](auto& s) { return s.weekdayEnabled.get(); }},
    {dates, "dates", &CalendarStyleInfo::dayTextColor, always},
    {weekend, "weekend", &CalendarStyleInfo::weekendDayTextColor,
     [](auto& s) { return s.weekendHighlightEnabled.get(); }},
    {activeDay, "active", &CalendarStyleInfo::selectedDayBackgroundColor, always},
    {grid, "grid", &CalendarStyleInfo::gridColor, [](auto& s) { return s.gridStyle != CalendarGridStyle::none; }},
};

QString localizedTitle(CalendarColorTarget target) {
    return localized(QStringLiteral("calendar.target.") + QLatin1String(parts[std::size_t(target)].key));
}

} // namespace

View CalendarColorTabView::body(const Ref<State>& s) const {
    const Ref<CalendarStyleInfo> style = calendar->style;
    std::vector<CalendarColorTarget> shown;
    for (const Part& part : parts) {
        if (part.isShown(*style)) shown.push_back(part.target);
    }
    const CalendarColorTarget target = chosenOf(shown, s->target);
    return pillsAbove(
        targetPills(shown, s->target, localizedTitle),
        ColorPickerViewRepresentable{colorPicker, (*style).*parts[std::size_t(target)].color, target == background});
}
