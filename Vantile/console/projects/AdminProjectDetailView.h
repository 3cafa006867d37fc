#pragma once

#include "Vantile/console/projects/AdminProjectsViewModel.h"
#include "platform/declarative/View.h"

// A project of the catalogue: when it is published, its files, and the way out. What becomes of all that is told by
// whoever owns the model.
struct AdminProjectDetailView {
    V2Project project;
    Ref<AdminProjectsViewModel> model;

    struct State : ObservableObject {
        State();

        Published<Date> scheduleDate;
        Published<bool> showDeleteConfirm = false;
        Published<std::optional<V2ProjectPlatform>> removePlatformTarget;
        Published<bool> showUpdateUpload = false;
        // Waits until the sheet has gone.
        std::optional<AdminProjectUploadOutcome> pendingUploadOutcome;
        Published<std::optional<QString>> uploadDetailTarget;

        Task<> uploadSheetChanged(Ref<AdminProjectsViewModel> model);
    };
    View body(const Ref<State>& s) const;
};

// The same in a list, with a way there.
View AdminProjectRowView(const V2Project& project, const Ref<AdminProjectsViewModel>& model);
