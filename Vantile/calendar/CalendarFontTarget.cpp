/*
 * Tells which texts a calendar style shows, what they are called and which Font each one uses, for
 * the tabs that edit one text at a time.
 */
#include "Vantile/calendar/CalendarFontTarget.h"

#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/items/Font.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

using Target = CalendarFontTarget;

QString localizedTitle(CalendarFontTarget target) {
    return localized(u"calendar.target."_s + rawValue(target));
}

// The pushes fix the order of the list. With month and weekday names switched off, it is year,
// then dates.
std::vector<CalendarFontTarget> availableTargets(const CalendarStyleInfo& style) {
    std::vector<CalendarFontTarget> shown;
    if (style.showMonth) shown.push_back(Target::title);
    if (style.showYear) shown.push_back(Target::year);
    if (style.weekdayEnabled) shown.push_back(Target::weekday);
    shown.push_back(Target::dates);
    return shown;
}

// The reference is to the style's own member: assigning to it changes the font in the style, and
// it must not outlive that style.
Published<Ref<Font>>& fontOf(CalendarStyleInfo& style, CalendarFontTarget target) {
    switch (target) {
    case Target::title:
        return style.titleFont;
    case Target::year:
        return style.yearFont;
    case Target::weekday:
        return style.weekTitleFont;
    case Target::dates:
        break;
    }
    return style.datesFont;
}
