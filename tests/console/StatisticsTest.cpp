// What an editor sees of the use of the catalogue, and mends from there.

#include "Vantile/console/statistics/AdminStatsView.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/console/Console.h"

using namespace Qt::StringLiterals;

namespace {

// What a tile says below its name.
QString figure(Console& screen, const char* name) {
    // The figure is the sibling right after the name, so the name has to be on the screen and have
    // another view behind it in the same parent.
    const Ref<UIView> found = screen.find(QString::fromUtf8(name));
    const auto& all = found->superview()->subviews();
    // Siblings are compared by label and not by identity, so where two of them bear the same name
    // the first one counts.
    const auto isNamed = [&](const Ref<UIView>& view) {
        return view->accessibilityLabel() == found->accessibilityLabel();
    };
    return (*std::next(std::ranges::find_if(all, isNamed)))->accessibilityLabel();
}

void choose(Console& screen, const char* chip, const char* option) {
    screen.tap(chip);
    screen.tap(option);
}

// What is asked next.
JSONValue nextCall(const QString& path) {
    // A request may go out a little after the tap that causes it, so this looks again until there
    // is a body. After 100 looks without one it returns null, and the caller's comparison fails
    // instead of hanging.
    JSONValue body;
    for (int i = 0; i < 100 && body.isNull(); ++i)
        body = Console::sent(path);
    return body;
}

// Whatever other tests have changed and chosen.
struct ConsoleStats : testing::Test {
    // The view model made here is dropped at once; the reset matters for the filters that outlast
    // it. Without it, a test that ends on "Month" or "Android" would change the figures that the
    // next one waits for.
    void SetUp() override {
        Catalogue::renew();
        make<AdminStatsViewModel>()->resetDashboardFilters();
    }
};

TEST_F(ConsoleStats, ShowTheCatalogueAtAGlance) {
    Console screen{NavigationStack(AdminStatsView())};
    screen.save("admin-stats-loading");
    screen.until(u"Overview"_s);
    choose(screen, "Period", "Month");
    // "Overview" is there already from the first load, so it can't tell when the month has come.
    // The test waits for a figure of the month instead.
    screen.until(u"97K"_s);
    screen.save("admin-stats");
    screen.scrollTo("Day by day");
    screen.save("admin-stats-trend");
    for (const char* part : {"On the rise", "By model", "Quality", "Behind the scenes", "Go to"}) {
        screen.scrollTo(part);
        // The last word of the heading, in small letters, names the picture: "On the rise" gives
        // "admin-stats-rise", and "Go to" gives "admin-stats-to". Headings that end in the same
        // word would overwrite each other's picture.
        screen.save((u"admin-stats-"_s + QString::fromUtf8(part).section(u' ', -1).toLower()).toUtf8());
    }
    choose(screen, "Period", "Own dates");
    screen.save("admin-stats-dates");
}

// Two platforms are chosen in quick succession while the summary is slow. The figures have to be
// those of the second choice, whichever answer comes first.
TEST_F(ConsoleStats, FollowAFilterThatIsChosenMeanwhile) {
    Console screen{NavigationStack(AdminStatsView())};
    screen.until(u"Overview"_s);
    choose(screen, "Period", "Month");
    // Set after the month is chosen and before the platforms are, so that the requests for these
    // are the ones to overlap.
    Catalogue::trouble(u"slow=admin/stats/content/summary"_s);
    choose(screen, "Platform", "Android");
    choose(screen, "Platform", "iOS");
    screen.until(u"84K"_s);
    // 84K is on the screen by now. The two seconds give a late answer for Android time to replace
    // it or to raise an alert, which the checks below would notice.
    screen.wait(2);
    Catalogue::trouble();
    EXPECT_FALSE(screen.shows("That didn't work")) << "nobody wants to hear of the first";
    EXPECT_EQ(figure(screen, "Downloads"), u"84K"_s);
    screen.drag({350, 230}, {-300, 0});
    screen.wait(0.6);
    screen.tap("Reset");
    // Reset takes back both choices: the month becomes a week again, and iOS becomes "All".
    EXPECT_TRUE(screen.shows("Week  •  All  •  All  •  Without test projects"));
}

// The dashboard is put together from several requests, and one refusal among them counts for the
// whole. On the first load nothing is shown then; on a later refresh the numbers from before stay.
TEST_F(ConsoleStats, ComeTogetherOrNotAtAll) {
    Catalogue::trouble(u"refuse=admin/stats/search/summary"_s);
    Console screen{NavigationStack(AdminStatsView())};
    screen.closeAlert("forbidden: Not for you today.");
    EXPECT_FALSE(screen.shows("Overview"));
    screen.save("admin-stats-empty");
    Catalogue::trouble();
    screen.tap("No numbers yet");
    screen.tap("Refresh");
    screen.until(u"Overview"_s);

    // Read before the refusal is set, as it is the value that has to survive the failed refresh.
    const QString downloads = figure(screen, "Downloads");
    Catalogue::trouble(u"refuse=admin/stats/ops/summary"_s);
    screen.tap("Refresh");
    screen.closeAlert("forbidden: Not for you today.");
    Catalogue::trouble();
    EXPECT_EQ(figure(screen, "Downloads"), downloads);
}

TEST_F(ConsoleStats, ChangeWithWhatIsMended) {
    Console screen{NavigationStack(AdminStatsView())};
    screen.until(u"Overview"_s);
    // toInt() returns 0 for a text such as "97K", so the comparisons by one in this test need
    // counts small enough to be written out in full.
    const int published = figure(screen, "Published").toInt();
    screen.scrollTo("loose-threads");
    // The name of the project gives the height of its row; x = 338 then aims at what stands near
    // the right edge of that row.
    screen.tap({338, screen.place(u"loose-threads"_s).midY()});
    screen.tap("Publish now");

    screen.scrollTo("Uploads that failed");
    const int uploads = figure(screen, "Failed uploads").toInt();
    // With no failed upload there would be nothing to try again, and "uploads - 1" below would ask
    // for a negative count.
    EXPECT_GT(uploads, 0);
    Catalogue::trouble(u"refuse=admin/projects/uploads/retry"_s);
    screen.tap("Try again");
    screen.closeAlert("forbidden: Not for you today.");
    Catalogue::trouble();
    // A refused retry must leave the count alone. The second try, after the trouble is cleared,
    // takes off exactly one.
    EXPECT_EQ(figure(screen, "Failed uploads").toInt(), uploads);
    screen.tap("Try again");
    screen.untilGone(u"Uploads that failed"_s);
    EXPECT_EQ(figure(screen, "Failed uploads").toInt(), uploads - 1);

    const int tasks = figure(screen, "Failed tasks").toInt();
    screen.tap("Index again");
    screen.untilGone(u"project-embed"_s);
    EXPECT_EQ(figure(screen, "Failed tasks").toInt(), tasks - 1);

    // Flings back to the top, where the published count stands. The limit of 20 lets the test go
    // on and fail at the comparison if the heading doesn't turn up.
    for (int i = 0; i < 20 && !screen.shows(u"Catalog at a glance"_s); ++i)
        screen.fling({195, 300}, {0, 400});
    screen.wait(2);
    EXPECT_EQ(figure(screen, "Published").toInt(), published + 1);
}

TEST_F(ConsoleStats, LeadToReports) {
    Console screen{NavigationStack(AdminStatsView())};
    screen.until(u"Overview"_s);
    screen.scrollTo("Content");
    const auto openReport = [&](const char* card) {
        // Only the height comes from the card's heading; the tap itself lands near the right edge,
        // at x = 350.
        screen.tap({350, screen.place(QString::fromUtf8(card)).midY()});
        screen.wait(0.6);
    };
    openReport("Content");
    screen.until(u"Projects"_s);
    screen.save("admin-report");

    // What is asked for counts from the next refresh on.
    Console::sent({});
    // The row for the metric is reached from its neighbour: 44 points above the middle of "Rows:
    // 20".
    screen.tap({330, screen.place(u"Rows: 20"_s).midY() - 44});
    screen.tap("Favorites");
    screen.tap("Rows: 20");
    EXPECT_TRUE(screen.shows("Rows: 25"));
    // Metric and row count have both changed by now, yet no request may have gone out before
    // "Refresh" is tapped.
    EXPECT_TRUE(Console::sent(u"admin/stats/projects/top"_s).isNull());
    screen.tap("Refresh");
    EXPECT_EQ(nextCall(u"admin/stats/projects/top"_s)["metric"], Value(u"favorites"_s));

    // The rows that are there are searched and sorted here.
    choose(screen, "Order", "A to Z");
    screen.tap("Filter the rows");
    screen.type(u"nothing like that"_s);
    screen.until(u"Nothing found"_s);
    screen.tap("Show the raw answer");
    screen.until(u"Raw answer"_s);
    // Neither the new order nor the text in the filter may have caused a request.
    EXPECT_TRUE(Console::sent(u"admin/stats/projects/top"_s).isNull());
    screen.save("admin-report-nothing");
}

TEST_F(ConsoleStats, BringReportsPageByPage) {
    // With one row a page, the two rows of this report need two pages, so "Show more" has
    // something to bring.
    UserDefaults::standard().set(1, u"templates.adminStats.limit"_s);
    Console screen{NavigationStack(AdminStatsView())};
    screen.until(u"Overview"_s);
    screen.scrollTo("Quality");
    screen.tap({350, screen.place(u"Quality"_s).midY()});
    screen.scrollTo("Show more");
    screen.save("admin-report-page");
    EXPECT_TRUE(screen.shows("1 of 2"));
    screen.tap("Show more");
    screen.scrollTo("That is all");
    EXPECT_TRUE(screen.shows("2 of 2"));

    // With other filters it has other rows.
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    choose(screen, "Platform", "Android");
    // Forgets the requests of the first visit, which were made without a platform; otherwise one
    // of those could be taken for the new one.
    Console::sent({});
    screen.tap({350, screen.place(u"Quality"_s).midY()});
    EXPECT_EQ(nextCall(u"admin/stats/projects/lowPerformers"_s)["platform"], Value(u"android"_s));
    // The setting outlasts this test and SetUp() doesn't touch it. Other tests count on 20, such
    // as the one that looks for "Rows: 20".
    UserDefaults::standard().set(20, u"templates.adminStats.limit"_s);
}

} // namespace
