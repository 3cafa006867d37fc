#include "Vantile/catalogue/model/DownloadManagerODR.h"

#include "platform/foundation/Logging.h"
#include "platform/foundation/NSBundleResourceRequest.h"

#include <map>

using namespace Qt::StringLiterals;

namespace {

class ResourcesResponse final : public DownloadResponse {
public:
    ResourcesResponse(const DownloadManagerODR::RequestObject& request, bool lazyDownloading)
        : DownloadResponse(request.identity)
        , request(request.request)
        , lazyDownloading(lazyDownloading) {}

    void start();

private:
    void fetch();
    void end(const std::optional<Error>& error);

    const Ref<NSBundleResourceRequest> request;
    const bool lazyDownloading;
    Token progress;
};

// Where a screen is only drawn for its designer, nothing is fetched.
bool isDesignTimePreview() {
    static const bool isIt = qEnvironmentVariable("XCODE_RUNNING_FOR_PREVIEWS") == u"1" ||
                             qEnvironmentVariable("XCODE_RUNNING_FOR_PLAYGROUNDS") == u"1";
    return isIt;
}

void ResourcesResponse::start() {
    if (isDesignTimePreview()) return end(DownloadError());
    // Before the request starts, since it reports from other threads.
    progress = request->fractionCompleted.sink([weak = Weak<ResourcesResponse>(this)](double fraction) {
        DispatchQueue::main().async([weak, fraction] {
            if (const auto self = weak.lock()) self->report(fraction);
        });
    });
    request->conditionallyBeginAccessingResources([self = Ref(this)](bool isAvailable) {
        if (isAvailable) {
            self->end(std::nullopt);
        } else if (self->lazyDownloading) {
            self->end(DownloadError());
        } else {
            self->fetch();
        }
    });
}

void ResourcesResponse::fetch() {
    request->beginAccessingResources([self = Ref(this)](const std::optional<Error>& error) {
        if (error) print(u"%1 did not arrive: %2"_s.arg(self->identity, error->localizedDescription()));
        self->end(error);
    });
}

void ResourcesResponse::end(const std::optional<Error>& error) {
    DispatchQueue::main().async([self = Ref(this), error] {
        self->finish(error);
        self->progress = {};
    });
}

} // namespace

DownloadError::DownloadError()
    : Error(u"DownloadError"_s, 1, u"The resources are not on this device."_s) {}

Ref<DownloadResponse> DownloadManagerODR::download(const RequestObject& request, bool lazyDownloading) {
    static auto& responsesByIdentity = *new std::map<QString, Ref<ResourcesResponse>>();
    Ref<ResourcesResponse>& known = responsesByIdentity[request.identity];
    if (known && known->downloadState() != DownloadState::failed) return known;
    known = make<ResourcesResponse>(request, lazyDownloading);
    known->start();
    return known;
}
