#pragma once

#include "Vantile/console/access/AdminUserAccessDetailViewModel.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/View.h"

// A user, what they have done, and the key that lets them in.
struct AdminUserAccessDetailView {
    QString userId;

    struct State : ObservableObject {
        explicit State(const AdminUserAccessDetailView& view)
            : model(make<AdminUserAccessDetailViewModel>(view.userId)) {}

        const Ref<AdminUserAccessDetailViewModel> model;
        Published<bool> showRevokeConfirmation = false, showGenerateConfirmation = false,
                        showRotateConfirmation = false;
        // What "Copy" has done.
        Published<std::optional<QString>> statusMessage;
        const ScrollProxy scroll;
    };
    View body(const Ref<State>& s) const;
};

// "Active", "Revoked", or the backend's own word.
QString accessStatusTitle(const AdminUserAccessAPI::AccessGrantSummary& access);
QString title(AdminSessionRole role);
