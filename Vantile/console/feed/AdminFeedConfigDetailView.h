/*
 * Declares the screen for one feed configuration, the flags that open its editor and dialogs, and
 * the shared wording for active or inactive.
 */
#pragma once

#include "Vantile/console/feed/AdminFeedConfigsViewModel.h"
#include "platform/declarative/View.h"

QString activityText(const AdminFeedConfigsAPI::FeedConfig& config);

struct AdminFeedConfigDetailView {
    AdminFeedConfigsAPI::FeedConfig config;
    Ref<AdminFeedConfigsViewModel> model;

    struct State : ObservableObject {
        Published<bool> showEditor = false, showDeleteConfirm = false, showTurnOffConfirm = false;
    };
    View body(const Ref<State>& s) const;
};
