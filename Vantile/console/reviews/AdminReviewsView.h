#pragma once

#include "Vantile/console/reviews/AdminReviewBulkSendViewModel.h"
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
        Published<Ref<AdminReviewBulkSendViewModel>> bulkReview =
            make<AdminReviewBulkSendViewModel>(std::vector<AdminReviewKey>());
        const ScrollProxy scroll;

        void toggleSelectionMode();
        void openBulkReview();
    };
    View body(const Ref<State>& s) const;
};
