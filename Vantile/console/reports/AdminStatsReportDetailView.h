/*
 * Declares the screen of one report kind, which gets its data from a model passed in and keeps
 * search, sort order and raw view in its own `State`.
 */
#pragma once

#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "Vantile/console/reports/AdminStatsRows.h"
#include "Vantile/console/statistics/AdminStatsViewModel.h"
#include "platform/declarative/View.h"

// One ranked list with all that it can be asked for.
struct AdminStatsReportDetailView {
    AdminStatsReportKind kind;
    Ref<AdminStatsViewModel> model;

    struct State : ObservableObject {
        // The callback reloads this report on behalf of the actions. It captures kind and model by
        // value, because `view` is only a reference here.
        explicit State(const AdminStatsReportDetailView& view)
            : actions(make<AdminStatsActionsViewModel>(
                  [kind = view.kind, model = view.model] { return model->reloadReport(kind); })) {}

        // Of the rows that are loaded.
        Published<QString> localSearchText;
        Published<AdminStatsLocalSortMode> localSortMode = AdminStatsLocalSortMode::rank;
        Published<bool> showRawDebug = false;
        const Ref<AdminStatsActionsViewModel> actions;
    };
    View body(const Ref<State>& s) const;
};
