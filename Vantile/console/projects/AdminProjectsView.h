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
        Published<QString> searchText;
        // The rest of the list is on its way, since the server does not seek.
        Published<bool> isSeeking = false;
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
        Task<> seek();

    private:
        // Only the newest one goes on.
        unsigned seeks = 0;
    };
    View body(const Ref<State>& s) const;
};
