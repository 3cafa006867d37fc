/*
 * Asks the system for the model as an on-demand resource and holds on to the request that
 * succeeded, which is what isReady looks at. Answers are moved to the main queue, and completion
 * is not called if the downloader is gone by then.
 */
#include "PhotoEditorKit/ModelDownloader.h"

#include "PhotoEditorKit/LaMaImageInpenting.h"
#include "platform/foundation/NSBundleResourceRequest.h"

namespace {

Ref<NSBundleResourceRequest> requestForModel() {
    return make<NSBundleResourceRequest>(std::set{LaMaImageInpenting::modelName()});
}

} // namespace

void ModelDownloader::checkAvailable(std::function<void(bool)> completion) {
    const auto asked = requestForModel();
    asked->conditionallyBeginAccessingResources([=, weak = Weak<ModelDownloader>(this)](bool isAvailable) {
        DispatchQueue::main().async([=] {
            const auto self = weak.lock();
            if (!self) return;
            // Resources may be purged once no request uses them, so the successful one is kept.
            if (isAvailable) self->request = asked;
            completion(isAvailable);
        });
    });
}

void ModelDownloader::download(std::function<void(double)> tell,
                               std::function<void(const std::optional<Error>&)> completion) {
    const auto asked = requestForModel();
    asked->loadingPriority = NSBundleResourceRequest::loadingPriorityUrgent;
    // The token keeps the subscription to the progress; it is cleared when the download ends.
    progress = asked->fractionCompleted.sink(
        [tell = std::move(tell)](double part) { DispatchQueue::main().async([=] { tell(part); }); });
    asked->beginAccessingResources([=, weak = Weak<ModelDownloader>(this)](const std::optional<Error>& error) {
        DispatchQueue::main().async([=] {
            const auto self = weak.lock();
            if (!self) return;
            self->progress = {};
            // After an error `request` stays as it was, so a failed attempt does not make the
            // model count as ready.
            if (!error) self->request = asked;
            completion(error);
        });
    });
}
