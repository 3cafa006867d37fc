/*
 * Searches, sorts and sums up the rows of a report that are already loaded. Each of the
 * local...Rows() functions describes an item as a Row, and localRows() uses these descriptions to
 * pick and order the items themselves. The figures are then taken from the rows that are left, so
 * they follow the search. They have to be worked out before the rows are moved into the result,
 * which is why they are locals and not part of the return statement. Nothing is kept between
 * calls.
 */
#include "Vantile/console/reports/AdminStatsRows.h"

#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/numbers/AdminStatsParts.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Text.h"

#include <algorithm>
#include <limits>
#include <numeric>

using namespace Qt::StringLiterals;

namespace {

// Where a search looks, and what the order goes by.
struct Row {
    // A row stays if one of these contains the search text, whatever the case.
    QStringList fields;
    // What valueDesc and valueAsc compare; which figure it is depends on the report.
    double value;
    // Decides the alphabetical order, and the order of rows with equal values.
    QString name;
};

// Which of them stay, in the order in which they are shown.
std::vector<std::size_t> chosen(const std::vector<Row>& rows, const QString& searchText, AdminStatsLocalSortMode mode) {
    const QString query = searchText.trimmed().toLower();
    const auto matches = [&](const QString& field) { return containsLiterally(field.toLower(), query); };
    std::vector<std::size_t> found;
    // Indexes are collected in ascending order, so rank needs no sorting: it is the order in which
    // the items came.
    for (std::size_t i = 0; i < rows.size(); ++i) {
        if (query.isEmpty() || std::ranges::any_of(rows[i].fields, matches)) found.push_back(i);
    }
    if (mode == AdminStatsLocalSortMode::rank) return found;
    // The index is the last resort, so no two rows are equal and the result is the same each time,
    // though this sort is not stable. With the values 5, 9, 5 and the names b, c, a, valueDesc
    // gives the indexes 1, 2, 0: 9 leads, and a comes before b among the fives.
    std::ranges::sort(found, [&](std::size_t one, std::size_t other) {
        const double a = rows[one].value, b = rows[other].value;
        if (mode != AdminStatsLocalSortMode::alphabetical && a != b)
            return mode == AdminStatsLocalSortMode::valueDesc ? a > b : a < b;
        const auto order = compareIgnoringCase(rows[one].name, rows[other].name);
        return order == 0 ? one < other : order < 0;
    });
    return found;
}

// Describes the items, lets chosen() pick among the descriptions and copies the items picked.
// Descriptions and items share their indexes, so `describe` has to give exactly one Row for each
// item.
template <class Item, class Describe>
std::vector<Item> localRows(const std::vector<Item>& items, const QString& searchText, AdminStatsLocalSortMode mode,
                            const Describe& describe) {
    // Nothing to leave out or to reorder, so no item has to be described.
    if (mode == AdminStatsLocalSortMode::rank && searchText.trimmed().isEmpty()) return items;
    std::vector<Row> rows;
    for (const Item& item : items)
        rows.push_back(describe(item));
    std::vector<Item> shown;
    for (const std::size_t index : chosen(rows, searchText, mode))
        shown.push_back(items[index]);
    return shown;
}

// Starts from Number(), so counts in qint64 are added as integers and do not pass through double.
template <class Item, class Number>
Number sum(const std::vector<Item>& rows, Number Item::* member) {
    return std::accumulate(rows.begin(), rows.end(), Number(),
                           [&](Number sum, const Item& row) { return sum + row.*member; });
}

// The divisor is at least 1, so no rows give 0 / 1 = 0 and not 0 / 0. The values 2 and 4 give 6 /
// 2 = 3.
template <class Item>
double average(const std::vector<Item>& rows, double Item::* member) {
    return sum(rows, member) / std::max(1.0, double(rows.size()));
}

// The greatest of no elements is undefined, hence the check. If all values are below zero, the
// result is too: -3 and -1 give -1.
template <class Item>
double highest(const std::vector<Item>& rows, double Item::* member) {
    return rows.empty() ? 0 : std::ranges::max(rows, {}, member).*member;
}

// The type is searched by its title and not by its raw value. A missing author or type adds no
// field.
QStringList fieldsOf(const V2Project& project) {
    QStringList fields{project.id};
    if (project.author) fields << *project.author;
    if (project.projectType) fields << title(*project.projectType);
    return fields;
}

// For the rows that are about a project.
template <class Item>
Row projectRow(const Item& item, double value) {
    // Both ids can be searched. The name is the project's own id, or the item's if the project has
    // none.
    return {QStringList(item.projectId) + fieldsOf(item.project), value,
            item.project.id.isEmpty() ? item.projectId : item.project.id};
}

} // namespace

// The key ends in the raw text of the mode, such as admin.stats.sort.valueDesc, so renaming a raw
// text needs a new key among the translations.
QString title(AdminStatsLocalSortMode mode) {
    return localized(u"admin.stats.sort."_s + rawValue(mode));
}

QString symbol(AdminStatsLocalSortMode mode) {
    using enum AdminStatsLocalSortMode;
    return textOf(
        mode,
        {{rank, "list.number"}, {valueDesc, "arrow.down"}, {valueAsc, "arrow.up"}, {alphabetical, "textformat.abc"}});
}

AdminStatsTopProjectRows localTopProjectRows(const std::vector<AdminStatsAPI::TopProjectsResponse::Item>& items,
                                             const QString& searchText, AdminStatsLocalSortMode sortMode) {
    using Item = AdminStatsAPI::TopProjectsResponse::Item;
    // Sorting by value goes by the metric; downloads and favorites are only summed up.
    auto rows = localRows(items, searchText, sortMode, [](const Item& item) { return projectRow(item, item.metric); });
    const double metric = sum(rows, &Item::metric), downloads = sum(rows, &Item::downloads),
                 favorites = sum(rows, &Item::favorites);
    return {std::move(rows), metric, downloads, favorites};
}

AdminStatsTrendingProjectRows
localTrendingProjectRows(const std::vector<AdminStatsAPI::TrendingProjectsResponse::Item>& items,
                         const QString& searchText, AdminStatsLocalSortMode sortMode) {
    using Item = AdminStatsAPI::TrendingProjectsResponse::Item;
    auto rows = localRows(items, searchText, sortMode, [](const Item& item) { return projectRow(item, item.score); });
    // Every row weighs the same in the averages, however high its score is.
    const double delta = average(rows, &Item::delta), ratio = average(rows, &Item::ratio),
                 score = highest(rows, &Item::score);
    return {std::move(rows), delta, ratio, score};
}

AdminStatsTopTagRows localTopTagRows(const std::vector<AdminStatsAPI::TopTagsResponse::Item>& items,
                                     const QString& searchText, AdminStatsLocalSortMode sortMode) {
    using Item = AdminStatsAPI::TopTagsResponse::Item;
    // The id is searched as text, next to the name that is shown and sorted by.
    auto rows = localRows(items, searchText, sortMode, [](const Item& item) {
        const QString name = tagDisplayName(item);
        return Row{{QString::number(item.tagId), name}, item.metric, name};
    });
    // The counts of the tags are simply added up: a project counted under two of them adds two.
    const qint64 projects = sum(rows, &Item::uniqueProjects);
    const double metric = sum(rows, &Item::metric);
    return {std::move(rows), projects, metric};
}

AdminStatsTopQueryRows localTopQueryRows(const std::vector<AdminStatsAPI::TopQueriesResponse::Item>& items,
                                         const QString& searchText, AdminStatsLocalSortMode sortMode) {
    using Item = AdminStatsAPI::TopQueriesResponse::Item;
    // The normalized query and the model name are only searched; the order goes by the query as it
    // was written.
    auto rows = localRows(items, searchText, sortMode, [](const Item& item) {
        return Row{{item.query, item.normalizedQuery, item.modelName}, item.hitCount, item.query};
    });
    const double hits = sum(rows, &Item::hitCount);
    return {std::move(rows), hits};
}

AdminStatsSimilarQueryRows localSimilarQueryRows(const std::vector<AdminStatsAPI::SimilarQueriesResponse::Item>& items,
                                                 const QString& searchText, AdminStatsLocalSortMode sortMode) {
    using Item = AdminStatsAPI::SimilarQueriesResponse::Item;
    // Rows with the same score follow each other by their query.
    auto rows = localRows(items, searchText, sortMode, [](const Item& item) {
        return Row{{item.query, item.normalizedQuery}, item.score, item.query};
    });
    const double usual = average(rows, &Item::score), best = highest(rows, &Item::score);
    return {std::move(rows), usual, best};
}

AdminStatsLowPerformerRows localLowPerformerRows(const std::vector<AdminStatsAPI::LowPerformersResponse::Item>& items,
                                                 const QString& searchText, AdminStatsLocalSortMode sortMode) {
    using Item = AdminStatsAPI::LowPerformersResponse::Item;
    // The value is the number of downloads, so valueAsc puts the least downloaded project first.
    auto rows =
        localRows(items, searchText, sortMode, [](const Item& item) { return projectRow(item, item.downloads); });
    const double downloads = sum(rows, &Item::downloads), favorites = sum(rows, &Item::favorites);
    return {std::move(rows), downloads, favorites};
}

AdminStatsTaglessRows localTaglessRows(const std::vector<V2Project>& items, const QString& searchText,
                                       AdminStatsLocalSortMode sortMode) {
    // Without a date they count as the oldest.
    constexpr double never = -std::numeric_limits<double>::infinity();
    // The date of publishing counts before that of creation. Projects with neither share one
    // value, so they come last in valueDesc, first in valueAsc, and are ordered by id among
    // themselves.
    auto rows = localRows(items, searchText, sortMode, [](const V2Project& project) {
        const auto date = project.publishedAt ? project.publishedAt : project.createdAt;
        return Row{fieldsOf(project), date ? date->timeIntervalSince1970() : never, project.id};
    });
    // One of the two images is enough.
    const auto hasPreview = [](const V2Project& project) { return project.previewUrl || project.imageUrl; };
    const qint64 withPreview = std::ranges::count_if(rows, hasPreview);
    return {std::move(rows), withPreview};
}
