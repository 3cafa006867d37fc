#pragma once

#include "Vantile/backend/DownloadResponse.h"

class NSBundleResourceRequest;

// Nothing is to be had without a download, and none was wanted.
class DownloadError final : public Error {
public:
    DownloadError();
};

// Fetches resources on demand, once for each identity and run of the program.
namespace DownloadManagerODR {

struct RequestObject {
    QString identity;
    Ref<NSBundleResourceRequest> request;
};

// Main loop only. `lazyDownloading`: fails unless the resources are already here.
Ref<DownloadResponse> download(const RequestObject& request, bool lazyDownloading);

} // namespace DownloadManagerODR
