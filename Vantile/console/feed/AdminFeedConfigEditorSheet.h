#pragma once

#include "Vantile/console/feed/AdminFeedConfigsViewModel.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/View.h"

// A form for a new layout, or for one that is there.
struct AdminFeedConfigEditorSheet {
    Ref<AdminFeedConfigsViewModel> model;
    std::optional<AdminFeedConfigsAPI::FeedConfig> config = {};

    struct State : ObservableObject {
        explicit State(const AdminFeedConfigEditorSheet& sheet);

        const Ref<AdminFeedConfigsViewModel> model;
        const std::optional<AdminFeedConfigsAPI::FeedConfig> config;
        Published<AdminFeedConfigEditorPayload> payload;
        Published<QStringList> validationIssues;
        // What the check has found, for whoever saves all the same.
        Published<std::optional<QString>> issuesToAccept;
        const ScrollProxy scroll;
        // The row for which something is being chosen.
        Published<std::optional<QString>> pickerRow;
        Published<bool> showProjectTypeChangeConfirm = false, isSubmitting = false;

        Binding<std::vector<AdminFeedLayoutEditorItem>> layoutItems();
        void remove(const QString& rowId);
        void move(const QString& rowId, int way);
        bool projectTypeChanged() const;
        // Asks first whether the project type shall change.
        Task<bool> save();
        // And then whether what is missing in the catalogue matters.
        Task<bool> submitChecked();
        Task<bool> submit();
        Task<> submitAndClose(bool isChecked, SharedAction close);
        Task<> validate();
    };
    View body(const Ref<State>& s) const;
};
