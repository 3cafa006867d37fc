#pragma once

#include "Vantile/console/projects/AdminProjectsViewModel.h"

// What can be done to a project or an upload wherever its numbers stand, one thing at a time. Each screen of numbers
// has one. See ProjectActions.h for the menu.
class AdminStatsActionsViewModel final : public ObservableObject {
public:
    // What worked has changed the numbers around it: `reload` fetches them.
    explicit AdminStatsActionsViewModel(std::function<Task<>()> reload);

    Published<bool> isPerforming = false;
    Published<std::optional<QString>> errorMessage;

    // Nothing happens while another one is under way.
    Task<> retryUpload(QString uploadId);
    Task<> reindex(QString projectId);
    Task<> publishNow(QString projectId);
    Task<> unschedule(QString projectId);

    // Shows its screen, or the sheet in which its tags are changed.
    Published<std::optional<V2Project>> projectEditorTarget;
    Published<std::optional<V2Project>> projectTagEditContext;
    const Ref<AdminProjectsViewModel> projects = make<AdminProjectsViewModel>();

private:
    Task<> perform(Task<JSONValue> action);

    const std::function<Task<>()> reload;
};
