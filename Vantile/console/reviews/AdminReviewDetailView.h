#pragma once

#include "Vantile/console/reviews/AdminReviewDetailViewModel.h"
#include "platform/declarative/View.h"

// One review: its replies to choose from, and the one that is sent.
struct AdminReviewDetailView {
    AdminReviewKey reviewKey;

    struct State : ObservableObject {
        explicit State(const AdminReviewDetailView& view)
            : model(make<AdminReviewDetailViewModel>(view.reviewKey)) {}

        const Ref<AdminReviewDetailViewModel> model;
        // The reply that would take the place of what was written.
        Published<std::optional<qint64>> replacement;
        Published<bool> showSendAgainConfirm = false;

        void useVariantAsDraft(qint64 index);
        Task<> send();
    };
    View body(const Ref<State>& s) const;
};
