#pragma once

#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminPages.h"
#include "Vantile/console/projects/AdminProjectUpload.h"

// The projects of the catalogue, published or not, and what can be done to each. Whoever owns it shows its messages.
class AdminProjectsViewModel final : public AdminPages<V2Project> {
public:
    // What the next load asks for, beside the type of project that the whole console works on.
    Published<AdminPublishedFilter> publishedFilter = AdminPublishedFilter::all;
    Published<AdminScheduleStateFilter> scheduleFilter = AdminScheduleStateFilter::all;
    Published<AdminProjectSortOption> sortOption = AdminProjectSortOption::publishedAtDesc;
    Published<AdminPlatformFilter> platformFilter = AdminPlatformFilter::all;

    // Nothing failed, but somebody should look.
    Published<std::optional<QString>> warningMessage;

    Task<> publishNow(QString projectId);
    Task<> schedule(QString projectId, Date date);
    Task<> unschedule(QString projectId);
    Task<bool> delete_(QString projectId);
    Task<bool> removePlatform(QString projectId, V2ProjectPlatform platform);

    // None if there was nothing to do or something went wrong, which the messages tell.
    using Outcome = AdminProjectUploadOutcome;
    Task<std::optional<Outcome>> createProject(AdminProjectCreation creation);
    Task<std::optional<Outcome>> updateProject(AdminProjectUpdate update);

protected:
    Task<Page> fetch(qint64 offset) const override;

private:
    struct Messages {
        const char* queued;
        const char* notQueued;
    };
    Task<std::optional<Outcome>> report(Task<Outcome> work, Messages messages);
    void warnOfNoChanges();
};
