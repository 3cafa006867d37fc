#pragma once

#include "Vantile/console/projects/AdminProjectsViewModel.h"
#include "Vantile/console/projects/AdminUploadsViewModel.h"
#include "platform/declarative/ScrollProxy.h"
#include "platform/declarative/View.h"

enum class AdminProjectsFeedMode { projects, uploads };

// The projects of the catalogue, and what is on its way there.
struct AdminProjectsView {
    AdminProjectsFeedMode feedMode = AdminProjectsFeedMode::projects;

    struct State : ObservableObject {
        explicit State(const AdminProjectsView& view)
            : feedMode(view.feedMode) {}

        const Ref<AdminProjectsViewModel> projects = make<AdminProjectsViewModel>();
        const Ref<AdminUploadsViewModel> uploads = make<AdminUploadsViewModel>();
        Published<AdminProjectsFeedMode> feedMode;
        // Sought among what is loaded.
        Published<QString> searchText;
        Published<bool> showCreateUpload = false;
        // Waits until the sheet has gone.
        std::optional<AdminProjectUploadOutcome> pendingCreateUploadOutcome;
        Published<std::optional<QString>> uploadDetailTarget;
        const ScrollProxy scroll;

        bool showsUploads() const { return feedMode == AdminProjectsFeedMode::uploads; }
        Task<> appear();
        Task<> refresh();
        Task<> loadUploadsOnce();
        Task<> createSheetChanged();
    };
    View body(const Ref<State>& s) const;
};
