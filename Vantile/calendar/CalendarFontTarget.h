#pragma once

#include "platform/foundation/Published.h"
#include "platform/foundation/RawValue.h"

#include <vector>

class CalendarStyleInfo;
class Font;
class QString;

// The texts of a calendar.
enum class CalendarFontTarget { title, year, weekday, dates };
constexpr auto rawTexts(CalendarFontTarget) {
    return std::array{"month", "year", "weekday", "dates"};
}

// In the person's language.
QString localizedTitle(CalendarFontTarget target);
// The texts that the style shows. There are always dates.
std::vector<CalendarFontTarget> availableTargets(const CalendarStyleInfo& style);
Published<Ref<Font>>& fontOf(CalendarStyleInfo& style, CalendarFontTarget target);
