/*
 * Turns the period a person chose into what the statistics calls send, and into a number of days.
 * Preset ranges travel by name alone, custom ones with their dates in order, and periodOf takes a
 * counted period back through the same path.
 */
#include "Vantile/console/numbers/AdminStatsPeriod.h"

#include "platform/foundation/Calendar.h"
#include "platform/foundation/Clock.h"

#include <algorithm>

using Period = AdminStatsAPI::Period;
using TimeRange = AdminStatsAPI::TimeRange;

int inclusiveDayCount(Date one, Date other) {
    const auto [first, last] = std::minmax(one, other);
    return Calendar::current().wholeDays(first, last) + 1;
}

Period AdminStatsPeriod::requested() const {
    // The dates of a preset range are left out, whatever they hold.
    if (timeRange != TimeRange::custom) return {timeRange};
    return {timeRange, AdminStatsAPI::DateRange{std::min(dateFrom, dateTo), std::max(dateFrom, dateTo)}};
}

int AdminStatsPeriod::days() const {
    switch (timeRange) {
    case TimeRange::today:
        return 1;
    case TimeRange::week:
        return 7;
    case TimeRange::month:
        return 30;
    case TimeRange::year:
        return 365;
    case TimeRange::custom:
        break;
    }
    return inclusiveDayCount(dateFrom, dateTo);
}

Period periodOf(const AdminStatsAPI::TimeRangePayload& counted) {
    return AdminStatsPeriod{counted.mode, counted.from, counted.to}.requested();
}

qint64 tzOffsetMinutes() {
    // Whole minutes, negative west of GMT: 19800 seconds give 330.
    return TimeZone::current().secondsFromGMT(Clock::current().now()) / 60;
}

// A recentDays of 7 is sent as 30 and one of 365 as 90; the period itself is not changed by this.
AdminStatsAPI::ProjectDetailRequest projectDetailRequest(const QString& projectId, const Period& period,
                                                         qint64 tzOffsetMinutes, AdminPlatformFilter platform,
                                                         qint64 recentDays) {
    return {.projectId = projectId,
            .period = period,
            .tzOffsetMinutes = tzOffsetMinutes,
            .platform = platformOf(platform),
            .recentActivityDays = std::clamp<qint64>(recentDays, 30, 90),
            .relatedLimit = 8};
}
