#include "Vantile/backend/DownloadResponse.h"

Ref<DownloadResponse> DownloadResponse::onCompletion(Completion handler) {
    if (state == DownloadState::downloaded) {
        if (handler) handler(std::nullopt);
    } else {
        completionHandler = std::move(handler);
    }
    return this;
}

void DownloadResponse::report(double fraction) {
    // As a float 0.29 is 29 %, as a double it would be 28.
    const int percentage = int(float(fraction) * 100);
    if (const auto handler = downloadingProgressHandler) handler(percentage);
}

void DownloadResponse::finish(const std::optional<Error>& error) {
    state = error ? DownloadState::failed : DownloadState::downloaded;
    // Finished downloads are remembered, those who waited for them are not.
    downloadingProgressHandler = nullptr;
    if (const auto handler = std::exchange(completionHandler, nullptr)) handler(error);
}
