#include "Vantile/calendar/CalendarColorTabView.h"

#include "Vantile/calendar/CalendarTargetPills.h"
#include "Vantile/calendar/ControlBridges.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/toolbars/ColorPickerView.h"
#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using enum CalendarColorTarget;

struct Part {
    Published<Gradient> CalendarStyleInfo::* color;
    bool (*isShown)(const CalendarStyleInfo&);
};

constexpr auto always = [](const CalendarStyleInfo&) { return true; };
constexpr CaseTable<CalendarColorTarget, Part> parts{
    {background, {&CalendarStyleInfo::containerBackgroundColor, always}},
    {border, {&CalendarStyleInfo::containerBorderColor, [](auto& s) { return s.showOutline.get(); }}},
    {title, {&CalendarStyleInfo::titleColor, [](auto& s) { return s.showMonth.get(); }}},
    {year, {&CalendarStyleInfo::yearColor, [](auto& s) { return s.showYear.get(); }}},
    {weekday, {&CalendarStyleInfo::weekdayTextColor, [](auto& s) { return s.weekdayEnabled.get(); }}},
    {dates, {&CalendarStyleInfo::dayTextColor, always}},
    {weekend, {&CalendarStyleInfo::weekendDayTextColor, [](auto& s) { return s.weekendHighlightEnabled.get(); }}},
    {activeDay, {&CalendarStyleInfo::selectedDayBackgroundColor, always}},
    {grid, {&CalendarStyleInfo::gridColor, [](auto& s) { return s.gridStyle != CalendarGridStyle::none; }}},
};

QString localizedTitle(CalendarColorTarget target) {
    return localized(u"calendar.target."_s + rawValue(target));
}

} // namespace

View CalendarColorTabView::body(const Ref<State>& s) const {
    const Ref<CalendarStyleInfo> style = calendar->style;
    std::vector<CalendarColorTarget> shown;
    for (const auto& [target, part] : parts) {
        if (part.isShown(*style)) shown.push_back(target);
    }
    const CalendarColorTarget target = chosenOf(shown, s->target);
    return pillsAbove(targetPills(shown, s->target, localizedTitle),
                      ColorPickerViewRepresentable{colorPicker, (*style).*parts[target].color, target == background});
}
