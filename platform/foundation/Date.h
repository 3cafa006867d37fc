#pragma once

#include <QString>

#include <compare>
#include <optional>

// An instant: seconds since 2001-01-01 00:00 UTC. A plain double, so that stored dates come back bit for bit.
struct Date {
    double timeIntervalSinceReferenceDate = 0;

    static constexpr double timeIntervalBetween1970AndReferenceDate = 978307200;
    static constexpr Date since1970(double seconds) { return {seconds - timeIntervalBetween1970AndReferenceDate}; }

    constexpr double timeIntervalSince1970() const {
        return timeIntervalSinceReferenceDate + timeIntervalBetween1970AndReferenceDate;
    }
    constexpr double timeIntervalSince(Date earlier) const {
        return timeIntervalSinceReferenceDate - earlier.timeIntervalSinceReferenceDate;
    }
    constexpr Date addingTimeInterval(double seconds) const { return {timeIntervalSinceReferenceDate + seconds}; }

    constexpr auto operator<=>(const Date&) const = default;
};

// "2025-03-01T09:30:00Z": UTC, whole seconds, a fraction is cut. Dates beyond the years 0 to 9999 become their ends.
QString iso8601Text(Date date);

// Reads the same form, with or without a fraction; the zone is "Z" or an offset such as "+03:00" and must be there.
std::optional<Date> dateFromISO8601(QStringView text);
