#include "platform/foundation/DateTexts.h"

#include "platform/foundation/Date.h"
#include "platform/foundation/Icu.h"
#include "platform/foundation/TimeZone.h"

#include <unicode/dtfmtsym.h>
#include <unicode/smpdtfmt.h>

using namespace Qt::StringLiterals;

namespace {

using Formatter = std::unique_ptr<icu::DateFormat>;

Formatter inUTC(icu::DateFormat* formatter) {
    formatter->setTimeZone(*icu::TimeZone::getGMT());
    return Formatter(formatter);
}

struct Formatters {
    explicit Formatters(const icu::Locale& locale)
        : gregorian(locale) {
        UErrorCode error = U_ZERO_ERROR;
        gregorian.setKeywordValue("calendar", "gregorian", error);
        const auto style = [](DateStyle each) {
            return each == DateStyle::Short ? icu::DateFormat::kShort : icu::DateFormat::kMedium;
        };
        for (const DateStyle each : {DateStyle::Short, DateStyle::Medium}) {
            date[static_cast<int>(each)] = inUTC(icu::DateFormat::createDateInstance(style(each), gregorian));
            dateTime[static_cast<int>(each)] =
                inUTC(icu::DateFormat::createDateTimeInstance(style(each), icu::DateFormat::kShort, gregorian));
        }
        dayAndMonth = inUTC(icu::DateFormat::createInstanceForSkeleton(u"MMMd", gregorian, error));
        monthAndYear = inUTC(icu::DateFormat::createInstanceForSkeleton(u"yMMMM", gregorian, error));
        // A title: it begins with a capital letter, whatever the language does within a sentence.
        monthAndYear->setContext(UDISPCTX_CAPITALIZATION_FOR_STANDALONE, error);
        names = std::make_unique<icu::DateFormatSymbols>(gregorian, error);
    }

    icu::Locale gregorian;
    Formatter date[2];
    Formatter dateTime[2];
    Formatter dayAndMonth;
    Formatter monthAndYear;
    std::unique_ptr<icu::DateFormatSymbols> names;
};

const Formatters& formatters() {
    static PerLocale<Formatters> all;
    return all[Locale::current()];
}

Date asIfInUTC(Date date) {
    return date.addingTimeInterval(TimeZone::current().secondsFromGMT(date));
}

// No text names the time zone, so one formatter serves all zones: it is shown the local time.
QString text(const icu::DateFormat& formatter, Date date) {
    icu::UnicodeString formatted;
    formatter.format(asIfInUTC(date).timeIntervalSince1970() * 1000, formatted);
    return fromICU(formatted);
}

QStringList list(const icu::UnicodeString* names, int from, int to) {
    QStringList texts;
    for (int i = from; i < to; ++i)
        texts.append(fromICU(names[i]));
    return texts;
}

QStringList weekdayNames(icu::DateFormatSymbols::DtWidthType width) {
    int count = 0;
    // Their numbers start at 1.
    return list(formatters().names->getWeekdays(count, icu::DateFormatSymbols::STANDALONE, width), 1, 8);
}

} // namespace

QString dateText(Date date, DateStyle style) {
    return text(*formatters().date[static_cast<int>(style)], date);
}
QString dateTimeText(Date date, DateStyle style) {
    return text(*formatters().dateTime[static_cast<int>(style)], date);
}
QString dayAndMonthText(Date date) {
    return text(*formatters().dayAndMonth, date);
}
QString monthAndYearText(Date date) {
    return text(*formatters().monthAndYear, date);
}

QString dateText(Date date, const QString& pattern) {
    UErrorCode error = U_ZERO_ERROR;
    return text(*inUTC(new icu::SimpleDateFormat(toICU(pattern), formatters().gregorian, error)), date);
}

bool countsHoursTo24() {
    constexpr double lateEvening = 23 * 60 * 60 * 1000.0;
    icu::UnicodeString formatted;
    return fromICU(formatters().dateTime[0]->format(lateEvening, formatted)).contains(u"23"_s);
}

QString dayKey(Date date) {
    return iso8601Text(asIfInUTC(date)).section(u'T', 0, 0);
}

QStringList monthNames() {
    int count = 0;
    return list(formatters().names->getMonths(count, icu::DateFormatSymbols::STANDALONE, icu::DateFormatSymbols::WIDE),
                0, 12);
}

QStringList shortWeekdayNames() {
    return weekdayNames(icu::DateFormatSymbols::ABBREVIATED);
}
QStringList veryShortWeekdayNames() {
    return weekdayNames(icu::DateFormatSymbols::NARROW);
}
