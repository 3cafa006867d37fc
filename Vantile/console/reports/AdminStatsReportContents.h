#pragma once

#include "Vantile/console/analytics/AdminProjectRows.h"
#include "Vantile/console/reports/AdminStatsReportResultView.h"

// One figure above the rows.
struct StatsSummaryMetric {
    QString title, value;
    UIColor tint;
};

// A leading row in the chart, and what is said about it below.
struct StatsBarEntry {
    QString label;
    double value = 0;
    QString detail = {};
};

// What a report says about the rows that a search leaves, in the order that a person has chosen.
struct AdminStatsReportContents {
    std::vector<StatsSummaryMetric> metrics;
    QString chartTitle = {};
    UIColor tint = {};
    std::vector<StatsBarEntry> bars = {};
    // None if nothing is left.
    View rows;
};
// A row of a project leads to its numbers: `request` has all but the id.
AdminStatsReportContents contentsOf(const AdminStatsReportResult& result,
                                    const AdminStatsAPI::ProjectDetailRequest& request,
                                    const Ref<AdminStatsActionsViewModel>& actions);

// For the numbers of a project over the days that the report has counted, or else those that are chosen.
AdminStatsAPI::ProjectDetailRequest makeProjectDetailRequest(const AdminStatsReport& report,
                                                             const AdminStatsViewModel& model);

// What is said about the report itself.
QStringList metaLines(const AdminStatsReport& report);

// "3", "-4", "2.50"
QString formattedNumber(double number);
