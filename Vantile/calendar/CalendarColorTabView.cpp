/*
 * Builds the panel that colours one part of the calendar at a time. The parts table links each
 * target to a member of CalendarStyleInfo and to a test of whether it is shown; body filters the
 * targets with it, settles on one and binds the colour picker to that member. The dates are the
 * exception: their binding may pass the new colour on to marked days too.
 */
#include "Vantile/calendar/CalendarColorTabView.h"

#include "PellamFoundation/HexColors.h"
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

// Pointers to members name a colour without a style, so one constant table serves every calendar.
// The style comes in only when body applies them.
struct Part {
    Published<Gradient> CalendarStyleInfo::* color;
    bool (*isShown)(const CalendarStyleInfo&);
};

constexpr auto always = [](const CalendarStyleInfo&) { return true; };
// A new target needs a row here, or body will not offer it. Background, dates and activeDay pass
// for any style, so the list of pills is never empty.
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

// Marked days without a ground of their own go along, unless their numbers were given another colour that is still
// seen.
Binding<Gradient> colorOfDays(const Ref<CalendarStyleInfo>& style) {
    return {[style] { return style->dayTextColor.get(); },
            [style](const Gradient& next) {
                // Both colours are copied before anything is written, because the test below needs
                // the day colour as it was.
                const Gradient former = style->dayTextColor, marked = style->selectedDayTextColor;
                const bool wasDark = isDark(former.color);
                // With black days, dark grey marked numbers and white as the next colour, both
                // halves hold and the marked numbers turn white as well. With dark blue as the
                // next colour the second half fails and the grey stays.
                const bool vanishes = isDark(marked.color) == wasDark && isDark(next.color) != wasDark;
                if (!isFilled(style->selectedDayBacgroundID) && (marked == former || vanishes))
                    style->selectedDayTextColor = next;
                style->dayTextColor = next;
            }};
}

} // namespace

View CalendarColorTabView::body(const Ref<State>& s) const {
    const Ref<CalendarStyleInfo> style = calendar->style;
    std::vector<CalendarColorTarget> shown;
    for (const auto& [target, part] : parts) {
        if (part.isShown(*style)) shown.push_back(target);
    }
    // If the outline is switched off while the border is picked, s->target no longer has a pill,
    // so the colour is looked up for the result of chosenOf.
    const CalendarColorTarget target = chosenOf(shown, s->target);
    const Binding<Gradient> color =
        target == dates ? colorOfDays(style) : Binding<Gradient>((*style).*parts[target].color);
    return pillsAbove(targetPills(shown, s->target, localizedTitle),
                      ColorPickerViewRepresentable{colorPicker, color, target == background});
}
