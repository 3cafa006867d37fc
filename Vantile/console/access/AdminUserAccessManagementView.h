#pragma once

#include "Vantile/console/access/AdminUserAccessListViewModel.h"
#include "platform/declarative/View.h"

// Finds the users who may use the console, or might.
struct AdminUserAccessManagementView {
    struct State : ObservableObject {
        const Ref<AdminUserAccessListViewModel> model = make<AdminUserAccessListViewModel>();
    };
    View body(const Ref<State>& s) const;
};
