#pragma once

#include "platform/declarative/View.h"

enum class AdminSignInField { userId, key };

// The console's tab: the way in, and from there to its modules.
struct AdminTabView {
    struct State : ObservableObject {
        Published<QString> adminUserId, adminKey;
        Published<bool> showsAdminKey = false;
        Published<std::optional<AdminSignInField>> focusedField;

        // The user id that a link brought or that was here last; then the focus goes to what is still missing.
        Task<> fill();
        Task<> enable();
        void signOut();
    };
    View body(const Ref<State>& s) const;
};
