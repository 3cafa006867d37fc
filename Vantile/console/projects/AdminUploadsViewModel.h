#pragma once

#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminPages.h"
#include "Vantile/console/projects/AdminProjectUpload.h"

// What was uploaded, and how far the backend has come with it.
class AdminUploadsViewModel final : public AdminPages<AdminProjectsAPI::UploadsListItem> {
public:
    // What the next load asks for.
    Published<AdminUploadStatusFilter> statusFilter = AdminUploadStatusFilter::all;
    Published<AdminPlatformFilter> platformFilter = AdminPlatformFilter::all;

protected:
    Task<Page> fetch(qint64 offset) const override;
};

// One upload. As long as the backend has work with it, it is looked at again every few seconds; that ends with the
// model.
class AdminUploadDetailViewModel final : public ObservableObject {
public:
    explicit AdminUploadDetailViewModel(const QString& uploadId)
        : uploadId(uploadId) {}
    ~AdminUploadDetailViewModel() override { nextLook.cancel(); }

    Published<std::optional<V2UploadDetails>> details;
    Published<bool> isLoading = false;
    Published<std::optional<QString>> errorMessage;

    Task<> load();
    Task<> retry();

    const QString uploadId;

private:
    void lookAgainLater();

    TaskHandle nextLook;
    // Tells late answers from those that are still wanted.
    unsigned looks = 0;
};
