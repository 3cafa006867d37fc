/*
 * Fetches the projects page by page and carries out the actions on them. fetch turns the published
 * filters into a query, and the simple actions go through perform with a text for success.
 * Creating and updating first refuse work without changes, then go through report, which turns an
 * outcome or an error into one of the published messages.
 */
#include "Vantile/console/projects/AdminProjectsViewModel.h"

#include "Vantile/admin/AdminContextStore.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

namespace {

constexpr qint64 pageLength = 30;

// Three answers: nothing for no restriction, true for published projects and false for the others.
std::optional<bool> isPublished(AdminPublishedFilter filter) {
    return filter == AdminPublishedFilter::all ? std::nullopt
                                               : std::optional(filter == AdminPublishedFilter::published);
}

} // namespace

// The filters are read at the time of each call. After a change the list has to be loaded from its
// start, or pages of two different queries would be mixed.
auto AdminProjectsViewModel::fetch(qint64 offset) const -> Task<Page> {
    // A filter by schedule shows published and unpublished projects together.
    const bool isAnySchedule = scheduleFilter == AdminScheduleStateFilter::all;
    // With a schedule chosen, a published filter set to published is still sent as nothing.
    return adminProjects().list({.published = isAnySchedule ? isPublished(publishedFilter) : std::nullopt,
                                 .scheduleState = rawValue(scheduleFilter.get()),
                                 .sort = rawValue(sortOption.get()),
                                 .projectType = AdminContextStore::shared()->selectedProjectType,
                                 .platform = platformOf(platformFilter),
                                 .limit = pageLength,
                                 .offset = offset});
}

Task<> AdminProjectsViewModel::publishNow(QString projectId) {
    co_await perform(adminProjects().publishNow(projectId), localized("admin.projects.action.publishNowSuccess"));
}

// A date equal to the present moment is refused too. In that case only the error message is set
// and no request is made.
Task<> AdminProjectsViewModel::schedule(QString projectId, Date date) {
    // Nothing would ever publish it.
    if (date <= Clock::current().now()) {
        errorMessage = localized("admin.projects.action.schedulePast");
        co_return;
    }
    co_await perform(adminProjects().schedule(projectId, date), localized("admin.projects.action.scheduleSuccess"));
}

Task<> AdminProjectsViewModel::unschedule(QString projectId) {
    co_await perform(adminProjects().unschedule(projectId), localized("admin.projects.action.unscheduleSuccess"));
}

// Hands the result of perform to the caller, which the actions above drop.
Task<bool> AdminProjectsViewModel::delete_(QString projectId) {
    co_return co_await perform(adminProjects().delete_(projectId), localized("admin.projects.action.deleteSuccess"));
}

Task<bool> AdminProjectsViewModel::removePlatform(QString projectId, V2ProjectPlatform platform) {
    return perform(adminProjects().removePlatform(projectId, platform),
                   format(localized("admin.projects.action.removePlatformSuccess"), {title(platform)}));
}

// A new project needs at least one file; without any, the warning is set and nothing is sent.
auto AdminProjectsViewModel::createProject(AdminProjectCreation creation) -> Task<std::optional<Outcome>> {
    if (creation.selections.empty()) {
        warnOfNoChanges();
        co_return std::nullopt;
    }
    co_return co_await report(sendToCatalogue(std::move(creation)),
                              {"admin.projects.upload.createSuccess", "admin.projects.upload.createPendingNotQueued"});
}

auto AdminProjectsViewModel::updateProject(AdminProjectUpdate update) -> Task<std::optional<Outcome>> {
    // An update without changes is stopped only as long as a platform remains. If none remains, it
    // goes on to sendToCatalogue even when it is empty.
    if (update.isEmpty() && !update.remainingPlatforms().empty()) {
        warnOfNoChanges();
        co_return std::nullopt;
    }
    co_return co_await report(sendToCatalogue(std::move(update)),
                              {"admin.projects.upload.updateQueued", "admin.projects.upload.updatePendingNotQueued"});
}

// Awaits the work inside the try, so that an Error thrown there becomes a message and an empty
// result. The texts are bare pointers that are read after the wait, so they must be literals or
// live as long.
auto AdminProjectsViewModel::report(Task<Outcome> work, Messages messages) -> Task<std::optional<Outcome>> {
    const Ref alive(this);
    Outcome outcome;
    try {
        outcome = co_await std::move(work);
    } catch (const Error& error) {
        // A cancelled task shows no error, but its caller gets the same empty result as after a
        // failure.
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
        co_return std::nullopt;
    }
    // One flag picks both the text and the place: a queued upload gives a status message, one that
    // was not queued gives a warning. Both name the upload by its id.
    if (const auto uploadId = outcome.focusUploadId()) {
        const char* const text = outcome.enqueued ? messages.queued : messages.notQueued;
        (outcome.enqueued ? statusMessage : warningMessage) = format(localized(QString::fromLatin1(text)), {*uploadId});
    } else {
        // No upload to follow means that the change has already been made, for a creation as for
        // an update.
        statusMessage = localized("admin.projects.upload.updatedSync");
    }
    co_return outcome;
}

void AdminProjectsViewModel::warnOfNoChanges() {
    warningMessage = localized("admin.projects.upload.noChanges");
}
