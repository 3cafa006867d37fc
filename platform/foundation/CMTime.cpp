#include "platform/foundation/CMTime.h"

#include "platform/foundation/Coder.h"

#include <cmath>
#include <limits>
#include <numeric>

namespace {

__extension__ using Wide = __int128;

constexpr qint64 highest = std::numeric_limits<qint64>::max();

CMTime fitting(Wide value, qint32 timescale) {
    if (value > highest) return CMTime::positiveInfinity;
    if (value < -highest) return {-highest, timescale};
    return {qint64(value), timescale};
}

// The time in another scale, to the nearest unit.
Wide converted(CMTime time, qint32 timescale) {
    const Wide product = Wide(time.value) * timescale;
    const Wide half = time.timescale / 2;
    return (product + (product < 0 ? -half : half)) / time.timescale;
}

// Both can be told exactly in the common multiple of their scales; if that is too large, the finer one has to do.
qint32 commonScale(CMTime one, CMTime other) {
    const qint64 multiple = std::lcm(qint64(one.timescale), qint64(other.timescale));
    return multiple <= std::numeric_limits<qint32>::max() ? qint32(multiple) : std::max(one.timescale, other.timescale);
}

} // namespace

CMTime CMTime::fromSeconds(double seconds, qint32 timescale) {
    const double units = std::round(seconds * timescale);
    if (timescale <= 0 || std::isnan(units)) return invalid;
    constexpr double limit = 9223372036854775808.0;
    if (std::abs(units) >= limit) return units > 0 ? positiveInfinity : CMTime(-highest, timescale);
    return {static_cast<qint64>(units), timescale};
}

double CMTime::seconds() const {
    if (isNumeric()) return double(value) / timescale;
    return isPositiveInfinity() ? std::numeric_limits<double>::infinity() : std::numeric_limits<double>::quiet_NaN();
}

CMTime CMTime::operator+(CMTime other) const {
    if (!isValid() || !other.isValid()) return invalid;
    if (!isNumeric() || !other.isNumeric()) return positiveInfinity;
    const qint32 scale = commonScale(*this, other);
    return fitting(converted(*this, scale) + converted(other, scale), scale);
}

CMTime CMTime::operator-(CMTime other) const {
    if (!isValid() || !other.isNumeric()) return invalid;
    return *this + CMTime(-std::max(other.value, -highest), other.timescale);
}

CMTime CMTime::operator*(double factor) const {
    if (!isNumeric()) return isPositiveInfinity() && factor > 0 ? positiveInfinity : invalid;
    // A coarse scale would round away what the factor adds.
    qint32 scale = timescale;
    while (scale <= 100'000)
        scale *= 10;
    return fromSeconds(seconds() * factor, scale);
}

std::weak_ordering CMTime::operator<=>(CMTime other) const {
    const auto rank = [](CMTime time) { return time.isNumeric() ? 0 : time.isPositiveInfinity() ? 1 : 2; };
    if (!isNumeric() || !other.isNumeric()) return rank(*this) <=> rank(other);
    return Wide(value) * other.timescale <=> Wide(other.value) * timescale;
}

void CMTime::fields(Coder& c) {
    c.required("value", value);
    c.required("timescale", timescale);
    if (c.isReading() && timescale <= 0) *this = invalid;
}

CMTimeRange CMTimeRange::intersection(const CMTimeRange& other) const {
    const CMTime first = std::max(start, other.start);
    const CMTime last = std::min(end(), other.end());
    return first < last ? CMTimeRange{first, last - first} : CMTimeRange();
}
