// What the statistics ask the backend, and what they make of the answers.

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/reports/AdminStatsRows.h"
#include "Vantile/console/statistics/AdminStatsViewModel.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

using Kind = AdminStatsReportKind;
using Sort = AdminStatsLocalSortMode;
using Stats = AdminStatsAPI;

// Somebody is signed in, in a place of whole and half hours.
struct ConsoleStatistics : testing::Test {
    const Console somebody{Text(QString())};
    // The offset there is 5 hours and 30 minutes, which is the 330 in the expected bodies. An
    // offset counted in whole hours would show at once.
    const LocaleOverride india{u"en_IN"_s, u"Asia/Kolkata"_s};
    // Stands before the model, because members are built in this order and the model reads its
    // settings from here. A second model made from the same defaults plays the next start of the
    // app.
    UserDefaults defaults;
    const Ref<AdminStatsViewModel> model = make<AdminStatsViewModel>(defaults);

    // The record is shared by all tests, so what an earlier one has sent is dropped first. The
    // trouble is taken back afterwards, even when a test has ended early with a failed assertion.
    void SetUp() override { Console::sent({}); }
    void TearDown() override { Catalogue::trouble(); }

    // Sets each filter to something other than its default, and some to values that cannot go out
    // as they are: the start lies after the end, the limit is above the highest one, and the words
    // have blanks around them. The bodies and stored values show what becomes of these.
    void chooseEverything() {
        model->timeRange = Stats::TimeRange::custom;
        model->dateFrom = *dateFromISO8601(u"2026-05-04T09:00:00Z");
        model->dateTo = *dateFromISO8601(u"2026-05-01T10:00:00Z");
        model->platformFilter = AdminPlatformFilter::ios;
        model->paidFilter = AdminStatsPaidFilter::free;
        model->includeTest = true;
        model->metric = Stats::Metric::favorites;
        model->limit = 350;
        model->topQueriesMode = Stats::TopQueriesMode::recent;
        model->similarQueryText = u" quiet\n"_s;
    }
};

TEST_F(ConsoleStatistics, AskForWhatIsChosen) {
    waitFor(model->loadDashboard());
    EXPECT_FALSE(model->errorMessage.get());
    EXPECT_TRUE(model->contentSummary.get() && model->searchSummary.get());
    EXPECT_TRUE(model->qualitySummary.get() && model->opsSummary.get());
    // With no platform chosen there is no platform in the body, not a word for all of them. The
    // default period of a week gives the 7 recent days.
    EXPECT_EQ(Console::sentText(u"admin/stats/ops/summary"_s),
              uR"({"limit":6,"projectType":"template","recentDays":7})");

    chooseEverything();
    // The two dates go out in their right order, the earlier one first. They lie 71 hours apart,
    // which counts as 3 recent days. Not each summary takes each filter: the one on searches gets
    // no platform, no dates and no offset, and free becomes paid = false where it is used.
    const std::pair<const char*, const char*> summaries[] = {
        {"content", R"({"dateRange":{"from":"2026-05-01T10:00:00Z","to":"2026-05-04T09:00:00Z"},"includeTest":true,)"
                    R"("paid":false,"platform":"ios","projectType":"template","recentDays":3,"tagLimit":6,)"
                    R"("timeRange":"custom","topLimit":8,"trendingLimit":6,"tzOffsetMinutes":330})"},
        {"search", R"({"modelLimit":5,"popularLimit":8,"recentDays":3,"recentLimit":8})"},
        {"quality", R"({"includeTest":true,"paid":false,"platform":"ios","projectType":"template","qualityRules":)"
                    R"({"lowPerformers":{"maxDownloads":5,"maxFavorites":1,"minAgeDays":30,"windowDays":30},)"
                    R"("tagless":{"minAgeDays":7}},"sampleLimit":5,"tzOffsetMinutes":330})"},
        {"ops", R"({"limit":6,"platform":"ios","projectType":"template","recentDays":3})"},
    };
    for (const auto& [name, body] : summaries) {
        waitFor(model->loadDashboard());
        EXPECT_EQ(Console::sentText(u"admin/stats/%1/summary"_s.arg(QLatin1StringView(name))), QString::fromUtf8(body));
    }

    // The limit of 350 is cut to 200 in each body. The dates go to the top lists alone; the
    // trending list does without them, the two reports on queries take none of the filters, and
    // the tagless one has neither metric nor offset.
    const std::tuple<Kind, const char*, const char*> reports[] = {
        {Kind::topProjects, "projects/top",
         R"({"dateRange":{"from":"2026-05-01T10:00:00Z","to":"2026-05-04T09:00:00Z"},"includeTest":true,"limit":200,)"
         R"("metric":"favorites","paid":false,"platform":"ios","projectType":"template","timeRange":"custom",)"
         R"("tzOffsetMinutes":330})"},
        {Kind::trendingProjects, "projects/trending",
         R"({"includeTest":true,"limit":200,"metric":"favorites","paid":false,"platform":"ios",)"
         R"("projectType":"template","tzOffsetMinutes":330})"},
        {Kind::topTags, "tags/top",
         R"({"dateRange":{"from":"2026-05-01T10:00:00Z","to":"2026-05-04T09:00:00Z"},"includeTest":true,"limit":200,)"
         R"("metric":"favorites","paid":false,"platform":"ios","projectType":"template","timeRange":"custom",)"
         R"("tzOffsetMinutes":330})"},
        {Kind::topQueries, "search/topQueries", R"({"limit":200,"mode":"recent"})"},
        {Kind::similarQueries, "search/similarQueries", R"({"limit":200,"query":"quiet"})"},
        {Kind::lowPerformers, "projects/lowPerformers",
         R"({"includeTest":true,"limit":200,"maxDownloads":5,"maxFavorites":1,"minAgeDays":30,"offset":0,)"
         R"("paid":false,"platform":"ios","projectType":"template","tzOffsetMinutes":330,"windowDays":30})"},
        {Kind::tagless, "projects/tagless",
         R"({"includeTest":true,"limit":200,"minAgeDays":7,"offset":0,"paid":false,"platform":"ios",)"
         R"("projectType":"template"})"},
    };
    for (const auto& [kind, path, body] : reports) {
        waitFor(model->loadReport(kind));
        EXPECT_EQ(Console::sentText(u"admin/stats/"_s + QLatin1StringView(path)), QString::fromUtf8(body));
        // Stops here if there is no report, because the next lines look into it. Its kind is told
        // from the answer itself and has to agree with what was asked for.
        ASSERT_TRUE(model->report.get());
        EXPECT_EQ(kindOf(*model->report.get()), kind);
        EXPECT_TRUE(rawReportBody(*model->report.get()).contains(u"\"items\" : ["_s)) << path;
        EXPECT_EQ(model->lastReportKind.get(), kind);
    }

    // Blanks count as no words. The model says so by itself and sends nothing; the request of the
    // loop above has been read already, so a new one would be noticed.
    model->similarQueryText = u" \n"_s;
    waitFor(model->loadReport(Kind::similarQueries));
    EXPECT_EQ(model->errorMessage.get(), u"Write the words to compare first."_s);
    EXPECT_TRUE(Console::sent(u"admin/stats/search/similarQueries"_s).isNull());
}

TEST_F(ConsoleStatistics, KeepWhatIsChosenForTheNextStart) {
    chooseEverything();
    // Nobody has called for saving: each setting is stored as it is made, so the second model
    // finds them all.
    auto later = make<AdminStatsViewModel>(defaults);
    // The key joins the filters in a fixed order and ends with the two dates in seconds, again the
    // earlier one first. A change in one of them gives another key. The metric and the limit are
    // not part of it.
    EXPECT_EQ(later->dashboardReloadKey(), u"template|custom|ios|1|free|1777629600|1777885200"_s);
    EXPECT_EQ(later->metric, Stats::Metric::favorites);
    EXPECT_EQ(later->limit, 200);
    EXPECT_EQ(later->topQueriesMode, Stats::TopQueriesMode::recent);
    // The words are stored as typed, blanks included. They are trimmed when they are sent and not
    // before.
    EXPECT_EQ(later->similarQueryText, u" quiet\n"_s);

    // The reset concerns the filters of the dashboard, so the metric stays. The dates at the end
    // of the key are left out of the comparison.
    later->resetDashboardFilters();
    EXPECT_TRUE(later->dashboardReloadKey().startsWith(u"template|week|all|0|all|"_s));
    EXPECT_EQ(later->metric, Stats::Metric::favorites);

    // Stored values may make no sense. An unfamiliar range falls back to the week, a limit of 0 is
    // raised to 1, and a number in place of the name of a metric gives downloads.
    defaults.set(u"quarter"_s, u"templates.adminStats.timeRange"_s);
    defaults.set(0, u"templates.adminStats.limit"_s);
    defaults.set(7, u"templates.adminStats.metric"_s);
    later = make<AdminStatsViewModel>(defaults);
    EXPECT_EQ(later->timeRange, Stats::TimeRange::week);
    EXPECT_EQ(later->limit, 1);
    EXPECT_EQ(later->metric, Stats::Metric::downloads);
}

TEST_F(ConsoleStatistics, ComeTogetherOrNotAtAll) {
    waitFor(model->loadDashboard());
    // The answer of the first load is kept for comparison. In the second load one of four requests
    // is refused, and the others must not be shown beside the old one: either all four summaries
    // change or none does.
    const auto before = model->contentSummary.get();
    Catalogue::trouble(u"refuse=admin/stats/search/summary"_s);
    waitFor(model->loadDashboard());
    EXPECT_EQ(model->errorMessage.get(), u"forbidden: Not for you today."_s);
    EXPECT_TRUE(model->contentSummary.get() == before);
    EXPECT_FALSE(model->isDashboardLoading);
}

TEST_F(ConsoleStatistics, FollowTheNewestFilters) {
    const auto start = [&](auto load) { return Task<>::start(load); };
    Catalogue::trouble(u"slow=admin/stats/content/summary"_s);
    const TaskHandle first = start([&] { return model->loadDashboard(); });
    // Waits until the first load is really under way. If it were cancelled before it had begun,
    // there would be no late answer to guard against.
    EXPECT_TRUE(runUntil([&] { return model->isDashboardLoading.get(); }));
    model->timeRange = Stats::TimeRange::month;
    first.cancel();
    waitFor(model->loadDashboard());
    EXPECT_FALSE(model->errorMessage.get()) << "nobody wants to hear of the first";
    // The answer names the filters that it was made for, so this tells whose answer is shown: the
    // month belongs to the second load, the week to the first.
    EXPECT_EQ(model->contentSummary->appliedFilters.timeRange.mode, Stats::TimeRange::month);
    EXPECT_FALSE(model->isDashboardLoading);

    // Whoever leaves is told nothing.
    const TaskHandle left = start([&] { return model->loadDashboard(); });
    // The backend is still slow, so this load too is cancelled in the middle. The sign for loading
    // has to go out even then, or it would turn for ever, and the cancelling is not told as an
    // error.
    EXPECT_TRUE(runUntil([&] { return model->isDashboardLoading.get(); }));
    left.cancel();
    EXPECT_TRUE(runUntil([&] { return !model->isDashboardLoading; }));
    EXPECT_FALSE(model->errorMessage.get());
}

TEST_F(ConsoleStatistics, BringTheNextPageOfTheRowsInSight) {
    // Reading the rows also checks the kind: std::get throws if another report has taken the place
    // of this one. The test relies on it after the failed load of the tags.
    const auto ids = [&] {
        QStringList all;
        for (const auto& item : std::get<Stats::LowPerformersResponse>(*model->report.get()).items)
            all << item.projectId;
        return all;
    };
    // One row to a page, so that the first page cannot be the whole list and a second one has to
    // be fetched.
    model->limit = 1;
    waitFor(model->loadReport(Kind::lowPerformers));
    const QStringList firstPage = ids();
    ASSERT_EQ(firstPage.size(), 1);
    ASSERT_TRUE(model->canLoadMore(Kind::lowPerformers));
    // More can be had only for the report in sight. The tagless one has pages as well, but none of
    // its rows are here to go on from.
    EXPECT_FALSE(model->canLoadMore(Kind::tagless));
    waitFor(model->loadMore(Kind::lowPerformers));
    // The new rows are put behind the old ones. The offset of 1 is the number of rows loaded so
    // far, not the number of the page.
    EXPECT_EQ(ids().first(1), firstPage);
    EXPECT_EQ(model->pagingState(Kind::lowPerformers)->loaded, ids().size());
    EXPECT_EQ(Console::sent(u"admin/stats/projects/lowPerformers"_s)["offset"], Value(1));

    // What fails changes nothing; nor does a look at what is there.
    const QStringList shown = ids();
    Catalogue::trouble(u"refuse=admin/stats/tags/top"_s);
    waitFor(model->loadReport(Kind::topTags));
    Catalogue::trouble();
    EXPECT_EQ(ids(), shown);
    Console::sent({});
    // The same report with the same filters is in sight already, so opening it asks for nothing.
    // Loading it, as below, asks each time.
    waitFor(model->openReport(Kind::lowPerformers));
    EXPECT_TRUE(Console::sent(u"admin/stats/projects/lowPerformers"_s).isNull());

    // Other filters have other rows.
    waitFor(model->loadReport(Kind::lowPerformers));
    // The rows in sight were found without test projects, so an offset into them would mean
    // nothing now. Asking for more has to begin again at 0 and to replace the rows, which leaves
    // one and not two.
    model->includeTest = true;
    ASSERT_TRUE(model->canLoadMore(Kind::lowPerformers));
    waitFor(model->loadMore(Kind::lowPerformers));
    EXPECT_EQ(Console::sent(u"admin/stats/projects/lowPerformers"_s)["offset"], Value(0));
    EXPECT_EQ(ids().size(), 1);
}

TEST_F(ConsoleStatistics, ShowTheReportThatWasOpenedLast) {
    waitFor(model->openReport(Kind::topTags));
    Catalogue::trouble(u"slow=admin/stats/projects/lowPerformers"_s);
    const TaskHandle left = Task<>::start([&] { return model->openReport(Kind::lowPerformers); });
    // The slow report has to be under way before the other one is opened again. That one is still
    // in sight, so opening it has nothing to fetch, but it must keep the late answer from taking
    // its place.
    EXPECT_TRUE(runUntil([&] { return model->isLoading.get(); }));
    waitFor(model->openReport(Kind::topTags));
    EXPECT_TRUE(runUntil([&] { return !model->isLoading; }));
    EXPECT_EQ(kindOf(*model->report.get()), Kind::topTags);

    // Nor does it go for what was done to the rows of another one.
    waitFor(model->reloadReport(Kind::lowPerformers));
    EXPECT_EQ(kindOf(*model->report.get()), Kind::topTags);
}

TEST(ConsoleStatisticsRows, AreFoundAndSorted) {
    // The order of names depends on the language, so it is fixed here.
    const LocaleOverride english(u"en_US"_s);
    // Two queries have 5 hits each, to show how a tie is settled: by name, and in the same
    // direction for rising and falling values. So apron 10 stands before Birthday both times.
    std::vector<Stats::TopQueriesResponse::Item> queries{
        {.query = u"Birthday"_s, .hitCount = 5, .modelName = u"clip-large"_s},
        {.query = u"apron 10"_s, .hitCount = 5, .modelName = u"small"_s},
        {.query = u"apron 9"_s, .hitCount = 9, .modelName = u"small"_s},
        {.query = u"Café"_s, .hitCount = 1, .modelName = u"small"_s},
    };
    const auto names = [&](const char* search, Sort sort) {
        QStringList all;
        for (const auto& item : localTopQueryRows(queries, QString::fromUtf8(search), sort).rows)
            all << item.query;
        return all.join(u", "_s);
    };
    // Digits are compared one by one, which puts apron 10 before apron 9. The search looks at the
    // model too, so LARGE finds Birthday. Blanks inside it count: two of them find nothing. An
    // accent written as a separate sign matches the joined letter, but a plain e does not.
    const std::tuple<const char*, Sort, const char*> cases[] = {
        {" \n", Sort::rank, "Birthday, apron 10, apron 9, Café"},
        {"", Sort::valueDesc, "apron 9, apron 10, Birthday, Café"},
        {"", Sort::valueAsc, "Café, apron 10, Birthday, apron 9"},
        {"", Sort::alphabetical, "apron 10, apron 9, Birthday, Café"},
        {" LARGE", Sort::rank, "Birthday"},
        {"apron  9", Sort::rank, ""},
        {"cafe\u0301", Sort::rank, "Café"},
        {"cafe", Sort::rank, ""},
    };
    for (const auto& [search, sort, expected] : cases)
        EXPECT_EQ(names(search, sort), QString::fromUtf8(expected)) << search;
    // The sum covers the rows that the search has left: 5 + 9 = 14, without the other two.
    EXPECT_EQ(localTopQueryRows(queries, u"apron"_s, Sort::rank).hits, 14);

    // The 12 is found once in an id and once in a name. The tag with an empty name is treated like
    // one without any and can be found as Tag 8.
    const std::vector<Stats::TopTagsResponse::Item> tags{
        {.tagId = 123, .metric = 4, .uniqueProjects = 2},
        {.tagId = 7, .metric = 3, .uniqueProjects = 1, .tag = readJSON(R"({"name": "Top 12"})")},
        {.tagId = 8, .metric = 1, .uniqueProjects = 1, .tag = readJSON(R"({"name": ""})")},
    };
    const auto found = localTopTagRows(tags, u"12"_s, Sort::valueAsc);
    ASSERT_EQ(found.rows.size(), 2u);
    EXPECT_EQ(found.rows[0].tagId, 7);
    // Added up over the two rows found, 2 + 1; the third tag is not counted.
    EXPECT_EQ(found.uniqueProjects, 3);
    EXPECT_EQ(localTopTagRows(tags, u"tag 8"_s, Sort::rank).rows.size(), 1u);

    // The date of publishing counts here, or else that of creation, and a project with neither
    // goes to the end. One of the three has a picture, hence the single preview.
    const std::vector<V2Project> projects{
        {.id = u"undated"_s, .projectType = V2ProjectType::calendar},
        {.id = u"old"_s, .imageUrl = u"old.png"_s, .createdAt = Date::since1970(1)},
        {.id = u"new"_s, .publishedAt = Date::since1970(2), .author = u"Anna"_s},
    };
    const auto newest = localTaglessRows(projects, {}, Sort::valueDesc);
    EXPECT_EQ(newest.rows.front().id, u"new"_s);
    EXPECT_EQ(newest.rows.back().id, u"undated"_s);
    EXPECT_EQ(newest.withPreview, 1);
    // The kind of project can be searched for as well, by a part of its name and in any mixture of
    // capitals.
    EXPECT_EQ(localTaglessRows(projects, u"calEND"_s, Sort::rank).rows.size(), 1u);

    const std::vector<Stats::SimilarQueriesResponse::Item> similar{{.query = u"a"_s, .score = 0.5},
                                                                   {.query = u"b"_s, .score = 1}};
    // The average is (0.5 + 1) / 2. When the search leaves no rows, the best similarity is 0, so
    // the figure has a value even for an empty list.
    EXPECT_EQ(localSimilarQueryRows(similar, {}, Sort::rank).averageScore, 0.75);
    EXPECT_EQ(localSimilarQueryRows(similar, u"c"_s, Sort::rank).bestScore, 0);
}

} // namespace
