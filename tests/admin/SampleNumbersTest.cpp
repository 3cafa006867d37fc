// What the sample backend tells about the use of the catalogue, against its table and its records.

#include "Vantile/admin/AdminProjectsAPI.h"
#include "Vantile/admin/AdminReviewsAPI.h"
#include "Vantile/admin/AdminStatsOperations.h"
#include "Vantile/admin/AdminStatsProject.h"
#include "Vantile/backend/AdminAPIProvider.h"
#include "Vantile/backend/AdminCredentials.h"
#include "platform/foundation/URLSession.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/SourceTree.h"
#include "tests/support/WaitFor.h"

#include <QFile>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

using Stats = AdminStatsAPI;
using Range = Stats::TimeRange;

// Runs the sample backend and compares its reports with sums taken straight from its table, then
// changes records through the API and checks that the reports follow. The fixture starts a backend
// for each test and builds a client from the address and key that the backend tells, so `backend`
// must be declared before `client`. Credentials are set for the whole process, which is why the
// destructor takes them back. `Line` picks rows of the table and `summed` adds up their days,
// giving the expected figures without asking the backend.
struct SampleNumbers : testing::Test {
    SampleNumbers() {
        AdminCredentials::provide([] { return AdminCredentials{u"local"_s, {}}; });
    }
    ~SampleNumbers() override { AdminCredentials::provide({}); }

    const BackendProcess backend;
    const APIClient client{clientConfiguration(QUrl(backend.setting(u"VANTILE_API_GE"_s)),
                                               [key = backend.setting(u"VANTILE_API_KEY"_s)] { return key; }),
                           URLSession::shared()};
};

// Describes which rows of the table to count. An empty `of` or `platform` means all of them, so
// the sum then runs over every project or platform.
struct Line {
    QStringView what, of, platform;

    bool fits(const QStringList& cells) const {
        // The kind of row is compared first, so a line of another kind is rejected before its
        // further cells are looked at. A matching line needs the columns up to the platform.
        return cells[0] == what && (of.isEmpty() || cells[1] == of) && (platform.isEmpty() || cells[3] == platform);
    }
};

// From one day to another; today is 0.
double summed(const Line& wanted, int from, int to) {
    QFile table(inSourceTree(u"tools/backend/data/numbers.tsv"_s));
    // An expectation and not an assertion, because gtest's ASSERT macros cannot be used in a
    // function that returns a value.
    EXPECT_TRUE(table.open(QIODevice::ReadOnly));
    double sum = 0;
    while (!table.atEnd()) {
        const QStringList cells = QString::fromUtf8(table.readLine()).trimmed().split(u'\t');
        // The first four cells describe the row and the days follow, today first: days 3 to 9 are
        // cells 7 to 13. A span that runs past the end of a row stops there, so days without a
        // column add nothing.
        for (int i = from; wanted.fits(cells) && i <= to && 4 + i < cells.size(); ++i)
            sum += cells[4 + i].toDouble();
    }
    return sum;
}

TEST_F(SampleNumbers, AreThoseOfTheTable) {
    const Date now = *dateFromISO8601(u"2026-05-09T06:00:00Z");
    // From 30 April to 6 May, both at six in the morning UTC. Counted back from 9 May, those are
    // days 9 to 3.
    const Stats::DateRange days{now.addingTimeInterval(-9 * 86400), now.addingTimeInterval(-3 * 86400)};
    const struct {
        Stats::Period period;
        Stats::Filter filter;
        // The days expected in the answer, counted back from today. The last case moves 370
        // minutes back, so 06:00 on 6 May becomes 23:50 on 5 May, and the span shifts from 3 to 9
        // to 4 to 10.
        int from, to;
        QStringView platform;
    } cases[]{
        {{Range::today}, {}, 0, 0, u""},
        {{Range::month}, {.platform = V2ProjectPlatform::android}, 0, 29, u"android"},
        {{Range::year}, {.paid = false}, 0, 364, u""},
        {{Range::custom, days}, {.platform = V2ProjectPlatform::ios}, 3, 9, u"ios"},
        {{Range::custom, days}, {.tzOffsetMinutes = -370}, 4, 10, u""}, // midnight lies between the two clocks
    };
    for (const auto& [period, filter, from, to, platform] : cases) {
        const auto summary = waitFor(Stats{client}.contentSummary({.period = period, .filter = filter}));
        EXPECT_EQ(summary.kpis.downloads.current, summed({u"downloads", {}, platform}, from, to));
        // The previous period is as long as the current one and ends right before it. For days 3
        // to 9 it is 10 to 16, and for 0 to 29 it is 30 to 59.
        EXPECT_EQ(summary.kpis.favorites.previous, summed({u"favorites", {}, platform}, to + 1, 2 * to - from + 1));
        EXPECT_EQ(summary.series.daily.size(), size_t(to - from + 1));
        // The series begins with its oldest day, which is day `to` in the table's backward count.
        EXPECT_EQ(summary.series.daily.front().downloads, summed({u"downloads", {}, platform}, to, to));
    }
    // The year above matches the full table with `paid` false, which leaves nothing to count as
    // paid.
    EXPECT_EQ(waitFor(Stats{client}.contentSummary({.filter = {.paid = true}})).kpis.downloads.current, 0);

    const auto top = waitFor(Stats{client}.topProjects({.period = {Range::week}, .limit = 3}));
    // Without this the loop would pass on an empty list.
    ASSERT_EQ(top.items.size(), 3u);
    for (const auto& item : top.items)
        EXPECT_EQ(item.downloads, summed({u"downloads", item.projectId, {}}, 0, 6));
    const auto query = waitFor(Stats{client}.topQueries({{}, 1})).items.at(0);
    // A thousand days reach past the end of the row, so this is the total of all its columns: the
    // hit count is not limited to a period.
    EXPECT_EQ(query.hitCount, summed({u"searches", query.query, {}}, 0, 1000));
}

TEST_F(SampleNumbers, FollowWhatIsDone) {
    // These ask the backend anew whenever they are called, so the same lambda serves before and
    // after a change.
    const auto inventory = [&] { return waitFor(Stats{client}.contentSummary({})).inventory; };
    const auto operations = [&] { return waitFor(Stats{client}.opsSummary({})); };
    const AdminProjectsAPI projects{client};

    // Has to be taken before publishing. The project is overdue in the sample data, so one call
    // moves both counts, in opposite directions.
    const auto before = inventory();
    waitFor(projects.publishNow(u"first-frost"_s));
    EXPECT_EQ(inventory().publishedProjects, before.publishedProjects + 1);
    EXPECT_EQ(inventory().overdueScheduledProjects, before.overdueScheduledProjects - 1);

    const auto failures = operations();
    waitFor(projects.retryUploads({u"6661ef776c1c89204baed33f"_s}));
    // The upload leaves the failed ones as soon as its retry is accepted.
    EXPECT_EQ(operations().uploads.failed, failures.uploads.failed - 1);
    waitFor(projects.reindex({u"v-gory"_s}));
    // Two failed tasks belong to this one project, and reindexing it clears both.
    EXPECT_EQ(operations().backgroundTasks.failed, failures.backgroundTasks.failed - 2);

    const auto downloads = [&] {
        return waitFor(Stats{client}.projectDetail({.projectId = u"osen"_s})).summary.downloadsInRange;
    };
    const double sofar = downloads();
    // Sending this rank update adds exactly one to the project's downloads, so the reports include
    // what happens while the backend runs and not just the table.
    waitFor(ProjectsAPI{client}.updateRank({u"osen"_s, u"kite"_s, false, u"de"_s}));
    EXPECT_EQ(downloads(), sofar + 1);
}

TEST_F(SampleNumbers, AStoreRefusesOneReplyOnce) {
    const std::vector<AdminReviewKey> keys{{u"vantile"_s, AdminReviewStore::rustore, u"9004388107"_s},
                                           {u"vantile"_s, AdminReviewStore::appstore, u"11858840016"_s}};
    // The same batch is sent each time, so a change in the outcome comes from what the backend
    // remembers.
    const auto send = [&] { return waitFor(AdminReviewsAPI{client}.sendResponseBatch({keys, u"ai_selected"_s, {}})); };
    const auto first = send();
    // A failure is reported per review: the App Store reply goes out although the other one is
    // refused.
    EXPECT_EQ(first.sent, 1);
    ASSERT_EQ(first.failed.size(), 1u);
    EXPECT_EQ(first.failed[0].reviewId, u"9004388107"_s);
    // Only the absence of failures is checked the second time, not how many replies count as sent.
    EXPECT_EQ(send().failed.size(), 0u);
}

} // namespace
