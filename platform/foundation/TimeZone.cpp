#include "platform/foundation/TimeZone.h"

#include "platform/foundation/Date.h"
#include "platform/foundation/Icu.h"
#include "platform/foundation/Surroundings.h"

#include <unicode/basictz.h>
#include <unicode/simpletz.h>

struct TimeZone::Rules {
    std::unique_ptr<const icu::BasicTimeZone> zone;
};

namespace {

std::unique_ptr<const icu::BasicTimeZone> zoneCalled(const QString& identifier) {
    std::unique_ptr<icu::TimeZone> zone(icu::TimeZone::createTimeZone(toICU(identifier)));
    if (*zone != icu::TimeZone::getUnknown()) {
        if (auto* known = dynamic_cast<icu::BasicTimeZone*>(zone.get())) {
            zone.release();
            return std::unique_ptr<const icu::BasicTimeZone>(known);
        }
    }
    return std::make_unique<icu::SimpleTimeZone>(0, icu::UnicodeString(u"UTC"));
}

constexpr double millisecond = 0.001;

} // namespace

TimeZone::TimeZone(const QString& identifier)
    : rules(std::make_shared<Rules>(zoneCalled(identifier))) {
    icu::UnicodeString known;
    rules->zone->getID(known);
    name = fromICU(known);
}

TimeZone TimeZone::current() {
    return Surroundings::current()->timeZone;
}

int TimeZone::secondsFromGMT(Date date) const {
    int standard = 0;
    int summer = 0;
    UErrorCode error = U_ZERO_ERROR;
    rules->zone->getOffset(date.timeIntervalSince1970() / millisecond, false, standard, summer, error);
    return (standard + summer) / 1000;
}

Date TimeZone::dateAtLocalTime(double secondsSince1970) const {
    int standard = 0;
    int summer = 0;
    UErrorCode error = U_ZERO_ERROR;
    rules->zone->getOffsetFromLocal(secondsSince1970 / millisecond, UCAL_TZ_LOCAL_FORMER, UCAL_TZ_LOCAL_FORMER,
                                    standard, summer, error);
    return Date::since1970(secondsSince1970 - (standard + summer) / 1000);
}
