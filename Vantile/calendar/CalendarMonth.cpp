/*
 * Lays out a month as whole weeks, filled up with days of its neighbours, and prepares month and
 * weekday names for display.
 */
#include "Vantile/calendar/CalendarMonth.h"

#include "platform/foundation/Calendar.h"
#include "platform/foundation/DateTexts.h"

#include <algorithm>

CalendarMonth::CalendarMonth(int year, int month, bool startsMonday, int fewestWeeks) {
    const Calendar calendar = Calendar::current();
    const int nearest = std::clamp(month, 1, 12);
    // Noon keeps clear of clock changes around midnight. The loop below also passes days such as 0
    // or 32, which have to roll over into the neighbouring month.
    const auto dayAt = [&](int day) { return calendar.date({.year = year, .month = nearest, .day = day, .hour = 12}); };
    const Date first = dayAt(1);
    const int count = calendar.daysInMonth(first);
    const int weekStart = startsMonday ? 2 : 1;
    // Weekdays count from Sunday as 1. A month that begins on a Sunday, in weeks from Monday,
    // gives (1 - 2 + 7) % 7 = 6 days before it; without the added 7 the result would be negative.
    const int before = (calendar.weekday(first) - weekStart + daysInWeek) % daysInWeek;
    // Rounds up to whole weeks: 6 days before and 30 in the month give 42 / 7 = 6 weeks, and the
    // loop runs from -5 to 36.
    const int all = std::max((before + count + daysInWeek - 1) / daysInWeek, fewestWeeks) * daysInWeek;
    for (int day = 1 - before; day <= all - before; ++day) {
        const Date date = dayAt(day);
        days.push_back({calendar.components(date).day, day < 1 || day > count, calendar.isWeekend(date)});
    }
}

QString monthTitle(int month) {
    QString name = monthNames().value(std::clamp(month, 1, 12) - 1);
    return name.replace(0, 1, name.left(1).toUpper());
}

QStringList inOrder(QStringList weekdays, bool startsMonday) {
    // Sunday moves from the front to the end. takeFirst needs a list that is not empty.
    if (startsMonday) weekdays.append(weekdays.takeFirst());
    return weekdays;
}
