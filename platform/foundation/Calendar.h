#pragma once

#include "platform/foundation/Date.h"
#include "platform/foundation/TimeZone.h"

#include <array>

class Locale;

// Days, months and years as a person counts them: the Gregorian calendar in their time zone, with their first weekday
// and their weekend. Weekdays run from 1, which is Sunday, to 7.
class Calendar {
public:
    enum class Unit { Second, Minute, Hour, Day, Month };

    struct Components {
        int year = 1;
        int month = 1;
        int day = 1;
        int hour = 0;
        int minute = 0;
        int second = 0;

        bool operator==(const Components&) const = default;
    };

    static Calendar current();
    Calendar(const TimeZone& timeZone, const Locale& locale);

    int firstWeekday() const { return firstDayOfWeek; }

    Components components(Date date) const;
    // Months and days beyond their range move on into the next year or month.
    Date date(const Components& components) const;

    int weekday(Date date) const;
    bool isWeekend(Date date) const { return weekend[weekday(date) - 1]; }
    int daysInMonth(Date date) const;
    Date startOfDay(Date date) const;
    bool isSameDay(Date one, Date other) const;
    bool isSameMonth(Date one, Date other) const;
    bool isToday(Date date) const;

    // Keeps the time of day. A day that the month lacks becomes its last one.
    Date adding(int count, Unit unit, Date date) const;
    // Days that have passed in full: 36 hours are one day.
    int wholeDays(Date from, Date to) const;
    // The first instant after `date` with that day of the month and time of day. Year and month do not count.
    std::optional<Date> nextDate(Date date, const Components& matching) const;

private:
    TimeZone timeZone;
    int firstDayOfWeek = 1;
    std::array<bool, 7> weekend{};
};
