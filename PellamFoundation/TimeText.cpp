#include "PellamFoundation/TimeText.h"

#include "platform/foundation/Localized.h"

#include <cmath>

QString timeText(double seconds) {
    // 1.15 is a little less than 115 hundredths.
    constexpr double imprecision = 1e-6;
    const auto hundredths = static_cast<qint64>(std::fmin(std::fmax(seconds, 0), 1e9) * 100 + imprecision);
    const auto twoDigits = [](qint64 number) { return QString::number(number).rightJustified(2, u'0'); };
    return twoDigits(hundredths / 6000) + u':' + twoDigits(hundredths / 100 % 60) + u'.' + twoDigits(hundredths % 100) +
           u' ' + localized("viewer.time_second");
}
