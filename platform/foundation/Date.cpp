#include "platform/foundation/Date.h"

#include <chrono>
#include <cmath>

using namespace std::chrono;

namespace {

constexpr double secondsOfDay = 86400;

// Takes a text apart from its start. After the first mismatch everything fails.
class Scanner {
public:
    explicit Scanner(QStringView text)
        : rest(text) {}

    int digits(int count) {
        int number = 0;
        for (int i = 0; i < count; ++i)
            number = number * 10 + digit();
        return number;
    }

    double fraction() {
        double value = 0;
        double unit = 0.1;
        do {
            value += digit() * unit;
            unit /= 10;
        } while (isGood && !rest.isEmpty() && isDigit(rest.front()));
        return value;
    }

    bool accept(char16_t sign) {
        if (rest.isEmpty() || rest.front() != sign) return false;
        rest = rest.sliced(1);
        return true;
    }
    void expect(char16_t sign) { isGood = accept(sign) && isGood; }

    bool isAtEnd() const { return isGood && rest.isEmpty(); }

private:
    static bool isDigit(QChar sign) { return sign >= u'0' && sign <= u'9'; }

    int digit() {
        isGood = isGood && !rest.isEmpty() && isDigit(rest.front());
        if (!isGood) return 0;
        const int value = rest.front().unicode() - u'0';
        rest = rest.sliced(1);
        return value;
    }

    QStringView rest;
    bool isGood = true;
};

} // namespace

QString iso8601Text(Date date) {
    // Four digits tell the years 0 to 9999.
    constexpr double first = -62'167'219'200;
    constexpr double last = 253'402'300'799;
    const double seconds = std::floor(std::fmin(std::fmax(date.timeIntervalSince1970(), first), last));
    const double day = std::floor(seconds / secondsOfDay);
    const year_month_day calendar{sys_days{days{static_cast<int>(day)}}};
    const int time = static_cast<int>(seconds - day * secondsOfDay);
    return QString::asprintf("%04d-%02u-%02uT%02d:%02d:%02dZ", static_cast<int>(calendar.year()),
                             static_cast<unsigned>(calendar.month()), static_cast<unsigned>(calendar.day()),
                             time / 3600, time / 60 % 60, time % 60);
}

std::optional<Date> dateFromISO8601(QStringView text) {
    Scanner scanner(text);
    const year year_{scanner.digits(4)};
    scanner.expect(u'-');
    const month month_{static_cast<unsigned>(scanner.digits(2))};
    scanner.expect(u'-');
    const day day_{static_cast<unsigned>(scanner.digits(2))};
    scanner.expect(u'T');
    const int hour = scanner.digits(2);
    scanner.expect(u':');
    const int minute = scanner.digits(2);
    scanner.expect(u':');
    const int second = scanner.digits(2);
    const double fraction = scanner.accept(u'.') ? scanner.fraction() : 0;

    int offset = 0;
    if (!scanner.accept(u'Z')) {
        const bool isEast = scanner.accept(u'+');
        if (!isEast) scanner.expect(u'-');
        const int hours = scanner.digits(2);
        scanner.expect(u':');
        const int minutes = scanner.digits(2);
        if (hours > 23 || minutes > 59) return std::nullopt;
        offset = (hours * 60 + minutes) * (isEast ? 60 : -60);
    }

    const year_month_day calendar{year_, month_, day_};
    if (!scanner.isAtEnd() || !calendar.ok() || hour > 23 || minute > 59 || second > 59) return std::nullopt;
    const double midnight = sys_days{calendar}.time_since_epoch().count() * secondsOfDay;
    // Whole numbers first: the fraction is rounded once, against the final size of the number.
    return Date{midnight - Date::timeIntervalBetween1970AndReferenceDate + hour * 3600 + minute * 60 + second - offset +
                fraction};
}
