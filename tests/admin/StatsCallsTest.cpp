// What the console asks about the use of the catalogue, and what it makes of the replies.

#include "Vantile/admin/AdminStatsProject.h"
#include "tests/admin/Calls.h"

using namespace Qt::StringLiterals;

namespace {

using Stats = AdminStatsAPI;
using Metric = Stats::Metric;
using TimeRange = Stats::TimeRange;
using Type = V2ProjectType;
using Platform = V2ProjectPlatform;

// Checks the request bodies of the statistics calls, in the same table form as the project calls:
// endpoint, call, expected JSON. The requests group some settings in a period and a filter, but
// the backend gets their members side by side at the top level. Unset members are left out, apart
// from the metric, which falls back to downloads where a report has one. The two dates here serve
// the row that asks for a custom range.
const Stats::DateRange days{*dateFromISO8601(u"2026-05-01T00:00:00Z"), *dateFromISO8601(u"2026-05-09T00:00:00Z")};

// Requests written without member names depend on the order of declaration, so a reordered struct
// would show up here as values under wrong names. An empty search text is still sent as "", since
// it is a value and not an unset member.
TEST(AdminCalls, Reports) {
    check({
        {"admin/stats/projects/top",
         [](const APIClient& c) {
             // A named range such as the week goes alone: no dates and no clock offset are added
             // when none are given.
             return written(Stats{c}.topProjects({.metric = Metric::favorites, .period = {TimeRange::week}}));
         },
         R"({"metric": "favorites", "timeRange": "week"})"},
        {"admin/stats/projects/top",
         [](const APIClient& c) {
             // The custom range is the one that brings its dates along, as a nested "dateRange".
             // No metric is set, yet "downloads" is sent. The offset is in minutes and may be
             // negative: -210 is three and a half hours behind UTC. Both false flags are sent,
             // because leaving them out would mean no filter.
             return written(Stats{c}.topProjects({.period = {TimeRange::custom, days},
                                                  .filter = {-210, Type::template_, Platform::ios, false, false},
                                                  .lang = u"en"_s,
                                                  .limit = 20}));
         },
         R"({"metric": "downloads", "timeRange": "custom", "tzOffsetMinutes": -210, "projectType": "template",
             "dateRange": {"from": "2026-05-01T00:00:00Z", "to": "2026-05-09T00:00:00Z"}, "platform": "ios",
             "lang": "en", "includeTest": false, "paid": false, "limit": 20})"},
        {"admin/stats/projects/trending",
         [](const APIClient& c) {
             // This report has no time range; its period is given in days by `windowDays` and
             // `newSinceDays`. The filter is the same type as above and is spread into the body in
             // the same way.
             return written(Stats{c}.trendingProjects({.filter = {345, Type::template_, Platform::android, true, true},
                                                       .lang = u"ru"_s,
                                                       .newSinceDays = 60,
                                                       .windowDays = 7,
                                                       .minRecent = 10,
                                                       .limit = 6}));
         },
         R"({"metric": "downloads", "tzOffsetMinutes": 345, "projectType": "template", "platform": "android",
             "lang": "ru", "includeTest": true, "paid": true, "newSinceDays": 60, "windowDays": 7, "minRecent": 10,
             "limit": 6})"},
        {"admin/stats/tags/top",
         [](const APIClient& c) {
             // An empty list of excluded tags differs from no list: it is sent as []. An offset of
             // 0, meaning UTC, is likewise sent and not taken for unset.
             return written(Stats{c}.topTags({.period = {TimeRange::month},
                                              .filter = {.tzOffsetMinutes = 0},
                                              .excludeTagIds = std::vector<qint64>(),
                                              .limit = 9}));
         },
         R"({"metric": "downloads", "timeRange": "month", "tzOffsetMinutes": 0, "excludeTagIds": [], "limit": 9})"},
        {"admin/stats/projects/lowPerformers",
         [](const APIClient& c) {
             // A limit of 0 favorites is a real condition, asking for projects with none, so it
             // must reach the backend just as the offset of 0 does.
             return written(Stats{c}.lowPerformers({.minAgeDays = 14,
                                                    .windowDays = 30,
                                                    .maxDownloads = 10,
                                                    .maxFavorites = 0,
                                                    .limit = 20,
                                                    .offset = 0}));
         },
         R"({"minAgeDays": 14, "windowDays": 30, "maxDownloads": 10, "maxFavorites": 0, "limit": 20, "offset": 0})"},
        {"admin/stats/projects/tagless", [](const APIClient& c) { return written(Stats{c}.tagless({})); }, "{}"},
        {"admin/stats/projects/tagless",
         [](const APIClient& c) {
             // Here the project type, platform and flags belong to the request itself and not to a
             // filter. The row before this sets none of them and expects an empty object, so this
             // request has no defaults that are sent.
             return written(Stats{c}.tagless({.projectType = Type::template_,
                                              .platform = Platform::ios,
                                              .includeTest = true,
                                              .paid = false,
                                              .minAgeDays = 3,
                                              .limit = 1,
                                              .offset = 1}));
         },
         R"({"projectType": "template", "platform": "ios", "includeTest": true, "paid": false, "minAgeDays": 3,
             "limit": 1, "offset": 1})"},
        {"admin/stats/search/topQueries",
         [](const APIClient& c) { return written(Stats{c}.topQueries({Stats::TopQueriesMode::recent, 8})); },
         R"({"mode": "recent", "limit": 8})"},
        {"admin/stats/search/similarQueries",
         [](const APIClient& c) { return written(Stats{c}.similarQueries({u""_s, 5, 500})); },
         R"({"query": "", "limit": 5, "maxCandidates": 500})"},
    });
}

// The search and operations summaries are filled by position. For operations the order is type,
// platform, days, limit, so 30 has to land in "recentDays" and 6 in "limit".
TEST(AdminCalls, Summaries) {
    check({
        {"admin/stats/content/summary",
         [](const APIClient& c) {
             // The filter holds a single false here, and that alone must appear: its other
             // members, such as the offset and the platform, stay out of the body.
             return written(Stats{c}.contentSummary({.period = {TimeRange::year},
                                                     .filter = {.includeTest = false},
                                                     .topLimit = 8,
                                                     .trendingLimit = 6,
                                                     .tagLimit = 6,
                                                     .recentDays = 365}));
         },
         R"({"timeRange": "year", "includeTest": false, "topLimit": 8, "trendingLimit": 6, "tagLimit": 6,
             "recentDays": 365})"},
        {"admin/stats/quality/summary",
         [](const APIClient& c) {
             // Unlike a period or a filter, the quality rules remain nested in the body. Only the
             // rule that is set appears, and within it only the member that is set, so the rest of
             // the rules are left unsaid.
             return written(Stats{c}.qualitySummary(
                 {.sampleLimit = 5,
                  .qualityRules = Stats::OverviewRequest::QualityRules{
                      .tagless = Stats::OverviewRequest::QualityRules::Tagless{.minAgeDays = 7}}}));
         },
         R"({"sampleLimit": 5, "qualityRules": {"tagless": {"minAgeDays": 7}}})"},
        {"admin/stats/search/summary",
         [](const APIClient& c) { return written(Stats{c}.searchSummary({8, 8, 5, 30})); },
         R"({"popularLimit": 8, "recentLimit": 8, "modelLimit": 5, "recentDays": 30})"},
        {"admin/stats/ops/summary",
         [](const APIClient& c) { return written(Stats{c}.opsSummary({Type::template_, Platform::ios, 30, 6})); },
         R"({"projectType": "template", "platform": "ios", "recentDays": 30, "limit": 6})"},
        {"admin/stats/projects/detail",
         [](const APIClient& c) {
             // The detail request takes the clock offset and platform directly, with no filter
             // between, but the body has the same flat shape as the other reports. The period is
             // still a group of its own and becomes "timeRange".
             return written(Stats{c}.projectDetail({.projectId = u"friday"_s,
                                                    .period = {TimeRange::month},
                                                    .tzOffsetMinutes = 60,
                                                    .platform = Platform::ios,
                                                    .recentActivityDays = 30,
                                                    .relatedLimit = 20}));
         },
         R"({"projectId": "friday", "timeRange": "month", "tzOffsetMinutes": 60, "platform": "ios",
             "recentActivityDays": 30, "relatedLimit": 20})"},
    });
}

} // namespace
