#pragma once

#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "Vantile/console/statistics/AdminStatsViewModel.h"
#include "platform/declarative/View.h"

// The catalogue at a glance: how it is used, what it holds, what is missing, and how the backend is
// doing.
struct AdminStatsView {
    struct State : ObservableObject {
        const Ref<AdminStatsViewModel> model = make<AdminStatsViewModel>();
        const Ref<AdminStatsActionsViewModel> actions =
            make<AdminStatsActionsViewModel>([model = model] { return model->loadDashboard(); });
        Published<bool> hasTwoColumns = false;
    };
    View body(const Ref<State>& s) const;
};
