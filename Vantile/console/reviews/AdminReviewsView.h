#pragma once

#include "Vantile/console/reviews/AdminReviewsViewModel.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/View.h"

// What people write about the apps in the stores, and the way to answer them, one by one or together.
struct AdminReviewsView {
    struct State : ObservableObject {
        const Ref<AdminReviewsViewModel> model = make<AdminReviewsViewModel>();
        Published<bool> selectionMode = false;
        Published<bool> includeAnsweredBatch = false, forceRegenerateBatch = false;
        // Shown as the one after it.
        Published<int> fixedVariantIndex = 0;
        Published<bool> showConfigSheet = false, showBulkReviewSheet = false;
        const ScrollProxy scroll;

        void toggleSelectionMode();
    };
    View body(const Ref<State>& s) const;
};
