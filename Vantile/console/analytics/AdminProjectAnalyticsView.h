#pragma once

#include "Vantile/console/analytics/AdminProjectAnalyticsViewModel.h"
#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "platform/declarative/View.h"

// How one template does, where it is shown, and what the backend has done with it.
struct AdminProjectAnalyticsView {
    // As whoever opens the screen knows it; the numbers bring it anew.
    V2Project initialProject;
    AdminStatsAPI::ProjectDetailRequest request;

    struct State : ObservableObject {
        const Ref<AdminProjectAnalyticsViewModel> model = make<AdminProjectAnalyticsViewModel>();
        const Ref<AdminStatsActionsViewModel> actions =
            make<AdminStatsActionsViewModel>([model = model] { return model->reload(); });
    };
    View body(const Ref<State>& s) const;
};

// The same for the last 30 days.
View projectNumbersOfMonth(const V2Project& project);
