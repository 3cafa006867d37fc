#include "platform/foundation/Calendar.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/Icu.h"

#include <unicode/calendar.h>

#include <chrono>

using namespace std::chrono;

namespace {

constexpr double secondsOfDay = 86400;

struct Week {
    explicit Week(const icu::Locale& locale) {
        UErrorCode error = U_ZERO_ERROR;
        const std::unique_ptr<icu::Calendar> calendar(icu::Calendar::createInstance(locale, error));
        firstDay = calendar->getFirstDayOfWeek(error);
        for (int day = 1; day <= 7; ++day) {
            weekend[day - 1] = calendar->getDayOfWeekType(static_cast<UCalendarDaysOfWeek>(day), error) != UCAL_WEEKDAY;
        }
    }

    int firstDay;
    std::array<bool, 7> weekend;
};

// What clocks on the wall show, as seconds since 1970 where clocks show UTC. Stored dates may be anything: what lies
// beyond the calendar counts as its end.
double localTime(Date date, const TimeZone& timeZone) {
    constexpr double end = 1e12;
    const Date bounded = Date::since1970(std::fmax(-end, std::fmin(end, date.timeIntervalSince1970())));
    return bounded.timeIntervalSince1970() + timeZone.secondsFromGMT(bounded);
}

sys_days dayOf(double localTime) {
    return sys_days{days{static_cast<int>(std::floor(localTime / secondsOfDay))}};
}
double startOf(sys_days day) {
    return day.time_since_epoch().count() * secondsOfDay;
}

} // namespace

Calendar Calendar::current() {
    return Calendar(TimeZone::current(), Locale::current());
}

Calendar::Calendar(const TimeZone& timeZone, const Locale& locale)
    : timeZone(timeZone) {
    static PerLocale<Week> weeks;
    const Week& week = weeks[locale];
    firstDayOfWeek = week.firstDay;
    weekend = week.weekend;
}

Calendar::Components Calendar::components(Date date) const {
    const double time = localTime(date, timeZone);
    const sys_days midnight = dayOf(time);
    const year_month_day day{midnight};
    const int second = static_cast<int>(time - startOf(midnight));
    return {static_cast<int>(day.year()),
            static_cast<int>(static_cast<unsigned>(day.month())),
            static_cast<int>(static_cast<unsigned>(day.day())),
            second / 3600,
            second / 60 % 60,
            second % 60};
}

Date Calendar::date(const Components& c) const {
    const year_month month = year{c.year} / std::chrono::month{1} + months{c.month - 1};
    const sys_days midnight = sys_days{month / 1} + days{c.day - 1};
    return timeZone.dateAtLocalTime(startOf(midnight) + c.hour * 3600.0 + c.minute * 60.0 + c.second);
}

int Calendar::weekday(Date date) const {
    return static_cast<int>(std::chrono::weekday{dayOf(localTime(date, timeZone))}.c_encoding()) + 1;
}

int Calendar::daysInMonth(Date date) const {
    const year_month_day day{dayOf(localTime(date, timeZone))};
    return static_cast<int>(static_cast<unsigned>((day.year() / day.month() / last).day()));
}

Date Calendar::startOfDay(Date date) const {
    return timeZone.dateAtLocalTime(startOf(dayOf(localTime(date, timeZone))));
}

bool Calendar::isSameDay(Date one, Date other) const {
    return dayOf(localTime(one, timeZone)) == dayOf(localTime(other, timeZone));
}

bool Calendar::isSameMonth(Date one, Date other) const {
    const Components first = components(one);
    const Components second = components(other);
    return first.year == second.year && first.month == second.month;
}

bool Calendar::isToday(Date date) const {
    return isSameDay(date, Clock::current().now());
}

Date Calendar::adding(int count, Unit unit, Date date) const {
    const double time = localTime(date, timeZone);
    const sys_days midnight = dayOf(time);
    switch (unit) {
    case Unit::Second:
        return date.addingTimeInterval(count);
    case Unit::Minute:
        return date.addingTimeInterval(count * 60.0);
    case Unit::Hour:
        return date.addingTimeInterval(count * 3600.0);
    case Unit::Day:
        return timeZone.dateAtLocalTime(time + count * secondsOfDay);
    case Unit::Month:
        break;
    }
    year_month_day day = year_month_day{midnight} + months{count};
    if (!day.ok()) day = day.year() / day.month() / last;
    return timeZone.dateAtLocalTime(startOf(day) + time - startOf(midnight));
}

int Calendar::wholeDays(Date from, Date to) const {
    return static_cast<int>((localTime(to, timeZone) - localTime(from, timeZone)) / secondsOfDay);
}

std::optional<Date> Calendar::nextDate(Date date, const Components& matching) const {
    const Components start = components(date);
    Components wanted = matching;
    wanted.year = start.year;
    for (int later = 0; later <= 12; ++later) {
        wanted.month = start.month + later;
        const Date candidate = this->date(wanted);
        if (candidate > date && components(candidate).day == wanted.day) return candidate;
    }
    return std::nullopt;
}
