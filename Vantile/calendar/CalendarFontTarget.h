#pragma once

#include "platform/foundation/Published.h"

#include <vector>

class CalendarStyleInfo;
class Font;
class QString;

// The texts of a calendar.
enum class CalendarFontTarget { title, year, weekday, dates };

// In the person's language.
QString localizedTitle(CalendarFontTarget target);
// Those that the style shows. There are always dates.
std::vector<CalendarFontTarget> availableTargets(const CalendarStyleInfo& style);
Published<Ref<Font>>& fontOf(CalendarStyleInfo& style, CalendarFontTarget target);
