#pragma once

#include "Vantile/console/reviews/AdminReviewBulkSendViewModel.h"
#include "platform/declarative/View.h"

// Replies to the chosen reviews, to be looked through, changed and sent together. Whoever owns the model shows its
// messages, since the last one comes when the sheet closes.
struct AdminReviewsBulkSendSheet {
    Ref<AdminReviewBulkSendViewModel> model;
    // Some have gone out, and perhaps not all.
    Action onSent;
    // All have, and the sheet closes.
    Action onCompleted;

    View body() const;
};
