// What the screens of numbers share, and all numbers of one project.

#include "Vantile/console/analytics/AdminProjectAnalyticsView.h"
#include "Vantile/console/analytics/AdminProjectRows.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/numbers/AdminStatsPeriod.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/console/Console.h"

using namespace Qt::StringLiterals;

namespace {

using TimeRange = AdminStatsAPI::TimeRange;

constexpr double hour = 3600, day = 24 * hour;

TEST(ConsoleNumbers, CountTheDaysOfAPeriod) {
    const Date start{700000000};
    struct Case {
        double seconds;
        int days;
    };
    for (const Case& each : {Case{0, 1}, {36 * hour, 2}, {3 * day - hour, 3}, {7 * day, 8}}) {
        EXPECT_EQ(inclusiveDayCount(start, start.addingTimeInterval(each.seconds)), each.days);
        EXPECT_EQ(inclusiveDayCount(start.addingTimeInterval(each.seconds), start), each.days);
    }

    const Date end = start.addingTimeInterval(44 * day);
    const AdminStatsPeriod own{TimeRange::custom, end, start};
    EXPECT_EQ(own.days(), 45);
    EXPECT_EQ(own.requested(), (AdminStatsAPI::Period{TimeRange::custom, AdminStatsAPI::DateRange{start, end}}));
    const AdminStatsPeriod year{TimeRange::year, end, start};
    EXPECT_EQ(year.days(), 365);
    EXPECT_EQ(year.requested(), AdminStatsAPI::Period{TimeRange::year});

    for (const auto& [days, asked] : {std::pair{1, 30}, {45, 45}, {365, 90}}) {
        const auto request = projectDetailRequest(u"kite"_s, own.requested(), 330, AdminPlatformFilter::all, days);
        EXPECT_EQ(request.recentActivityDays, asked);
        EXPECT_EQ(request.platform, std::nullopt);
    }
}

TEST(ConsoleNumbers, SayHowMuchHasChanged) {
    EXPECT_EQ(deltaText({.delta = 19200, .deltaPct = 12.4}), u"+19K  +12%"_s);
    EXPECT_EQ(deltaText({.delta = -2100, .deltaPct = -3.6}), u"-2K  -4%"_s);
    EXPECT_EQ(deltaText({}), u"+0  +0%"_s);
}

V2Project slowSunday() {
    V2Project project;
    project.id = u"slow-sunday"_s;
    return project;
}

AdminStatsAPI::ProjectDetailRequest month(const QString& projectId) {
    return projectDetailRequest(projectId, {TimeRange::month}, 0, AdminPlatformFilter::all, 30);
}

TEST(ConsoleAnalytics, TellAllAboutAProject) {
    Console screen{NavigationStack(AdminProjectAnalyticsView{slowSunday(), month(u"slow-sunday"_s)})};
    EXPECT_TRUE(screen.shows("Loading"));
    screen.until(u"Performance"_s);
    screen.save("admin-analytics");
    EXPECT_EQ(Console::allSent(u"admin/stats/projects/detail"_s).size(), 1u);
    for (int i = 1; i < 5; ++i) {
        screen.drag({195, 700}, {0, -620});
        screen.wait(1);
        screen.save(("admin-analytics-" + std::to_string(i)).c_str());
    }
}

} // namespace
