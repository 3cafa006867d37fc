#pragma once

#include "Vantile/console/tags/AdminTagsViewModel.h"
#include "platform/declarative/ScrollProxy.h"

// The tags that projects can have. Other screens open it with a text that finds the one they show.
struct AdminTagsView {
    QString initialQuery = {};

    struct State : ObservableObject {
        explicit State(const AdminTagsView& view) { model->query = view.initialQuery; }

        const Ref<AdminTagsViewModel> model = make<AdminTagsViewModel>();
        Published<bool> showCreateTagSheet = false, showRetranslateConfirm = false;
        const ScrollProxy scroll;

        // Whoever comes back finds the list as it was.
        Task<> appear();
    };
    View body(const Ref<State>& s) const;
};
