/*
 * Turns a backend report into what its screen shows: summary figures, chart bars, rows and lines
 * about the report itself. `contentsOf` visits the variant with `Reader`, whose overloads let a
 * `local...Rows` function apply search and sort order and work out the figures, then build the
 * bars and finally the rows. Rows are made later, through `RankedRows`, so their closures hold
 * copies, while `Reader` itself only borrows. `MetaLines` is a second visitor over the same
 * variant. `makeProjectDetailRequest` prepares the request that project rows complete with their
 * id.
 */
#include "Vantile/console/reports/AdminStatsReportContents.h"

#include "Vantile/console/numbers/AdminStatsParts.h"
#include "Vantile/console/tags/AdminTagsView.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/foundation/Text.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

using Contents = AdminStatsReportContents;

// Limits the chart only: the rows below it still show what the search leaves.
constexpr std::size_t mostBars = 8;

QString text(const char* key, const std::vector<FormatArgument>& arguments) {
    return format(localized(QString::fromUtf8(key)), arguments);
}

StatsSummaryMetric figure(const char* title, double value, const UIColor& tint) {
    return {localized(QString::fromLatin1(title)), formattedNumber(value), tint};
}

QString counts(double downloads, double favorites) {
    return text("admin.stats.detail.downloadsFavorites", {formattedNumber(downloads), formattedNumber(favorites)});
}

// Up to eight characters stay whole. Longer ids keep six and an ellipsis, so "abcdefgh" is
// unchanged and "abcdefghi" becomes "abcdef…".
QString shortId(const QString& id) {
    const QStringList letters = characters(id);
    return letters.size() < 9 ? id : letters.first(6).join(QString()) + u'…';
}

// `entry` gives label, value and detail of an item, and the rank is put in front here. Ranks count
// positions in the list as it is now searched and sorted, so they can differ from the order in
// which the backend sent the items.
template <class Item, class Entry>
std::vector<StatsBarEntry> bars(const std::vector<Item>& items, Entry entry) {
    std::vector<StatsBarEntry> all;
    for (const Item& item : items) {
        if (all.size() == mostBars) break;
        StatsBarEntry bar = entry(item);
        // The size is read before the push, so the first bar gets "#1 ". The rank also keeps
        // labels apart when two ids are shortened to the same text. The label is added after
        // `arg`, so a "%1" inside a tag or query stays as it is.
        bar.label = u"#%1 "_s.arg(all.size() + 1) + bar.label;
        all.push_back(std::move(bar));
    }
    return all;
}

// `build` makes the row of an item once it comes near the part in sight.
template <class Item, class Build>
class RankedRows final : public ListEntries {
public:
    RankedRows(std::vector<Item> items, Build builder)
        : items(std::move(items))
        , builder(std::move(builder)) {}
    // `index` counts from zero and must be below the size of `items`, as nothing checks it here.
    // The item is lent to the builder for this call, so whatever the row keeps for later has to be
    // copied.
    View build(std::size_t index) const override { return builder(index, items[index]); }

    // Public because `rows` reads the keys from here once the vector has been moved in. Being
    // const, it keeps matching the ids that were taken from it.
    const std::vector<Item> items;

private:
    const Build builder;
};

// `key` is a pointer to the member that identifies an item, which is why it goes through
// `std::invoke`. With no items the result is a default `View`, by which
// `AdminStatsReportContents::rows` says that nothing is left.
template <class Item, class Key, class Build>
View rows(std::vector<Item> items, Key key, Build build) {
    if (items.empty()) return {};
    auto entries = std::make_unique<RankedRows<Item, Build>>(std::move(items), std::move(build));
    // The parameter `items` has been moved from by now, so the loop must run over the vector
    // inside `entries`. It adds one id for each item in the same order, so that position `i` means
    // the same row in `ids` and in `build`.
    for (const Item& item : entries->items)
        entries->ids.push_back(std::invoke(key, item));
    return ForEach(std::move(entries));
}

// "#1 • sunset", by which the rows of tags and searches begin.
View rankedText(std::size_t index, const QString& name, const QStringList& lines) {
    // Index 0 is shown as rank 1. The name goes in as an argument and not as part of the pattern,
    // so percent signs in a search text do no harm to the format.
    Views texts{Text(text("#%lld • %@", {index + 1, name})).font(UIFont::system(15, UIFontWeight::medium))};
    // Only the title is in `texts` when the first line is added, so that line gets `Caption` and
    // later ones the `Caption2` font. For a tag, the metric line is `Caption` and the line with
    // its projects `Caption2`.
    for (const QString& line : lines)
        texts.push_back(Text(line).font(texts.size() == 1 ? Caption : Caption2).foreground(AdminColor::gray()));
    return VStack(Leading, 4, std::move(texts)).fillWidth(Leading);
}

// By which the list of tags finds this one.
QString tagSearchQuery(const AdminStatsAPI::TopTagsResponse::Item& item) {
    // The identifier is tried before the name, and the first that isn't empty wins. If neither has
    // text, the id is searched for instead: tag 42 gives "42".
    for (const char* const member : {"identifier", "name"}) {
        const QString text = item.tag.value_or(JSONValue())[member].text().value_or(QString());
        if (!text.isEmpty()) return text.trimmed();
    }
    return QString::number(item.tagId);
}

// Both closures may run long after this call, so they hold the search text and the id by value
// instead of a reference to `item`. The link opens the tag list already narrowed to this tag.
View tagRankRow(std::size_t index, const AdminStatsAPI::TopTagsResponse::Item& item) {
    const View label = rankedText(
        index, tagDisplayName(item),
        {text("admin.stats.reportDetail.metricDownloadsFavorites",
              {formattedNumber(item.metric), formattedNumber(item.downloads), formattedNumber(item.favorites)}),
         text("admin.stats.reportDetail.projects", {item.uniqueProjects})});
    return NavigationLink(label, [query = tagSearchQuery(item)] { return AdminTagsView{query}; })
        .contextMenu(
            [id = item.tagId] { return Views{copyButton("admin.stats.action.copyTagId", QString::number(id))}; });
}

// The menu copies the query alone, without the rank that `rankedText` puts before it. It holds its
// own `QString`, as it can be opened after this function has returned.
View queryRankRow(std::size_t index, const QString& query, const QString& line) {
    return rankedText(index, query, {line}).contextMenu([query] {
        return Views{copyButton("admin.stats.action.copyQuery", query)};
    });
}

// Has one overload for each alternative of `AdminStatsReport`. Its references point at the
// arguments of `contentsOf` and are good only during the visit, so no row closure may keep `this`
// or one of these references.
struct Reader {
    const QString& searchText;
    const AdminStatsLocalSortMode sortMode;
    const AdminStatsAPI::ProjectDetailRequest& request;
    const Ref<AdminStatsActionsViewModel>& actions;

    // Returns the function that makes the row of a project, shared by the four reports that list
    // projects. The init-captures copy the request and the `Ref`, because rows are built after
    // this `Reader` is gone.
    auto projectRow() const {
        return [request = request, actions = actions](std::size_t index, const QString& id, const V2Project& project,
                                                      const QStringList& lines) {
            ProjectRankedLine line{project, request};
            // `line` has a request of its own, so setting the id doesn't touch the captured one
            // that the next row starts from. A project without an id takes the id that its report
            // item carries.
            line.request.projectId = project.id.isEmpty() ? id : project.id;
            return projectRankRow(index, line, lines, actions);
        };
    }

    // The figures come from the same call as the filtered items, so they follow the search: if 3
    // of 50 projects match, the first figure is 3.
    Contents operator()(const AdminStatsAPI::TopProjectsResponse& report) const {
        using Item = AdminStatsAPI::TopProjectsResponse::Item;
        auto [items, metric, downloads, favorites] = localTopProjectRows(report.items, searchText, sortMode);
        // Braced initializers run in order, here and in the overloads below: the metrics read the
        // size and `bars` reads the items before `rows` moves them away. Building the rows any
        // earlier would leave the chart with an emptied vector.
        return {.metrics = {figure("admin.stats.reportMetric.projects", double(items.size()), AdminColor::blue()),
                            figure("admin.stats.filter.metric", metric, AdminColor::indigo()),
                            figure("admin.stats.metric.downloads", downloads, AdminColor::teal()),
                            figure("admin.stats.metric.favorites", favorites, AdminColor::pink())},
                .chartTitle = localized("admin.stats.reportChart.metricDistribution"),
                .tint = AdminColor::blue(),
                .bars = bars(items,
                             [](const Item& item) {
                                 return StatsBarEntry{shortId(item.projectId), item.metric,
                                                      counts(item.downloads, item.favorites)};
                             }),
                .rows =
                    rows(std::move(items), &Item::projectId, [row = projectRow()](std::size_t index, const Item& item) {
                        return row(index, item.projectId, item.project,
                                   {text("admin.stats.reportDetail.metric", {formattedNumber(item.metric)}),
                                    counts(item.downloads, item.favorites)});
                    })};
    }

    Contents operator()(const AdminStatsAPI::TrendingProjectsResponse& report) const {
        using Item = AdminStatsAPI::TrendingProjectsResponse::Item;
        // The three numbers arrive ready made and are labelled as average delta, average ratio and
        // highest score. This function only formats them.
        auto [items, delta, ratio, score] = localTrendingProjectRows(report.items, searchText, sortMode);
        return {.metrics = {figure("admin.stats.reportMetric.projects", double(items.size()), AdminColor::green()),
                            figure("admin.stats.reportMetric.averageDelta", delta, AdminColor::green()),
                            figure("admin.stats.reportMetric.averageRatio", ratio, AdminColor::mint()),
                            figure("admin.stats.reportMetric.maxScore", score, AdminColor::teal())},
                .chartTitle = localized("admin.stats.reportChart.trendScore"),
                .tint = AdminColor::green(),
                .bars = bars(items,
                             [](const Item& item) {
                                 // The length of a bar is the score. Delta and ratio are only told
                                 // in the detail below it.
                                 return StatsBarEntry{shortId(item.projectId), item.score,
                                                      text("admin.stats.reportDetail.deltaRatioCompact",
                                                           {formattedNumber(item.delta), formattedNumber(item.ratio)})};
                             }),
                .rows =
                    rows(std::move(items), &Item::projectId, [row = projectRow()](std::size_t index, const Item& item) {
                        return row(index, item.projectId, item.project,
                                   {text("admin.stats.reportDetail.recentPrevious",
                                         {formattedNumber(item.recent), formattedNumber(item.previous)}),
                                    text("admin.stats.reportDetail.deltaRatio",
                                         {formattedNumber(item.delta), formattedNumber(item.ratio)}),
                                    text("admin.stats.reportDetail.score", {formattedNumber(item.score)})});
                    })};
    }

    // Bars measure downloads alone, with the favorites in the detail. Their order still follows
    // the chosen sort mode, so the bars needn't rise or fall evenly.
    Contents operator()(const AdminStatsAPI::LowPerformersResponse& report) const {
        using Item = AdminStatsAPI::LowPerformersResponse::Item;
        auto [items, downloads, favorites] = localLowPerformerRows(report.items, searchText, sortMode);
        return {.metrics = {figure("admin.stats.reportMetric.projects", double(items.size()), AdminColor::red()),
                            figure("admin.stats.metric.downloads", downloads, AdminColor::red()),
                            figure("admin.stats.metric.favorites", favorites, AdminColor::orange())},
                .chartTitle = localized("admin.stats.reportChart.lowPerformerDownloads"),
                .tint = AdminColor::red(),
                .bars = bars(items,
                             [](const Item& item) {
                                 return StatsBarEntry{shortId(item.projectId), item.downloads,
                                                      text("admin.stats.workspace.quality.favorites",
                                                           {formattedNumber(item.favorites)})};
                             }),
                .rows =
                    rows(std::move(items), &Item::projectId, [row = projectRow()](std::size_t index, const Item& item) {
                        QStringList lines{counts(item.downloads, item.favorites)};
                        // A project without a publishing date gets one line instead of two, rather
                        // than an empty date.
                        if (item.publishedAt)
                            lines << text("admin.stats.reportDetail.publishedAt",
                                          {dateTimeText(*item.publishedAt, DateStyle::Short)});
                        return row(index, item.projectId, item.project, lines);
                    })};
    }

    // There is nothing to measure here, so chart title, tint and bars keep their empty defaults.
    // The items are projects themselves, not wrappers around one, hence the key `V2Project::id`.
    Contents operator()(const AdminStatsAPI::TaglessResponse& report) const {
        auto [items, withPicture] = localTaglessRows(report.items, searchText, sortMode);
        return {
            .metrics = {figure("admin.stats.reportMetric.projects", double(items.size()), AdminColor::brown()),
                        figure("admin.stats.workspace.content.withPreview", double(withPicture), AdminColor::mint())},
            .rows = rows(std::move(items), &V2Project::id,
                         [row = projectRow()](std::size_t index, const V2Project& project) {
                             // The id is passed from the project itself, so the fallback in
                             // `projectRow` has no second source here. The empty list means that
                             // the row gets no extra lines.
                             return row(index, project.id, project, {});
                         })};
    }

    // Tag rows lead to the tag list and not to a project, so this overload uses neither `request`
    // nor `actions`. Bar labels carry the full display name, since `shortId` is meant for ids.
    Contents operator()(const AdminStatsAPI::TopTagsResponse& report) const {
        using Item = AdminStatsAPI::TopTagsResponse::Item;
        auto [items, projects, metric] = localTopTagRows(report.items, searchText, sortMode);
        return {.metrics = {figure("admin.stats.reportMetric.tags", double(items.size()), AdminColor::orange()),
                            figure("admin.stats.filter.metric", metric, AdminColor::orange()),
                            figure("admin.stats.reportMetric.uniqueProjects", double(projects), AdminColor::yellow())},
                .chartTitle = localized("admin.stats.reportChart.tagMetric"),
                .tint = AdminColor::orange(),
                .bars = bars(items,
                             [](const Item& item) {
                                 return StatsBarEntry{tagDisplayName(item), item.metric,
                                                      text("admin.stats.detail.projectsValue", {item.uniqueProjects})};
                             }),
                .rows = rows(std::move(items), &Item::tagId,
                             [](std::size_t index, const Item& item) { return tagRankRow(index, item); })};
    }

    // Rows are identified by the normalized query but show and copy `query`. The bars leave out
    // the detail, which then stays empty, and the name of the model appears only in the rows.
    Contents operator()(const AdminStatsAPI::TopQueriesResponse& report) const {
        using Item = AdminStatsAPI::TopQueriesResponse::Item;
        auto [items, hits] = localTopQueryRows(report.items, searchText, sortMode);
        return {.metrics = {figure("admin.stats.reportMetric.queries", double(items.size()), AdminColor::purple()),
                            figure("admin.stats.reportMetric.hits", hits, AdminColor::purple())},
                .chartTitle = localized("admin.stats.reportChart.topQueryHits"),
                .tint = AdminColor::purple(),
                .bars = bars(items, [](const Item& item) { return StatsBarEntry{item.query, item.hitCount}; }),
                .rows = rows(std::move(items), &Item::normalizedQuery, [](std::size_t index, const Item& item) {
                    return queryRankRow(
                        index, item.query,
                        text("admin.stats.reportDetail.hitsModel", {formattedNumber(item.hitCount), item.modelName}));
                })};
    }

    // Bars measure the score and tell the hits in the detail. The rows name both, and like those
    // of the top queries they are identified by the normalized query.
    Contents operator()(const AdminStatsAPI::SimilarQueriesResponse& report) const {
        using Item = AdminStatsAPI::SimilarQueriesResponse::Item;
        auto [items, average, best] = localSimilarQueryRows(report.items, searchText, sortMode);
        return {.metrics = {figure("admin.stats.reportMetric.matches", double(items.size()), AdminColor::indigo()),
                            figure("admin.stats.reportMetric.averageScore", average, AdminColor::indigo()),
                            figure("admin.stats.reportMetric.bestScore", best, AdminColor::blue())},
                .chartTitle = localized("admin.stats.reportChart.similarityScore"),
                .tint = AdminColor::indigo(),
                .bars = bars(items,
                             [](const Item& item) {
                                 return StatsBarEntry{
                                     item.query, item.score,
                                     text("admin.stats.reportDetail.hits", {formattedNumber(item.hitCount)})};
                             }),
                .rows = rows(std::move(items), &Item::normalizedQuery, [](std::size_t index, const Item& item) {
                    return queryRankRow(index, item.query,
                                        text("admin.stats.reportDetail.scoreHits",
                                             {formattedNumber(item.score), formattedNumber(item.hitCount)}));
                })};
    }
};

// Also visits the variant, so an alternative added to `AdminStatsReport` needs an overload both
// here and in `Reader`, or `std::visit` won't compile.
struct MetaLines {
    // A template because the reports keep their days in different types. It needs only `from` and
    // `to`, and `key` must name a text with two places, start first.
    template <class Days>
    static QString days(const char* key, const Days& days) {
        return text(key, {dateTimeText(days.from, DateStyle::Short), dateTimeText(days.to, DateStyle::Short)});
    }
    // The number that the response carries, not a count of the rows at hand, so a local search
    // leaves it unchanged.
    static QString total(qint64 total) { return text("admin.stats.report.meta.total", {total}); }

    QStringList operator()(const AdminStatsAPI::TopProjectsResponse& report) const {
        return {days("admin.stats.report.meta.range", report.timeRange)};
    }
    // Names only the recent window. The values of the previous one are told in each row.
    QStringList operator()(const AdminStatsAPI::TrendingProjectsResponse& report) const {
        return {text("admin.stats.report.meta.asOf", {dateTimeText(report.asOf, DateStyle::Short)}),
                days("admin.stats.report.meta.recent", report.windows.recent)};
    }
    QStringList operator()(const AdminStatsAPI::TopTagsResponse& report) const {
        return {days("admin.stats.report.meta.range", report.timeRange)};
    }
    // An empty list means that there is nothing to say about this report.
    QStringList operator()(const AdminStatsAPI::TopQueriesResponse&) const { return {}; }
    QStringList operator()(const AdminStatsAPI::SimilarQueriesResponse& report) const {
        return {text("admin.stats.report.meta.base", {report.base.query})};
    }
    QStringList operator()(const AdminStatsAPI::LowPerformersResponse& report) const {
        return {total(report.total), days("admin.stats.report.meta.window", report.window)};
    }
    QStringList operator()(const AdminStatsAPI::TaglessResponse& report) const { return {total(report.total)}; }
};

} // namespace

// `result.report` must hold a report, as it is dereferenced here. The temporary `Reader` lives
// until the visit ends, which is long enough because its rows have copied what they need.
AdminStatsReportContents contentsOf(const AdminStatsReportResult& result,
                                    const AdminStatsAPI::ProjectDetailRequest& request,
                                    const Ref<AdminStatsActionsViewModel>& actions) {
    return std::visit(Reader{result.searchText, result.sortMode, request, actions}, *result.report);
}

AdminStatsAPI::ProjectDetailRequest makeProjectDetailRequest(const AdminStatsReport& report,
                                                             const AdminStatsViewModel& model) {
    // These start from the period chosen in the model and the current offset. Reports that match
    // none of the branches below, such as the tagless one, keep all three.
    AdminStatsAPI::Period period = model.period().requested();
    qint64 minutes = tzOffsetMinutes(), days = model.period().days();
    if (const auto* const top = std::get_if<AdminStatsAPI::TopProjectsResponse>(&report)) {
        // The offset has to come from the report together with its period, so that both describe
        // the days that were counted. `days` stays as the model has it.
        period = periodOf(top->timeRange);
        minutes = top->timeRange.tzOffsetMinutes;
    } else if (const auto* const trending = std::get_if<AdminStatsAPI::TrendingProjectsResponse>(&report)) {
        period = {AdminStatsAPI::TimeRange::custom, trending->windows.recent};
        minutes = trending->windows.tzOffsetMinutes;
        // The period covers just the recent window, but `days` spans four windows: with
        // `windowDays` 7 it becomes 28.
        days = 4 * trending->windows.windowDays;
    } else if (const auto* const low = std::get_if<AdminStatsAPI::LowPerformersResponse>(&report)) {
        // The window is rebuilt from its two ends as a `DateRange`. Here `days` is the window
        // itself, so 30 stays 30, unlike the trending case.
        period = {AdminStatsAPI::TimeRange::custom, AdminStatsAPI::DateRange{low->window.from, low->window.to}};
        minutes = low->window.tzOffsetMinutes;
        days = low->window.windowDays;
    }
    // The id is left empty on purpose: `projectRow` sets it for each row, and the platform filter
    // comes from the model whatever the report is.
    return projectDetailRequest({}, period, minutes, model.platformFilter, days);
}

QStringList metaLines(const AdminStatsReport& report) {
    return std::visit(MetaLines(), report);
}

QString formattedNumber(double number) {
    // The test looks at the exact value and not at the rounded text, so 2.999 gets two decimals
    // although it is close to 3.
    return fixed(number, number == std::round(number) ? 0 : 2);
}
