#pragma once

#include <QtGlobal>

#include <compare>

class Coder;

// A time as a whole number of units, `timescale` of them a second: film times are exact and never pass through a
// double. Times of different scales compare and add by what they mean. Without a positive timescale a time is invalid,
// and so is all that is worked out from it.
class CMTime {
public:
    qint64 value = 0;
    qint32 timescale = 0;

    static const CMTime zero;
    static const CMTime invalid;
    static const CMTime positiveInfinity;

    constexpr CMTime() = default;
    constexpr CMTime(qint64 value, qint32 timescale)
        : value(value)
        , timescale(timescale) {}

    // To the nearest unit.
    static CMTime fromSeconds(double seconds, qint32 timescale);
    // Not a number for an invalid time.
    double seconds() const;

    bool isNumeric() const { return timescale > 0; }
    bool isPositiveInfinity() const { return timescale == 0 && value > 0; }
    bool isValid() const { return isNumeric() || isPositiveInfinity(); }

    CMTime operator+(CMTime other) const;
    CMTime operator-(CMTime other) const;
    CMTime operator*(double factor) const;

    // Infinity comes after all numbers, and invalid times after that.
    std::weak_ordering operator<=>(CMTime other) const;
    bool operator==(CMTime other) const { return (*this <=> other) == 0; }

    void fields(Coder& c);
};

inline constexpr CMTime CMTime::zero{0, 1};
inline constexpr CMTime CMTime::invalid{};
inline constexpr CMTime CMTime::positiveInfinity{1, 0};

struct CMTimeRange {
    CMTime start = CMTime::zero;
    CMTime duration = CMTime::zero;

    CMTime end() const { return start + duration; }

    // The end itself lies outside.
    bool contains(CMTime time) const { return start <= time && time < end(); }
    bool contains(const CMTimeRange& other) const { return start <= other.start && other.end() <= end(); }

    // Empty, at zero, where the two do not meet.
    CMTimeRange intersection(const CMTimeRange& other) const;

    bool operator==(const CMTimeRange&) const = default;
};
