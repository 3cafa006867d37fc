#pragma once

#include "Vantile/console/reviews/AdminReviewBulkSendViewModel.h"
#include "platform/declarative/View.h"

// Replies to the chosen reviews, to be looked through, changed and sent together.
struct AdminReviewsBulkSendSheet {
    std::vector<AdminReviewKey> reviewKeys;
    // Some have gone out, and perhaps not all.
    Action onSent;
    // All have, and the sheet closes.
    Action onCompleted;

    struct State : ObservableObject {
        explicit State(const AdminReviewsBulkSendSheet& sheet)
            : model(make<AdminReviewBulkSendViewModel>(sheet.reviewKeys)) {}

        const Ref<AdminReviewBulkSendViewModel> model;
    };
    View body(const Ref<State>& s) const;
};
