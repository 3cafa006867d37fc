#pragma once

#include "Vantile/console/projects/AdminProjectsViewModel.h"
#include "platform/declarative/View.h"

// The way to a project's numbers, where the screens around know one.
inline const EnvironmentKey<std::function<View(const V2Project&)>> projectNumbers;

// A project of the catalogue: when it is published, its files, and the way out. What becomes of all that is told by
// whoever owns the model.
struct AdminProjectDetailView {
    V2Project project;
    Ref<AdminProjectsViewModel> model;

    struct State : ObservableObject {
        State();

        Published<Date> scheduleDate;
        bool hasAppeared = false;
        Published<bool> showDeleteConfirm = false;
        Published<std::optional<V2ProjectPlatform>> removePlatformTarget;
        Published<bool> showUpdateUpload = false;
        // Waits until the sheet has gone.
        std::optional<AdminProjectUploadOutcome> pendingUploadOutcome;
        Published<std::optional<QString>> uploadDetailTarget;

        // As it is since it was changed here: it need not be in the owner's list anymore.
        Published<std::optional<V2Project>> changed;

        Task<> perform(Task<> change, QString projectId);
        Task<> uploadSheetChanged(Ref<AdminProjectsViewModel> model, QString projectId);
        Task<> uploadDetailChanged(QString projectId);

    private:
        Task<> refresh(QString projectId);

        // Tells late answers from those that are still wanted.
        unsigned looks = 0;
    };
    View body(const Ref<State>& s) const;
};

// The same in a list, with a way there.
View AdminProjectRowView(const V2Project& project, const Ref<AdminProjectsViewModel>& model);
