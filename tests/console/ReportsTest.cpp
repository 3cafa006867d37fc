// The ranked lists of the statistics.

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/numbers/ProjectActions.h"
#include "Vantile/console/reports/AdminStatsReportContents.h"
#include "Vantile/console/reports/AdminStatsReportDetailView.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/console/Console.h"

using namespace Qt::StringLiterals;

namespace {

using TopProjects = AdminStatsAPI::TopProjectsResponse;
using Trending = AdminStatsAPI::TrendingProjectsResponse;
using LowPerformers = AdminStatsAPI::LowPerformersResponse;
using Tagless = AdminStatsAPI::TaglessResponse;
using TopTags = AdminStatsAPI::TopTagsResponse;
using TopQueries = AdminStatsAPI::TopQueriesResponse;
using SimilarQueries = AdminStatsAPI::SimilarQueriesResponse;
using SortMode = AdminStatsLocalSortMode;
using Period = AdminStatsAPI::Period;
using TimeRange = AdminStatsAPI::TimeRange;

// One fixed instant for the sample answers. How it reads depends on locale and time zone, so the
// expected texts below write NOW, and the loop swaps that for what dateTimeText makes of it.
const Date noon{800'000'000};

// Sets nothing but the id and leaves the rest at its defaults. An empty id is allowed: the row of
// lamplight has such a project and still gets its name, because the item brings an id of its own.
V2Project project(const QString& id) {
    V2Project project;
    project.id = id;
    return project;
}

// All that a report says, with a line for each part. A menu of each project stands between.
QString told(const AdminStatsReport& report, const QString& searchText, SortMode sortMode) {
    // The rows need an object for the actions of their menus. The reload it is given does nothing
    // but sleep for no time, since no action is run here.
    const auto actions = make<AdminStatsActionsViewModel>([] { return Task<>::sleep(0); });
    const AdminStatsReportContents contents =
        contentsOf({std::make_shared<const AdminStatsReport>(report), searchText, sortMode}, {}, actions);
    QStringList lines = metaLines(report);
    QStringList figures, bars;
    for (const StatsSummaryMetric& metric : contents.metrics)
        figures << metric.title + u' ' + metric.value;
    for (const StatsBarEntry& bar : contents.bars)
        bars << QStringList{bar.label, formattedNumber(bar.value), bar.detail}.join(u" | "_s);
    // The order is fixed: what metaLines says, then all figures joined in one line, then one line
    // for each bar. A report without bars, such as the tagless one, adds no line here and goes
    // straight on to its rows.
    lines << figures.join(u", "_s) << bars;
    // The rows are views and not texts, so they are laid out in a real list and read back from the
    // screen. What is compared is therefore what a reader would see, down to the order of the
    // lines.
    Screen screen{List({Section(View(), {contents.rows})})};
    return (lines << screen.text().remove(u"\nActions"_s)).join(u'\n');
}

TEST(ConsoleReports, TellWhatASearchLeaves) {
    // The search of the first case is a blank, a capital T and a line break. Trimmed and without
    // regard to case it finds boat and lamplight but not sea, so the figures add up two rows: 12 +
    // 12.50 = 24.50, and 3 + 1 = 4 favorites. Sorted by falling value, lamplight gets #1, although
    // it came second.
    const TopProjects projects{.timeRange = {noon, noon, 0},
                               .items = {{u"boat"_s, 12, 12, 3, {}, {}, project(u"boat"_s)},
                                         {u"lamplight"_s, 12.5, 12.5, 1, {}, {}, project({})},
                                         {u"sea"_s, 7, 7, 1, {}, {}, project(u"sea"_s)}}};
    const QString then = dateTimeText(noon, DateStyle::Short);
    // Each case pairs an answer with a search and an order. Totals such as 41 or 7 come from the
    // answer, while the figures count the rows at hand: 2 and 1 there. The tag without a name is
    // called Tag 7 and sorts before Wind. The search for LARGE matches the model and not the
    // words, and the bar of that query has an empty detail, so its line ends in a blank after the
    // last stroke.
    const struct {
        AdminStatsReport report;
        QString searchText;
        SortMode sortMode;
        const char* text;
    } cases[]{
        {projects, u" T\n"_s, SortMode::valueDesc, R"(NOW to NOW
Projects 2, Metric 24.50, Downloads 24.50, Favorites 4
#1 lampli… | 12.50 | 12.50 downloads, 1 favorites
#2 boat | 12 | 12 downloads, 3 favorites
#1 • lamplight
Metric: 12.50
12.50 downloads, 1 favorites
#2 • boat
Metric: 12
12 downloads, 3 favorites)"},
        {Trending{.asOf = noon,
                  .windows = {.recent = {noon, noon}},
                  .items = {{u"boat"_s, 9, 4, 5, 2.25, 2.5, project(u"boat"_s)}}},
         {},
         SortMode::rank,
         R"(As of NOW
Lately: NOW to NOW
Projects 1, Average change 5, Average ratio 2.25, Best score 2.50
#1 boat | 2.50 | 5, ×2.25
#1 • boat
Lately: 9, before: 4
Change: 5, ratio: 2.25
Score: 2.50)"},
        {LowPerformers{.window = {noon, noon},
                       .items = {{u"boat"_s, 2, 1, noon, project(u"boat"_s)}, {u"sea"_s, 1, 0, {}, project(u"sea"_s)}},
                       .total = 41},
         {},
         SortMode::valueAsc,
         R"(In all: 41
Looked at: NOW to NOW
Projects 2, Downloads 3, Favorites 1
#1 sea | 1 | Favorites: 0
#2 boat | 2 | Favorites: 1
#1 • sea
1 downloads, 0 favorites
#2 • boat
2 downloads, 1 favorites
Published NOW)"},
        {Tagless{{project(u"boat"_s)}, 7}, {}, SortMode::rank, R"(In all: 7
Projects 1, With preview 0
#1 • boat)"},
        {TopTags{.timeRange = {noon, noon},
                 .items = {{42, 9, 9, 4, {}, {}, 5, readJSON(R"({"name":"Wind"})")}, {7, 2, 2, 1, {}, {}, 7, {}}}},
         {},
         SortMode::alphabetical,
         R"(NOW to NOW
Tags 2, Metric 11, Projects 12
#1 Tag 7 | 2 | Projects: 7
#2 Wind | 9 | Projects: 5
#1 • Tag 7
2 in all, 2 downloads, 1 favorites
Projects: 7
#2 • Wind
9 in all, 9 downloads, 4 favorites
Projects: 5)"},
        {TopQueries{{{u"Wind over the northern sea"_s, u"wind"_s, 40, {}, u"large"_s, 512}}}, u"LARGE"_s,
         SortMode::rank, R"(Searches 1, Searched 40
#1 Wind over the northern sea | 40 | 
#1 • Wind over the northern sea
Searched: 40, model: large)"},
        {SimilarQueries{{.query = u"wind"_s}, {{u"Sea"_s, u"sea"_s, 0.9, 4, {}}, {u"air"_s, u"air"_s, 0.7, 1, {}}}},
         {},
         SortMode::rank,
         R"(Compared with wind
Matches 2, Average similarity 0.80, Best similarity 0.90
#1 Sea | 0.90 | Searched: 4
#2 air | 0.70 | Searched: 1
#1 • Sea
Similarity: 0.90, searched: 4
#2 • air
Similarity: 0.70, searched: 1)"},
    };
    for (const auto& [report, searchText, sortMode, text] : cases)
        EXPECT_EQ(told(report, searchText, sortMode), QString::fromUtf8(text).replace(u"NOW"_s, then));

    // Twenty tags give eight bars: the chart is cut short, however long the list is.
    TopTags many;
    for (int i = 0; i < 20; ++i)
        many.items.push_back({.tagId = i});
    EXPECT_EQ(contentsOf({std::make_shared<const AdminStatsReport>(many)}, {}, nullptr).bars.size(), 8u);
}

// A project opened from a report should show the days that the report has counted, even if the
// filters say something else by now. The model therefore holds other days than the answers, and
// each case tells which of the two has to win.
TEST(ConsoleReports, LeadToTheDaysThatTheyHaveCounted) {
    UserDefaults defaults;
    const auto model = make<AdminStatsViewModel>(defaults);
    model->platformFilter = AdminPlatformFilter::android;
    model->timeRange = TimeRange::custom;
    // The start lies 44 days after the end. The request still has to come out with a usable
    // period, and the cases that go by the chosen days expect 45 recent days.
    model->dateFrom = noon;
    model->dateTo = noon.addingTimeInterval(-44 * 24 * 3600);
    const AdminStatsAPI::DateRange days{noon.addingTimeInterval(-7 * 24 * 3600), noon};
    // The length of the window is the one thing that differs between the three trending cases.
    // Their results fit four times the window, held between 30 and 90: 7 days give 28 and become
    // 30, 14 give 56, and 30 give 120 and become 90.
    const auto trending = [&](qint64 windowDays) { return Trending{noon, {days, {}, 330, windowDays, 60}, {}}; };
    // The first stands for the seven days of the report, the second for what the model would ask
    // for by itself. The second is expected for the tagless report alone, which brings no days and
    // no offset, so the offset of the device is used there too.
    const Period counted{TimeRange::custom, days}, chosen = model->period().requested();
    const struct {
        AdminStatsReport report;
        Period period;
        std::optional<qint64> minutes;
        qint64 recentDays;
    } cases[]{
        {TopProjects{{days.from, days.to, 330, TimeRange::month}, {}}, {TimeRange::month}, 330, 45},
        {TopProjects{{days.from, days.to, 330, TimeRange::custom}, {}}, counted, 330, 45},
        {trending(7), counted, 330, 30},
        {trending(14), counted, 330, 56},
        {trending(30), counted, 330, 90},
        {LowPerformers{noon, {days.from, days.to, 330, 60}, {}, 0}, counted, 330, 60},
        {Tagless(), chosen, tzOffsetMinutes(), 45},
    };
    // The index of the variant is printed with a failure, since it tells which kind of report the
    // case was about. Platform and limit are the same in each case: the platform comes from the
    // filter of the model, whatever the report is.
    for (const auto& [report, period, minutes, recentDays] : cases) {
        const auto request = makeProjectDetailRequest(report, *model);
        EXPECT_EQ(request.period, period) << report.index();
        EXPECT_EQ(request.tzOffsetMinutes, minutes) << report.index();
        EXPECT_EQ(request.recentActivityDays, recentDays) << report.index();
        EXPECT_EQ(request.platform, V2ProjectPlatform::android);
        EXPECT_EQ(request.relatedLimit, 8);
    }
}

TEST(ConsoleReports, LeadFromEachRowToWhatItIsAbout) {
    using Kind = AdminStatsReportKind;
    UserDefaults defaults;
    const auto model = make<AdminStatsViewModel>(defaults);
    // The report on similar queries has to have words to compare with. Without them its round of
    // the loop would get an error in place of rows.
    model->similarQueryText = u"coffee"_s;
    // The second line can be added up from the table of the sample backend.
    const struct {
        Kind kind;
        // An empty next means that a tap on the row leads nowhere. This holds for the two reports
        // on queries, whose menu copies the words themselves in place of an id.
        const char *row, *line, *next, *copy, *copied;
    } cases[]{
        {Kind::topProjects, "#1 • make-a-wish", "1486 downloads, 282 favorites", "Performance", "Copy project ID",
         "make-a-wish"},
        {Kind::trendingProjects, "#1 • soup-week", "Lately: 1327, before: 383", "Performance", "Copy project ID",
         "soup-week"},
        {Kind::lowPerformers, "#1 • manikyur", "4 downloads, 0 favorites", "Performance", "Copy project ID",
         "manikyur"},
        {Kind::tagless, "#1 • loose-threads", "Template", "Performance", "Copy project ID", "loose-threads"},
        {Kind::topTags, "#1 • Memories", "5829 in all, 5829 downloads, 1184 favorites", "Search tags", "Copy tag ID",
         "7"},
        {Kind::topQueries, "#1 • coffee", "Searched: 1942, model: clip-multilingual", "", "Copy the words", "coffee"},
        {Kind::similarQueries, "#1 • кофе", "Similarity: 1, searched: 1004", "", "Copy the words", "кофе"},
    };
    for (const auto& [kind, row, line, next, copy, copied] : cases) {
        // Each kind gets a screen of its own, so that a page opened in one round is not in the way
        // of the next. The model is shared by all of them.
        Console screen{NavigationStack(AdminStatsReportDetailView{kind, model})};
        screen.untilGone(u"Loading"_s);
        screen.scrollTo(QString::fromUtf8(row));
        EXPECT_TRUE(screen.shows(line));
        screen.save(("report-" + rawValue(kind).toStdString()).c_str());
        screen.openMenu(row);
        screen.tap(copy);
        EXPECT_EQ(UIPasteboard::general().string(), QString::fromUtf8(copied));
        // Taken once the menu has been closed again, because the text is compared with what the
        // screen shows after the tap. The wait of a second gives a page time to slide in; without
        // it the comparison could pass before anything had moved.
        const QString before = screen.text();
        screen.tap(row);
        screen.wait(1);
        if (*next)
            screen.until(QString::fromUtf8(next));
        else
            EXPECT_EQ(screen.text(), before);
    }
}

TEST(ConsoleReports, ComeAnewAfterWhatChangesThem) {
    UserDefaults defaults;
    const auto model = make<AdminStatsViewModel>(defaults);
    Console screen{NavigationStack(AdminStatsReportDetailView{AdminStatsReportKind::tagless, model})};
    screen.until(u"In all: 2"_s);
    const QString row = u"#1 • loose-threads"_s;
    // The menu button is found by its place: near the right edge, at the height of the row. The
    // row has to be on the screen at that moment.
    const auto choose = [&](const char* entry) {
        screen.tap({350, screen.place(row).midY()});
        screen.tap(entry);
    };

    Console::sent({});
    choose("Unschedule");
    // The list has to be asked for again after a change that went well. Reading the request also
    // takes it out of the record, which is why the check after the refused change can expect to
    // find none.
    while (Console::sent(u"admin/stats/projects/tagless"_s).isNull())
        screen.wait(0.1);

    // A refused change has altered nothing, so the list is neither asked for again nor robbed of
    // its row; the reason is told in an alert.
    Catalogue::trouble(u"refuse=admin/projects/publishNow"_s);
    choose("Publish now");
    screen.closeAlert("forbidden: Not for you today.");
    EXPECT_TRUE(Console::sent(u"admin/stats/projects/tagless"_s).isNull());
    EXPECT_TRUE(screen.shows(row));

    // The screen of the project leaves it to this one to say how its changes went.
    choose("Open project");
    screen.until(u"Publish"_s);
    screen.tap("Publish now");
    screen.closeAlert("forbidden: Not for you today.");
    // The trouble is shared by all tests and would go on refusing in the next one.
    Catalogue::trouble();
}

TEST(ConsoleReports, GiveTheAnswerAsItCame) {
    UserDefaults defaults;
    const auto model = make<AdminStatsViewModel>(defaults);
    const auto actions = make<AdminStatsActionsViewModel>([] { return Task<>::sleep(0); });
    const auto report = std::make_shared<const AdminStatsReport>(TopQueries{{{.query = u"Wind"_s, .hitCount = 40}}});
    // The report has one query, but the search for nothing matches neither its words nor anything
    // else, so no row is left. The raw answer has to be whole all the same.
    const AdminStatsReportResult result{report, u"nothing"_s, SortMode::rank, true};
    Screen screen{List({Section(View(), {AdminStatsReportResultView(result, *model, actions)})})};
    EXPECT_TRUE(screen.shows("Nothing found"));
    screen.tap("Raw answer");
    // The tap puts the cursor into the text, so that the two shortcuts, select all and copy, go
    // there. The clipboard then holds the complete body, including what the search has hidden.
    screen.tap({100, 150});
    screen.shortcut('a');
    screen.shortcut('c');
    EXPECT_EQ(UIPasteboard::general().string(), rawReportBody(*report));
}

} // namespace
