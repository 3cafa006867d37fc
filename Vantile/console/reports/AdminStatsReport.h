#pragma once

#include "Vantile/admin/AdminStatsReports.h"

#include <variant>

// The ranked lists that have a screen of their own.
enum class AdminStatsReportKind {
    topProjects,
    trendingProjects,
    topTags,
    topQueries,
    similarQueries,
    lowPerformers,
    tagless
};
constexpr auto rawTexts(AdminStatsReportKind) {
    return std::array{"topProjects",    "trendingProjects", "topTags", "topQueries",
                      "similarQueries", "lowPerformers",    "tagless"};
}
QString title(AdminStatsReportKind kind);

// What the backend has answered, in the order of the kinds.
using AdminStatsReport = std::variant<AdminStatsAPI::TopProjectsResponse, AdminStatsAPI::TrendingProjectsResponse,
                                      AdminStatsAPI::TopTagsResponse, AdminStatsAPI::TopQueriesResponse,
                                      AdminStatsAPI::SimilarQueriesResponse, AdminStatsAPI::LowPerformersResponse,
                                      AdminStatsAPI::TaglessResponse>;

inline AdminStatsReportKind kindOf(const AdminStatsReport& report) {
    return AdminStatsReportKind(report.index());
}

// As JSON, for whoever looks for a fault. Empty if it cannot be written.
QString rawReportBody(const AdminStatsReport& report);
