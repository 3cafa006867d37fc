/*
 * Builds the cards of the statistics screen out of summaries that were loaded beforehand. Each
 * card function takes one summary, or its daily series, turns the figures into short texts and
 * rows, and returns a finished View without asking the backend. Rows that stand for a project
 * carry a request for its detail, so the days and filters behind that request are settled while
 * the card is built. Lists without rows are left out, and links on the larger cards open the
 * longer reports on the same model.
 */
#include "Vantile/console/statistics/AdminStatsSections.h"

#include "Vantile/console/analytics/AdminProjectRows.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/reports/AdminStatsReportDetailView.h"
#include "platform/declarative/Charts.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/NumberTexts.h"

#include <algorithm>

namespace {

using Content = AdminStatsAPI::ContentSummaryResponse;
using Quality = AdminStatsAPI::QualitySummaryResponse;
using Search = AdminStatsAPI::SearchSummaryResponse;
using Lines = std::vector<ProjectRankedLine>;

QString text(const char* key, const std::vector<FormatArgument>& arguments) {
    return format(localized(QString::fromLatin1(key)), arguments);
}

// The first rows of a list, as they are told here.
template <class Item, class Build>
auto lines(const std::vector<Item>& items, std::size_t most, const Build& build) {
    // The call inside decltype is never run, so naming front() does no harm when the list is
    // empty. It merely gives the row type that build returns.
    std::vector<decltype(build(items.front()))> all;
    for (const Item& item : items) {
        // Tested before a row is added, so a limit of 0 gives no rows and a limit of items.size()
        // gives the whole list. With 8 items and a limit of 5, the sixth round ends the loop.
        if (all.size() == most) break;
        all.push_back(build(item));
    }
    return all;
}

// Takes the list builder as a plain function pointer, so that one helper serves ranked lists,
// project lists and samples. More is deduced both from the builder's parameters and from what is
// passed at the end, and the two must agree exactly: project lists get the actions there, the
// plain rankedList gets nothing. A title without rows below it is thus never shown.
template <class Line, class... More>
View unlessEmpty(View (*list)(const Words&, const std::vector<Line>&, const More&...), const char* title,
                 const std::vector<Line>& lines, const More&... more) {
    return when(!lines.empty(), [&] { return list(title, lines, more...); });
}

View reportLink(AdminStatsReportKind kind, const AdminStatsContext& s) {
    // Holds the model and not the whole state, since the report is built later, when the link is
    // followed. It is the same model as the dashboard's, so the report starts from the filters
    // that are set there.
    return NavigationLink(Text(title(kind)),
                          [kind, model = s->model] { return AdminStatsReportDetailView{kind, model}; });
}

// Below a card: reports that say more about it than the one at its head.
View moreReports(const std::vector<AdminStatsReportKind>& kinds, const AdminStatsContext& s) {
    Views links;
    for (const AdminStatsReportKind kind : kinds)
        links.push_back(reportLink(kind, s));
    return statsLinks(std::move(links));
}

// The title is a key that needs no arguments. Where a number belongs in the title, as with the
// touched days in searchCard(), metricTile() is called directly with the finished text.
View tile(const char* title, double count, const UIColor& tint) {
    return metricTile(title, compactText(count), tint);
}

} // namespace

View overviewCard(const Content& summary) {
    const auto& kpis = summary.kpis;
    // Downloads and favorites come with a comparison, which deltaText() turns into the line below
    // the number. Published and active projects are bare counts, so they get a fixed line instead.
    const auto kpi = [](const char* title, double value, const QString& subtitle, const UIColor& tint) {
        return AdminStatsKPITile{title, compactText(value), subtitle, tint};
    };
    return statsCard(
        {statsSectionHeader("admin.stats.workspace.overview.title", "admin.stats.workspace.overview.subtitle"),
         tileGrid({kpi("admin.stats.metric.downloads", kpis.downloads.current, deltaText(kpis.downloads),
                       AdminColor::blue()),
                   kpi("admin.stats.metric.favorites", kpis.favorites.current, deltaText(kpis.favorites),
                       AdminColor::pink()),
                   kpi("admin.stats.workspace.metric.published", kpis.publishedProjects,
                       localized("admin.stats.workspace.metric.inventory"), AdminColor::green()),
                   kpi("admin.stats.workspace.metric.active", kpis.activeProjects,
                       localized("admin.stats.workspace.metric.activeSubtitle"), AdminColor::teal())})});
}

View trendCard(const std::vector<AdminStatsAPI::OverviewResponse::DailyPoint>& days) {
    constexpr std::size_t mostDays = 30;
    // Both lines get one point from the same day in each round, so they have equal length and
    // share their dates.
    ChartLine downloads{localized("admin.stats.metric.downloads"), AdminColor::blue(), {}};
    ChartLine favorites{localized("admin.stats.metric.favorites"), AdminColor::pink(), {}};
    // Starts so that the last 30 entries are left: 45 days begin at index 15, 12 days begin at 0.
    // Taking the smaller of the two sizes first keeps the unsigned subtraction from wrapping
    // round. The entries are taken in the order they came and are not sorted here.
    for (std::size_t i = days.size() - std::min(days.size(), mostDays); i < days.size(); ++i) {
        downloads.points.emplace_back(days[i].date, days[i].downloads);
        favorites.points.emplace_back(days[i].date, days[i].favorites);
    }
    return statsCard({statsSectionHeader("admin.stats.workspace.trend.title", "admin.stats.workspace.trend.subtitle"),
                      LineChart({downloads, favorites})});
}

// Shows what the catalogue holds and which projects stand out. loadDashboard() asks for a few more
// top projects than are listed here; the report links lead to the longer lists.
View contentCard(const AdminStatsContext& s, const Content& summary) {
    const auto& inventory = summary.inventory;
    const auto& highlights = summary.highlights;
    // The days that the figures are about, whatever is chosen meanwhile.
    const AdminStatsAPI::TimeRangePayload& counted = summary.appliedFilters.timeRange;
    // The detail of a project opens with the days and the time zone offset of the summary, so its
    // numbers can be compared with the row that led there. The platform is taken from the model,
    // as it is chosen when the card is built.
    const auto request = [&](const QString& projectId) {
        return projectDetailRequest(projectId, periodOf(counted), counted.tzOffsetMinutes, s->model->platformFilter,
                                    inclusiveDayCount(counted.from, counted.to));
    };
    // The number at the side is the metric by which the backend ranked; downloads and favorites
    // both stand below it, whichever of them that was. The order is kept as it came.
    const Lines top = lines(highlights.topProjects, 5, [&](const AdminStatsAPI::TopProjectsResponse::Item& item) {
        return ProjectRankedLine{
            item.project, request(item.projectId), compactText(item.metric),
            text("admin.stats.detail.downloadsFavorites", {compactText(item.downloads), compactText(item.favorites)})};
    });
    // Here the growth is the main number. The recent count and the score, the latter with one
    // decimal, explain it in the line below.
    const Lines trending =
        lines(highlights.trendingProjects, 5, [&](const AdminStatsAPI::TrendingProjectsResponse::Item& item) {
            return ProjectRankedLine{
                item.project, request(item.projectId), text("admin.stats.detail.delta", {compactText(item.delta)}),
                text("admin.stats.detail.recentScore", {compactText(item.recent), decimalText(item.score, 1)})};
        });
    // A tag leads to no single project, so these are plain ranked lines without a request, and
    // their list takes no actions.
    const auto tags = lines(highlights.topTags, 6, [](const AdminStatsAPI::TopTagsResponse::Item& item) {
        return RankedLine{tagDisplayName(item), compactText(item.metric),
                          text("admin.stats.detail.projectsCount", {item.uniqueProjects})};
    });
    // A project without a publishing date still gets its row, with an empty text where the date
    // would be.
    const Lines latest = lines(highlights.latestPublished, 5, [&](const V2Project& project) {
        return ProjectRankedLine{project, request(project.id),
                                 project.publishedAt ? dateText(*project.publishedAt, DateStyle::Medium) : QString()};
    });
    // The link at the head opens the top projects, and the two at the foot open trending projects
    // and tags, so each ranking shown above has its full report within reach. The latest projects
    // have none.
    return statsCard(
        {statsSectionHeader("admin.stats.workspace.content.title", "admin.stats.workspace.content.subtitle",
                            reportLink(AdminStatsReportKind::topProjects, s)),
         tileGrid(
             {tile("admin.stats.workspace.content.total", inventory.totalProjects, AdminColor::indigo()),
              tile("admin.stats.workspace.content.new", inventory.newPublishedProjects, AdminColor::green()),
              tile("admin.stats.workspace.content.scheduled", inventory.scheduledProjects, AdminColor::orange()),
              tile("admin.stats.workspace.content.overdue", inventory.overdueScheduledProjects, AdminColor::red()),
              tile("admin.projects.paid", inventory.paidProjects, AdminColor::yellow()),
              tile("admin.projects.free", inventory.freeProjects, AdminColor::blue()),
              tile("admin.stats.workspace.content.withPreview", inventory.withPreviewProjects, AdminColor::mint()),
              tile("admin.stats.workspace.quality.noPreview", inventory.withoutPreviewProjects, AdminColor::gray())}),
         unlessEmpty(projectRankedList, "admin.stats.report.topProjects", top, s->actions),
         unlessEmpty(projectRankedList, "admin.stats.report.trendingProjects", trending, s->actions),
         unlessEmpty(rankedList, "admin.stats.report.topTags", tags),
         unlessEmpty(projectSampleList, "admin.stats.workspace.content.latestPublished", latest, s->actions),
         moreReports({AdminStatsReportKind::trendingProjects, AdminStatsReportKind::topTags}, s)});
}

// Shows how the search cache is used. None of its rows stands for a project, so the state is
// needed for nothing but the report links.
View searchCard(const AdminStatsContext& s, const Search& summary) {
    // Popular and recent queries have the same items and differ in the line below the query, so
    // that part is passed in as detail.
    const auto queries = [](const auto& items, const auto& detail) {
        return lines(items, 5, [&](const AdminStatsAPI::TopQueriesResponse::Item& item) {
            return RankedLine{item.query, compactText(item.hitCount), detail(item)};
        });
    };
    const auto popular = queries(summary.highlights.popular, [](const auto& item) { return item.modelName; });
    // A query that has no hit date says so in words, as an empty line would look like a row cut
    // short.
    const auto recent = queries(summary.highlights.recent, [](const auto& item) {
        return item.lastHitAt ? dateTimeText(*item.lastHitAt, DateStyle::Medium)
                              : localized("admin.stats.workspace.search.noHitDate");
    });
    // Passing the list's own size as the limit keeps each model that came. The request in
    // loadDashboard() already asks for 5 at most.
    const auto models =
        lines(summary.modelBreakdown, summary.modelBreakdown.size(), [](const Search::ModelBreakdownItem& item) {
            // Whatever comes, there is a whole number for it.
            const auto count = qint64(std::clamp(item.queries, -1e18, 1e18));
            return RankedLine{item.modelName, compactText(item.totalHits),
                              text("admin.stats.workspace.search.modelBreakdownRow", {count, item.dimension})};
        });
    // The three figures of the cache are asked to stand in three columns. The days in the third
    // title come from the summary's own window, so they fit the count even after another range is
    // chosen.
    return statsCard(
        {statsSectionHeader("admin.stats.workspace.search.title", "admin.stats.workspace.search.subtitle",
                            reportLink(AdminStatsReportKind::topQueries, s)),
         tileGrid({tile("admin.stats.workspace.search.cachedQueries", summary.cache.totalQueries, AdminColor::indigo()),
                   tile("admin.stats.workspace.search.totalHits", summary.cache.totalHits, AdminColor::blue()),
                   metricTile(text("admin.stats.workspace.search.touchedDays", {summary.window.recentDays}),
                              compactText(summary.cache.queriesTouchedRecently), AdminColor::mint())},
                  3),
         unlessEmpty(rankedList, "admin.stats.workspace.search.modelBreakdown", models),
         // Beside each other they would have no room for their words.
         unlessEmpty(rankedList, "admin.stats.mode.popular", popular),
         unlessEmpty(rankedList, "admin.stats.mode.recent", recent),
         moreReports({AdminStatsReportKind::similarQueries}, s)});
}

// Counts what is missing or neglected and lists a few examples of it. The rarely used projects and
// the other samples open their details with different days, which is why they build their requests
// separately.
View qualityCard(const AdminStatsContext& s, const Quality& summary) {
    const auto& counts = summary.counts;
    const Ref<AdminStatsViewModel> model = s->model;
    // Who is rarely used is shown in the days that were looked at.
    const qint64 days = std::max<qint64>(1, summary.rules.lowPerformers.windowDays.value_or(30));
    // The last day counts too, so one day fewer is subtracted: with 30 days and a summary of 30
    // June, 29 days back gives 1 June. The cap keeps the number within an int, at -36499 at the
    // lowest.
    const Date start =
        Calendar::current().adding(int(1 - std::min<qint64>(days, 36500)), Calendar::Unit::Day, summary.generatedAt);
    // Given as a custom range, so that these very days are asked for and not the range chosen in
    // the filter bar.
    const AdminStatsAPI::Period window{AdminStatsAPI::TimeRange::custom,
                                       AdminStatsAPI::DateRange{start, summary.generatedAt}};
    // Ranked by nothing but the order they came in. The days passed along are those of the rule,
    // matching the window above.
    const Lines attention =
        lines(summary.samples.lowPerformers, 4, [&](const AdminStatsAPI::LowPerformersResponse::Item& item) {
            return ProjectRankedLine{
                item.project,
                projectDetailRequest(item.projectId, window, tzOffsetMinutes(), model->platformFilter, days),
                compactText(item.downloads),
                text("admin.stats.workspace.quality.favorites", {compactText(item.favorites)})};
        });
    const auto samples = [&](const std::vector<V2Project>& projects) {
        return lines(projects, 3, [&](const V2Project& project) {
            // Missing previews and authors have nothing to do with a span of days, so these
            // details open with the period that is chosen now. It is read from the model while the
            // rows are built.
            const AdminStatsPeriod period = model->period();
            return ProjectRankedLine{project, projectDetailRequest(project.id, period.requested(), tzOffsetMinutes(),
                                                                   model->platformFilter, period.days())};
        });
    };
    // The head leads to the rarely used projects and the foot to those without tags. Tagless
    // projects are counted in a tile but have no sample list, so the link is the way to see them.
    return statsCard(
        {statsSectionHeader("admin.stats.workspace.quality.title", "admin.stats.workspace.quality.subtitle",
                            reportLink(AdminStatsReportKind::lowPerformers, s)),
         tileGrid({tile("admin.stats.report.lowPerformers", counts.lowPerformers, AdminColor::orange()),
                   tile("admin.stats.report.tagless", counts.tagless, AdminColor::pink()),
                   tile("admin.stats.workspace.quality.noPreview", counts.missingPreview, AdminColor::red())},
                  3),
         tileGrid(
             {tile("admin.stats.workspace.quality.noAuthor", counts.missingAuthor, AdminColor::purple()),
              tile("admin.stats.workspace.quality.overdueSchedule", counts.overdueScheduled, AdminColor::brown())}),
         unlessEmpty(projectRankedList, "admin.stats.workspace.quality.needsAttention", attention, s->actions),
         unlessEmpty(projectSampleList, "admin.stats.workspace.quality.noPreview",
                     samples(summary.samples.missingPreview), s->actions),
         unlessEmpty(projectSampleList, "admin.stats.workspace.quality.noAuthor",
                     samples(summary.samples.missingAuthor), s->actions),
         moreReports({AdminStatsReportKind::tagless}, s)});
}
