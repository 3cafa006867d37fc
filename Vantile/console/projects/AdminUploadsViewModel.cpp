/*
 * Loads pages of uploads for a list and keeps the details of one upload up to date. The list side
 * turns its two filters and an offset into a single request. The detail side runs in a circle:
 * load() stores the answer and plans another look, which calls load() again while the status is
 * pending or processing, and retry() enters the same circle once its request has gone through.
 */
#include "Vantile/console/projects/AdminUploadsViewModel.h"

namespace {

constexpr qint64 pageLength = 30;
constexpr double pauseBetweenLooks = 3;

} // namespace

auto AdminUploadsViewModel::fetch(qint64 offset) const -> Task<Page> {
    const AdminUploadStatusFilter status = statusFilter;
    return adminProjects().listUploads(
        {.status = status == AdminUploadStatusFilter::all ? std::nullopt : std::optional(rawValue(status)),
         .platform = platformOf(platformFilter),
         .limit = pageLength,
         .offset = offset});
}

Task<> AdminUploadDetailViewModel::load() {
    const Ref alive(this);
    // If a second load starts while the first still waits, the first finds 1 != 2 on its return
    // and leaves details, isLoading and the planned look to the second.
    const unsigned number = ++looks;
    isLoading = true;
    try {
        const V2UploadDetails now = co_await adminProjects().uploadDetails(uploadId);
        if (number != looks) co_return;
        details = now;
        errorMessage = std::nullopt;
    } catch (const Error& error) {
        if (number != looks) co_return;
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
    }
    isLoading = false;
    lookAgainLater();
}

Task<> AdminUploadDetailViewModel::retry() {
    const Ref alive(this);
    try {
        co_await adminProjects().retryUploads({uploadId});
    } catch (const Error& error) {
        if (!isCancellation(error)) errorMessage = adminErrorMessage(error);
        co_return;
    }
    co_await load();
}

void AdminUploadDetailViewModel::lookAgainLater() {
    nextLook.cancel();
    const auto& known = details.get();
    const bool isInWork =
        known && (known->status == V2UploadStatus::pending || known->status == V2UploadStatus::processing);
    if (!isInWork) return;
    // Only a weak reference is held during the sleep, so a planned look does not keep the model
    // alive.
    nextLook = Task<>::start([weak = Weak<AdminUploadDetailViewModel>(this)]() -> Task<> {
        co_await Task<>::sleep(pauseBetweenLooks);
        if (const Ref self = weak.lock()) co_await self->load();
    });
}
