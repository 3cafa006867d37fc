#pragma once

#include "Vantile/console/statistics/AdminStatsViewModel.h"
#include "platform/declarative/View.h"

// What the statistics count, always in sight.
struct AdminStatsFilterBar {
    Ref<AdminStatsViewModel> model;

    View body() const;
};

// The same in a line.
QString filterSummary(const AdminStatsViewModel& model);
