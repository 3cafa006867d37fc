/*
 * Sends single actions on a project or an upload to the backend and has the numbers fetched anew
 * when one succeeds. The public methods only choose the call; perform runs it, with isPerforming
 * as the lock and errorMessage as the result for the screen.
 */
#include "Vantile/console/numbers/AdminStatsActionsViewModel.h"

AdminStatsActionsViewModel::AdminStatsActionsViewModel(std::function<Task<>()> reload)
    : reload(std::move(reload)) {}

Task<> AdminStatsActionsViewModel::retryUpload(QString uploadId) {
    return perform(adminProjects().retryUploads({uploadId}));
}

Task<> AdminStatsActionsViewModel::reindex(QString projectId) {
    return perform(adminProjects().reindex({projectId}, false));
}

Task<> AdminStatsActionsViewModel::publishNow(QString projectId) {
    return perform(adminProjects().publishNow(projectId));
}

Task<> AdminStatsActionsViewModel::unschedule(QString projectId) {
    return perform(adminProjects().unschedule(projectId));
}

Task<> AdminStatsActionsViewModel::perform(Task<JSONValue> action) {
    const Ref alive(this);
    if (isPerforming) co_return;
    isPerforming = true;
    errorMessage = std::nullopt;
    std::optional<QString> message;
    try {
        co_await std::move(action);
    } catch (const Error& error) {
        message = adminErrorMessage(error);
    }
    errorMessage = message;
    isPerforming = false;
    // Comes after isPerforming is cleared, so the menu is usable again while the numbers load. A
    // failed action skips it.
    if (!message) co_await reload();
}
