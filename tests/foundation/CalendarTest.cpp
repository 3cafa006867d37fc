#include "platform/foundation/Calendar.h"

#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Locale.h"
#include "tests/support/TestClock.h"

using namespace Qt::StringLiterals;

namespace {

Date instant(const char* text) {
    return dateFromISO8601(QString(text)).value();
}

TEST(Calendar, CountsInTheZoneOfThePerson) {
    const Calendar berlin(TimeZone("Europe/Berlin"), Locale("de_DE"));
    const Date evening = instant("2025-02-28T23:30:15Z");
    EXPECT_EQ(berlin.components(evening), (Calendar::Components{2025, 3, 1, 0, 30, 15}));
    EXPECT_EQ(berlin.date({2025, 3, 1, 0, 30, 15}), evening);
    EXPECT_EQ(berlin.date({2025, 14, 0}), instant("2026-01-30T23:00:00Z"));
    EXPECT_EQ(berlin.startOfDay(evening), instant("2025-02-28T23:00:00Z"));
    EXPECT_EQ(berlin.weekday(evening), 7);
    EXPECT_TRUE(berlin.isWeekend(evening));
    EXPECT_EQ(berlin.firstWeekday(), 2);
    EXPECT_EQ(berlin.daysInMonth(evening), 31);
    EXPECT_TRUE(berlin.isSameDay(evening, instant("2025-03-01T22:59:59Z")));
    EXPECT_FALSE(berlin.isSameMonth(evening, instant("2025-02-28T22:59:59Z")));

    const Calendar cairo(TimeZone("Africa/Cairo"), Locale("ar_EG"));
    EXPECT_EQ(cairo.firstWeekday(), 7);
    EXPECT_TRUE(cairo.isWeekend(instant("2025-02-28T12:00:00Z")));
    EXPECT_FALSE(cairo.isWeekend(instant("2025-03-02T12:00:00Z")));
}

TEST(Calendar, KeepsTheTimeOfDayWhenDaysAndMonthsAreAdded) {
    using enum Calendar::Unit;
    const Calendar berlin(TimeZone("Europe/Berlin"), Locale("de_DE"));
    struct {
        const char* from;
        int count;
        Calendar::Unit unit;
        const char* to;
    } const cases[] = {
        {"2025-01-31T12:00:00Z", 1, Month, "2025-02-28T12:00:00Z"},
        {"2025-03-31T12:00:00Z", -1, Month, "2025-02-28T13:00:00Z"},
        {"2025-01-15T12:00:00Z", 12, Month, "2026-01-15T12:00:00Z"},
        // Clocks go forward in the night to 30 March and back in that to 26 October.
        {"2025-03-29T12:00:00Z", 1, Day, "2025-03-30T11:00:00Z"},
        {"2025-03-29T12:00:00Z", 24, Hour, "2025-03-30T12:00:00Z"},
        {"2025-03-29T01:30:00Z", 1, Day, "2025-03-30T01:30:00Z"},
        {"2025-10-25T00:30:00Z", 1, Day, "2025-10-26T00:30:00Z"},
        {"2025-03-29T12:00:00Z", -90, Minute, "2025-03-29T10:30:00Z"},
    };
    for (const auto& [from, count, unit, to] : cases) {
        EXPECT_EQ(iso8601Text(berlin.adding(count, unit, instant(from))), to) << from << " + " << count;
    }
    const Date precise = instant("2025-01-31T12:00:00.25Z");
    EXPECT_EQ(berlin.adding(1, Month, precise), instant("2025-02-28T12:00:00.25Z"));
}

TEST(Calendar, CountsOnlyDaysThatHavePassed) {
    const Calendar berlin(TimeZone("Europe/Berlin"), Locale("de_DE"));
    const Date noon = instant("2025-03-29T11:00:00Z");
    EXPECT_EQ(berlin.wholeDays(noon, noon), 0);
    EXPECT_EQ(berlin.wholeDays(noon, noon.addingTimeInterval(36 * 3600)), 1);
    EXPECT_EQ(berlin.wholeDays(noon, instant("2025-03-30T10:00:00Z")), 1);
    EXPECT_EQ(berlin.wholeDays(noon, instant("2025-03-30T09:59:59.9Z")), 0);
}

TEST(Calendar, KnowsWhenItIsToday) {
    TestClock clock;
    const Calendar berlin(TimeZone("Europe/Berlin"), Locale("de_DE"));
    const Date start = clock.now();
    EXPECT_TRUE(berlin.isToday(berlin.startOfDay(start)));
    clock.advance(24 * 3600);
    EXPECT_FALSE(berlin.isToday(start));
}

TEST(Calendar, FindsTheNextMomentThatMatches) {
    const Calendar utc(TimeZone("UTC"), Locale("en"));
    const auto next = [&](const char* after, int day, int hour) {
        const auto date = utc.nextDate(instant(after), {.day = day, .hour = hour, .minute = 30});
        return date ? iso8601Text(*date) : u"never"_s;
    };
    EXPECT_EQ(next("2025-01-30T23:00:00Z", 30, 23), "2025-01-30T23:30:00Z");
    EXPECT_EQ(next("2025-01-30T23:30:00Z", 30, 23), "2025-03-30T23:30:00Z");
    EXPECT_EQ(next("2025-12-31T23:30:00Z", 1, 0), "2026-01-01T00:30:00Z");
    EXPECT_EQ(next("2025-12-31T23:30:00Z", 32, 0), "never");
}

TEST(Calendar, SurvivesDatesThatNobodyMeant) {
    const Calendar utc(TimeZone("UTC"), Locale("en"));
    for (const double seconds : {1e300, -1e300, std::nan(""), std::numeric_limits<double>::infinity()}) {
        const auto components = utc.components(Date{seconds});
        EXPECT_TRUE(components.month >= 1 && components.month <= 12);
    }
}

TEST(DateTexts, SpeakThePersonsLanguage) {
    const Date date = instant("2025-03-01T21:30:00Z");
    const auto texts = [&] {
        const QStringList all = {dateText(date, DateStyle::Short),
                                 dateText(date, DateStyle::Medium),
                                 dateTimeText(date, DateStyle::Short),
                                 dateTimeText(date, DateStyle::Medium),
                                 dayAndMonthText(date),
                                 monthAndYearText(date),
                                 dateText(date, "dd MMM, y"),
                                 dateText(date, "ddMMyyyy"),
                                 dayKey(date),
                                 monthNames().front(),
                                 shortWeekdayNames().front(),
                                 veryShortWeekdayNames().join(QString())};
        return all.join(u'|').replace(QChar(0x202F), u' ').replace(QChar(0xA0), u' ');
    };
    {
        const LocaleOverride english("en_US", "America/New_York");
        EXPECT_EQ(texts(), "3/1/25|Mar 1, 2025|3/1/25, 4:30 PM|Mar 1, 2025, 4:30 PM|Mar 1|March 2025|01 Mar, 2025|"
                           "01032025|2025-03-01|January|Sun|SMTWTFS");
    }
    const LocaleOverride russian("ru_RU", "Europe/Moscow");
    EXPECT_EQ(texts(), QString::fromUtf8("02.03.2025|2 мар. 2025 г.|02.03.2025, 00:30|2 мар. 2025 г., 00:30|2 мар.|"
                                         "Март 2025 г.|02 мар., 2025|02032025|2025-03-02|январь|вс|ВПВСЧПС"));
}

} // namespace
