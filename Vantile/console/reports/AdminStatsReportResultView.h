#pragma once

#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "Vantile/console/reports/AdminStatsRows.h"
#include "Vantile/console/statistics/AdminStatsViewModel.h"
#include "platform/declarative/View.h"

// A loaded report, and how a person looks at it.
struct AdminStatsReportResult {
    std::shared_ptr<const AdminStatsReport> report;
    QString searchText = {};
    AdminStatsLocalSortMode sortMode = AdminStatsLocalSortMode::rank;
    bool showsRawBody = false;
};

// What a report says: figures, a chart and a row for each entry. They are entries of the section around them, so that a
// thousand open as fast as twenty. The screen shows what the actions open, see projectActionScreens().
View AdminStatsReportResultView(const AdminStatsReportResult& result, const AdminStatsViewModel& model,
                                const Ref<AdminStatsActionsViewModel>& actions);
