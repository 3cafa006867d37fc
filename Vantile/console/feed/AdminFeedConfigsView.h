#pragma once

#include "Vantile/console/feed/AdminFeedConfigsViewModel.h"
#include "platform/declarative/View.h"

// What the feed consists of, in each language and for each type of project.
struct AdminFeedConfigsView {
    struct State : ObservableObject {
        const Ref<AdminFeedConfigsViewModel> model = make<AdminFeedConfigsViewModel>();
        Published<bool> showCreateSheet = false;
    };
    View body(const Ref<State>& s) const;
};
