#pragma once

#include "Vantile/admin/AdminStatsProject.h"
#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"
#include "platform/declarative/View.h"

// Which project it is, what is counted, and what can be done: the one cool card among the others.
struct AnalyticsHeader {
    V2Project project;
    std::optional<AdminStatsAPI::ProjectDetailResponse::AppliedFilters> counted;
    Ref<AdminStatsActionsViewModel> actions;

    View body() const;
};
