// What the screens of numbers share, and all numbers of one project.

#include "Vantile/console/analytics/AdminProjectAnalyticsView.h"
#include "Vantile/console/analytics/AdminProjectRows.h"
#include "Vantile/console/home/AdminTabView.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/numbers/AdminStatsPeriod.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/console/Console.h"

using namespace Qt::StringLiterals;

namespace {

using TimeRange = AdminStatsAPI::TimeRange;

// Both are in seconds, the unit that addingTimeInterval takes.
constexpr double hour = 3600, day = 24 * hour;

// The days expected are the whole days passed plus one, since the first day counts as well. 36
// hours hold one whole day and give 2, 71 hours hold two and give 3, and no time at all still
// gives 1.
TEST(ConsoleNumbers, CountTheDaysOfAPeriod) {
    const Date start{700000000};
    struct Case {
        double seconds;
        int days;
    };
    for (const Case& each : {Case{0, 1}, {36 * hour, 2}, {3 * day - hour, 3}, {7 * day, 8}}) {
        EXPECT_EQ(inclusiveDayCount(start, start.addingTimeInterval(each.seconds)), each.days);
        // The same two dates the other way round must give the same count, so callers need not
        // sort them.
        EXPECT_EQ(inclusiveDayCount(start.addingTimeInterval(each.seconds), start), each.days);
    }

    // 44 days lie between the two dates, which makes 45 with both ends counted. The period is
    // built with the later date first, and requested() has to hand the dates over in order.
    const Date end = start.addingTimeInterval(44 * day);
    const AdminStatsPeriod own{TimeRange::custom, end, start};
    EXPECT_EQ(own.days(), 45);
    EXPECT_EQ(own.requested(), (AdminStatsAPI::Period{TimeRange::custom, AdminStatsAPI::DateRange{start, end}}));
    // A named range goes by its own length. The two dates passed in are 45 days apart, yet the
    // year counts 365 days and its request carries no dates.
    const AdminStatsPeriod year{TimeRange::year, end, start};
    EXPECT_EQ(year.days(), 365);
    EXPECT_EQ(year.requested(), AdminStatsAPI::Period{TimeRange::year});

    // The days of recent activity are held between 30 and 90: 1 is raised to 30, 45 passes
    // unchanged and 365 is cut to 90. The filter for all platforms becomes an empty optional, so
    // the request names no platform.
    for (const auto& [days, asked] : {std::pair{1, 30}, {45, 45}, {365, 90}}) {
        const auto request = projectDetailRequest(u"kite"_s, own.requested(), 330, AdminPlatformFilter::all, days);
        EXPECT_EQ(request.recentActivityDays, asked);
        EXPECT_EQ(request.platform, std::nullopt);
    }
}

TEST(ConsoleNumbers, SayHowMuchHasChanged) {
    // Both numbers are rounded to the nearest, not cut off: 12.4 becomes 12 here, and -3.6 becomes
    // -4 in the next case. A change of nothing still gets its plus sign.
    EXPECT_EQ(deltaText({.delta = 19200, .deltaPct = 12.4}), u"+19K  +12%"_s);
    EXPECT_EQ(deltaText({.delta = -2100, .deltaPct = -3.6}), u"-2K  -4%"_s);
    EXPECT_EQ(deltaText({}), u"+0  +0%"_s);
}

// Leaves everything but the id at its default, so the views under test have to manage without
// author, preview or size.
V2Project project(const QString& id) {
    V2Project project;
    project.id = id;
    return project;
}

// Builds the request that the rows hand on when they are opened. Its 30 days and its offset of 0
// turn up again in the JSON that the tests compare.
AdminStatsAPI::ProjectDetailRequest month(const QString& projectId) {
    return projectDetailRequest(projectId, {TimeRange::month}, 0, AdminPlatformFilter::all, 30);
}

// The three kinds of rows for projects, as the dashboard and the reports show them.
struct Rows {
    // Stands in for a screen that has numbers to load. The actions get count() as their callback
    // for loading anew, so reloads tells how often a finished action asked for fresh numbers. The
    // callback holds a bare this, so the actions must not be used once this State is gone.
    struct State : ObservableObject {
        Published<int> reloads = 0;
        const Ref<AdminStatsActionsViewModel> actions = make<AdminStatsActionsViewModel>([this] { return count(); });
        Task<> count() {
            reloads = reloads + 1;
            co_return;
        }
    };
    View body(const Ref<State>& s) const {
        // This project shares its id with the plain one, so whichever of the two is tapped, the
        // requests name slow-sunday. The long author, the price mark and the upright preview give
        // the row its fullest look.
        V2Project paid = project(u"slow-sunday"_s);
        paid.author = u"White Nights Studio and their friends"_s;
        paid.paid = true;
        paid.projectType = V2ProjectType::template_;
        paid.previewUrl = u"previews/white-nights.webp"_s;
        paid.width = 1080;
        paid.height = 1920;
        const QString detail = u"3K downloads, 640 favorites"_s;
        const std::vector<ProjectRankedLine> lines{
            {project(u"slow-sunday"_s), month(u"slow-sunday"_s), u"3K"_s, detail},
            {paid, month(u"slow-sunday"_s), u"2K"_s, detail}};
        // A sample line has a date where a ranked line has its number, and here it goes without a
        // detail text.
        const std::vector<ProjectRankedLine> samples{
            {project(u"slow-sunday"_s), month(u"slow-sunday"_s), u"May 9, 2026"_s}};
        const View cards = statsCard(
            {statsSectionHeader("admin.stats.workspace.content.title", "admin.stats.workspace.content.subtitle",
                                NavigationLink("admin.stats.report.topProjects", [] { return View(); })),
             tileGrid({AdminStatsKPITile{.title = "admin.stats.metric.downloads",
                                         .value = u"183K"_s,
                                         .subtitle = u"+19K  +12%"_s,
                                         .tint = AdminColor::blue()},
                       AdminStatsKPITile{.title = "admin.stats.workspace.metric.published",
                                         .value = u"1K"_s,
                                         .tint = AdminColor::green()}}),
             projectRankedList("admin.stats.report.topProjects", lines, s->actions),
             projectSampleList("admin.stats.workspace.content.latestPublished", samples, s->actions),
             rankedList("admin.stats.report.topTags", {{u"Quiet days"_s, u"12K"_s, u"Projects: 3"_s}}),
             AdminStatsFilterChipLabel{"admin.stats.filter.timeRange", u"Month"_s, u"calendar"_s}});
        // The index counts from 0 while the row shows it from 1. The lines are swapped on purpose:
        // the plain project comes second and its heading reads "#2 • slow-sunday", which the test
        // can tell from the bare "#2" in the card above.
        const View rows = List({Section("Result", {projectRankRow(0, lines[1], {u"Metric: 3184"_s, detail}, s->actions),
                                                   projectRankRow(1, lines[0], {detail}, s->actions)})});
        // The actions object is the same one that the rows got, so what a row's menu starts can
        // show its alerts and sheets from here. The counter is put on the screen as text because
        // the test waits for that text.
        return projectActionScreens(
            VStack(0, {cards.padding(16, 12), rows, Text(u"Reloads: %1"_s.arg(s->reloads.get()))}), s->actions);
    }
};

TEST(ConsoleNumbers, RowsLeadToAProjectAndWhatCanBeDoneToIt) {
    Console screen{NavigationStack(Rows())};
    screen.wait(1);
    screen.save("admin-number-rows");

    // In a card and in a list alike the sign opens the menu, and the rest of the row the project's numbers.
    for (const auto& [row, sign] :
         {std::pair{"#2", CGPoint{340, 22}}, std::pair{"#2 • slow-sunday", CGPoint{348, 0}}}) {
        // The height is read once and used again after the way back, so the screen must not scroll
        // in between. In the second member of the pair x is a place on the screen, while y is
        // added to this height.
        const double line = screen.placeOf(row).y;
        screen.tap({195, line});
        screen.until(u"Performance"_s);
        // No platform appears in the body because the request was made for all platforms. The
        // limit of 8 related projects is not set by month() and comes from the request's own
        // default.
        EXPECT_EQ(Console::sentText(u"admin/stats/projects/detail"_s),
                  uR"({"projectId":"slow-sunday","recentActivityDays":30,"relatedLimit":8,"timeRange":"month",)"
                  uR"("tzOffsetMinutes":0})");
        screen.tap("Back");
        // The next tap goes by coordinates and finds no text to wait for, so the way back has to
        // be over by then.
        screen.wait(0.6);

        screen.tap({sign.x, line + sign.y});
        screen.save("admin-number-menu");
        screen.tap("Index again");
        screen.wait(0.1);
        EXPECT_EQ(Console::sentText(u"admin/projects/reindex"_s), uR"({"ids":["slow-sunday"],"payloadOnly":false})");
    }
    // One reindexing in each of the two rounds makes two. Opening the numbers and coming back adds
    // nothing to the count.
    screen.until(u"Reloads: 2"_s);

    // One thing at a time.
    Catalogue::trouble(u"slow=admin/projects/reindex"_s);
    // The answer to the reindexing is held back, so the second tap on the sign falls into the time
    // when an action is still running. No menu may open then, which the absence of "Publish now"
    // shows. The one action that ran brings the counter from 2 to 3.
    const CGPoint sign{348, screen.placeOf("#2 • slow-sunday").y};
    screen.tap(sign);
    screen.tap("Index again");
    screen.tap(sign);
    EXPECT_FALSE(screen.shows("Publish now"));
    screen.until(u"Reloads: 3"_s);

    // What fails changes no numbers.
    Catalogue::trouble(u"fail=admin/projects/publishNow"_s);
    screen.tap(sign);
    screen.tap("Publish now");
    screen.until(u"OK"_s);
    screen.tap("OK");
    // Without an argument this ends the trouble set before. The setting belongs to the catalogue
    // and not to the screen, so it would otherwise reach the steps and tests that follow.
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("Reloads: 3"));

    screen.openMenu("#2 • slow-sunday");
    screen.tap("Copy project ID");
    EXPECT_EQ(UIPasteboard::general().string(), u"slow-sunday");
    screen.openMenu("#2 • slow-sunday");
    screen.tap("Edit tags");
    screen.until(u"Cancel"_s);
    screen.save("admin-number-tags");
    screen.tap("Cancel");
    // Gives the sheet time to close, as the row's menu can't be reached underneath it.
    screen.wait(0.6);
    screen.openMenu("#2 • slow-sunday");
    screen.tap("Open project");
    screen.until(u"Change files and details"_s);
}

// Rows that come anew in another order.
struct Order : ObservableObject {
    // The body reads this flag, so setting it draws the lists again with their lines turned round.
    Published<bool> isTurned = false;
    const Ref<AdminStatsActionsViewModel> actions = make<AdminStatsActionsViewModel>([] { return Task<>::sleep(0); });
};
struct Ranking {
    Ref<Order> order;

    View body() const {
        // The lines are built anew for each drawing, so nothing ties an old row to a new one but
        // the project it stands for. At first friday is on top, and after the turn lemonade is.
        std::vector<ProjectRankedLine> lines{{project(u"friday"_s), month(u"friday"_s)},
                                             {project(u"lemonade"_s), month(u"lemonade"_s)}};
        if (order->isTurned) std::ranges::reverse(lines);
        return VStack(0, {projectRankedList("admin.stats.report.topProjects", lines, order->actions),
                          projectSampleList("admin.stats.workspace.content.latestPublished", lines, order->actions)});
    }
};

TEST(ConsoleNumbers, StayWithTheProjectThatWasOpened) {
    for (const bool isRanked : {true, false}) {
        const auto order = make<Order>();
        Console screen{NavigationStack(Ranking{order})};
        // 20 points below the heading lies the first row, which is friday's as long as the order
        // is not turned.
        screen.tap({195, screen.place(isRanked ? u"Top projects"_s : u"Published last"_s).maxY() + 20});
        screen.until(u"Performance"_s);
        // Reading the request also takes it out of the log. That is why finding nothing after the
        // turn proves that no second request was made.
        EXPECT_EQ(Console::sent(u"admin/stats/projects/detail"_s)["projectId"], Value(u"friday"_s));
        // If a list knew its rows by position, the open screen would now belong to lemonade and
        // load that project's numbers. The wait after this gives such a request time to show up.
        order->isTurned = true;
        screen.wait(2);
        EXPECT_TRUE(Console::sent(u"admin/stats/projects/detail"_s).isNull()) << isRanked;
    }
}

// Follows a link whose request changes while the screen is open.
struct Analytics {
    struct State : ObservableObject {
        Published<AdminStatsAPI::ProjectDetailRequest> request = month(u"friday"_s);
    };
    View body(const Ref<State>& s) const {
        // Replacing the request in the state makes the body build the analytics view with new
        // values in the same place, while the screen itself stays open.
        const View longer = Button("Year", [s] {
            s->request = projectDetailRequest(u"friday"_s, {TimeRange::year}, 0, AdminPlatformFilter::all, 365);
        });
        return VStack(0, {AdminProjectAnalyticsView{project(u"friday"_s), s->request}, longer});
    }
};

TEST(ConsoleAnalytics, TellAllAboutAProject) {
    Catalogue::trouble(u"slow=admin/stats/projects/detail"_s);
    // Empties the log of what earlier tests sent, so that the count of 1 further down belongs to
    // this screen alone.
    Console::allSent({});
    Console screen{NavigationStack(AdminProjectAnalyticsView{project(u"friday"_s), month(u"friday"_s)})};
    EXPECT_TRUE(screen.shows("Loading"));
    Catalogue::trouble();
    screen.until(u"Performance"_s);
    screen.save("admin-analytics");
    EXPECT_EQ(Console::allSent(u"admin/stats/projects/detail"_s).size(), 1u);
    // Four drags upwards bring the lower parts into the pictures, and the last one leaves the
    // screen far enough down for the failed uploads.
    for (int i = 1; i < 5; ++i) {
        screen.drag({195, 700}, {0, -620});
        screen.wait(1);
        screen.save(("admin-analytics-" + std::to_string(i)).c_str());
    }
    // What fails says so and leaves the numbers; what works fetches them anew.
    screen.until(u"Failed"_s);
    Catalogue::trouble(u"fail=admin/projects/uploads/retry"_s);
    screen.tap("Upload again");
    screen.until(u"OK"_s);
    Catalogue::trouble();
    screen.tap("OK");
    // The log was emptied by the count above, so 0 means that the failed retry did not load the
    // numbers again.
    EXPECT_EQ(Console::allSent(u"admin/stats/projects/detail"_s).size(), 0u);
    // Goes back up, because the drags have left the "Actions" button behind.
    screen.wheel({195, 400}, {0, -3000});
    screen.until(u"Actions"_s);
    screen.tap("Actions");
    screen.save("admin-analytics-menu");
    screen.tap("Index again");
    screen.wait(0.6);
    // Asking for the log empties it, and the condition below may run many times. The count is
    // therefore kept out here, as a second look after the wait would find 0.
    std::size_t loads = 0;
    screen.until([&] {
        loads = Console::allSent(u"admin/stats/projects/detail"_s).size();
        return loads > 0;
    });
    EXPECT_EQ(loads, 1u);
}

TEST(ConsoleAnalytics, OpenFromTheProjectsOwnScreen) {
    Console screen{AdminTabView()};
    screen.until(u"Projects"_s);
    screen.tap("Projects");
    screen.until(u"slow-sunday"_s);
    screen.tap("slow-sunday");
    screen.until(u"Statistics"_s);
    screen.tap("Statistics");
    screen.until(u"Performance"_s);
    // And not round in circles.
    screen.tap("Open project");
    screen.until(u"Change files and details"_s);
    // The project's screen offers "Statistics" when it is opened from the list, but not when the
    // numbers themselves led to it. Otherwise the two screens could be stacked on each other
    // without end.
    EXPECT_FALSE(screen.shows("Statistics"));
    // Whoever comes back sees the numbers as they are now.
    Console::allSent({});
    screen.tap("Back");
    screen.until(u"Performance"_s);
    // The log was emptied just before going back, so this one request is the one made by the
    // return.
    EXPECT_EQ(Console::allSent(u"admin/stats/projects/detail"_s).size(), 1u);
}

// The view gets a project with nothing but an id, so the two chosen tags can only come from the
// server. One is deleted and saved, and opening the picker again has to show 1. The test changes
// the catalogue, hence the renewal at both ends.
TEST(ConsoleAnalytics, EditTagsAsTheyAreNow) {
    Catalogue::renew();
    Console screen{NavigationStack(AdminProjectAnalyticsView{project(u"first-frost"_s), month(u"first-frost"_s)})};
    screen.until(u"Performance"_s);
    screen.tap("Actions");
    screen.tap("Edit tags");
    screen.until(u"Choose tags"_s);
    EXPECT_TRUE(screen.shows("2 chosen")) << screen.text().toStdString();
    screen.wheel({195, 600}, {0, 1000});
    screen.wait(2);
    screen.tap("Delete");
    screen.tap("Save");
    screen.untilGone(u"Choose tags"_s);
    // The project is fetched when the tags are to be edited. If that is refused, there must be an
    // alert and a way to try again, not a picker that starts with no tags and could save them so.
    Catalogue::trouble(u"refuse=admin/projects/get"_s);
    screen.tap("Actions");
    screen.tap("Edit tags");
    screen.closeAlert("forbidden: Not for you today.");
    Catalogue::trouble();
    screen.save("admin-upload-missing");
    screen.tap("Try again");
    screen.until(u"Choose tags"_s);
    EXPECT_TRUE(screen.shows("1 chosen")) << screen.text().toStdString();
    Catalogue::renew();
}

TEST(ConsoleAnalytics, ShowWhatWasAskedForLast) {
    Catalogue::trouble(u"slow=admin/stats/projects/detail"_s);
    Console screen{NavigationStack(Analytics())};
    // Long enough for the month's request to set out, while its slow answer is still to come when
    // "Year" is tapped.
    screen.wait(0.2);
    screen.tap("Year");
    screen.until(u"Performance"_s);
    Catalogue::trouble();
    // The month's answer must not take the place of the year's. No "OK" on the screen means that
    // the overtaken request raised no alert either.
    EXPECT_TRUE(screen.text().contains(u"Year • "_s)) << screen.text().toStdString();
    EXPECT_FALSE(screen.shows("OK"));
}

// The slow load is still unfinished when another screen covers this one. Coming back has to end
// with numbers, whatever became of the first load, and leaving early must not be reported as a
// failure.
TEST(ConsoleAnalytics, LoadAgainForWhoeverLeftTooSoon) {
    Catalogue::trouble(u"slow=admin/stats/projects/detail"_s);
    Console screen{NavigationStack(AdminProjectAnalyticsView{project(u"friday"_s), month(u"friday"_s)})};
    screen.wait(0.2);
    screen.tap("Open project");
    screen.until(u"Change files and details"_s);
    Catalogue::trouble();
    screen.tap("Back");
    screen.until(u"Performance"_s);
    EXPECT_FALSE(screen.shows("OK"));
}

TEST(ConsoleAnalytics, SayThatNothingCame) {
    Catalogue::trouble(u"fail=admin/stats/projects/detail"_s);
    Console screen{NavigationStack(AdminProjectAnalyticsView{project(u"friday"_s), month(u"friday"_s)})};
    screen.until(u"OK"_s);
    screen.save("admin-analytics-failed");
    screen.tap("OK");
    screen.wait(0.6);
    // With nothing loaded before, closing the alert leaves an empty screen, and its "Refresh" has
    // to work once the server answers again.
    EXPECT_TRUE(screen.shows("No numbers yet"));
    Catalogue::trouble();
    screen.tap("Refresh");
    screen.until(u"Performance"_s);

    // What was there stays when the next load fails.
    Catalogue::trouble(u"fail=admin/stats/projects/detail"_s);
    // The shortcut loads again while numbers are on the screen, unlike the failure above, which
    // met an empty one.
    screen.shortcut('r');
    screen.until(u"OK"_s);
    Catalogue::trouble();
    screen.tap("OK");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("Performance"));
}

} // namespace
