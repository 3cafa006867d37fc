/*
 * Declares how loaded report rows are searched and sorted on the spot, with one function and one
 * result type for each kind of report. A function takes the loaded items, the search text and the
 * mode, and leaves the items as they are. Its result holds copies of the rows that match, in the
 * order to show, and the figures over just these rows. The results are filled by position, so the
 * order of their members has to match the return statements.
 */
#pragma once

#include "Vantile/admin/AdminStatsReports.h"

// What a person looks for among the rows of a report that are loaded, and in which order. The figures are those of the
// rows that are left.
enum class AdminStatsLocalSortMode { rank, valueDesc, valueAsc, alphabetical };
// In the order of the enumerators. title() also builds its translation keys from these texts.
constexpr auto rawTexts(AdminStatsLocalSortMode) {
    return std::array{"rank", "valueDesc", "valueAsc", "alphabetical"};
}
QString title(AdminStatsLocalSortMode mode);
QString symbol(AdminStatsLocalSortMode mode);

// All three figures are sums, 0 if no row is left.
struct AdminStatsTopProjectRows {
    std::vector<AdminStatsAPI::TopProjectsResponse::Item> rows;
    double metric = 0;
    double downloads = 0;
    double favorites = 0;
};
AdminStatsTopProjectRows localTopProjectRows(const std::vector<AdminStatsAPI::TopProjectsResponse::Item>& items,
                                             const QString& searchText, AdminStatsLocalSortMode sortMode);

// The averages divide by the number of rows left; they and the highest score are 0 if there is
// none.
struct AdminStatsTrendingProjectRows {
    std::vector<AdminStatsAPI::TrendingProjectsResponse::Item> rows;
    double averageDelta = 0;
    double averageRatio = 0;
    double maxScore = 0;
};
AdminStatsTrendingProjectRows
localTrendingProjectRows(const std::vector<AdminStatsAPI::TrendingProjectsResponse::Item>& items,
                         const QString& searchText, AdminStatsLocalSortMode sortMode);

// uniqueProjects is the sum of the counts of the single tags.
struct AdminStatsTopTagRows {
    std::vector<AdminStatsAPI::TopTagsResponse::Item> rows;
    qint64 uniqueProjects = 0;
    double metric = 0;
};
AdminStatsTopTagRows localTopTagRows(const std::vector<AdminStatsAPI::TopTagsResponse::Item>& items,
                                     const QString& searchText, AdminStatsLocalSortMode sortMode);

struct AdminStatsTopQueryRows {
    std::vector<AdminStatsAPI::TopQueriesResponse::Item> rows;
    double hits = 0;
};
AdminStatsTopQueryRows localTopQueryRows(const std::vector<AdminStatsAPI::TopQueriesResponse::Item>& items,
                                         const QString& searchText, AdminStatsLocalSortMode sortMode);

// The average and the highest score of the rows left, 0 without rows.
struct AdminStatsSimilarQueryRows {
    std::vector<AdminStatsAPI::SimilarQueriesResponse::Item> rows;
    double averageScore = 0;
    double bestScore = 0;
};
AdminStatsSimilarQueryRows localSimilarQueryRows(const std::vector<AdminStatsAPI::SimilarQueriesResponse::Item>& items,
                                                 const QString& searchText, AdminStatsLocalSortMode sortMode);

struct AdminStatsLowPerformerRows {
    std::vector<AdminStatsAPI::LowPerformersResponse::Item> rows;
    double downloads = 0;
    double favorites = 0;
};
AdminStatsLowPerformerRows localLowPerformerRows(const std::vector<AdminStatsAPI::LowPerformersResponse::Item>& items,
                                                 const QString& searchText, AdminStatsLocalSortMode sortMode);

// withPreview counts the rows that have a preview or another image, so it is at most the number of
// rows.
struct AdminStatsTaglessRows {
    std::vector<V2Project> rows;
    qint64 withPreview = 0;
};
AdminStatsTaglessRows localTaglessRows(const std::vector<V2Project>& items, const QString& searchText,
                                       AdminStatsLocalSortMode sortMode);
