/*
 * Presents the system's photo picker in a declarative view and turns the selection into copied
 * files. The coordinator takes the picker's answer, copies the items one after another while a
 * progress view is shown, then dismisses the picker. Only when it is gone are the copies handed to
 * assetsPicked, followed by an alert if some are missing.
 */
#include "Vantile/video/PhotoPicker.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/OrvaneProgressView.h"
#include "Vantile/video/copyPickedFile.h"
#include "platform/declarative/Representable.h"
#include "platform/foundation/Continuation.h"
#include "platform/foundation/Task.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/photos/PHAsset.h"

#include <algorithm>

namespace {

using Copy = std::optional<QUrl>;

const QString movie = QStringLiteral("public.movie"), image = QStringLiteral("public.image");

// Turns the provider's callback into something to wait for. The copy is made within the callback,
// because the provider removes its temporary file once that returns. A missing file also resumes
// the wait, with nothing, so that the caller never hangs on it.
Task<Copy> copied(NSItemProvider provider, QString type, std::function<Copy(const QUrl&)> copy) {
    co_return co_await continuation<Copy>([&](const Continuation<Copy>& answer) {
        provider.loadFileRepresentation(type, [answer, copy](const std::optional<QUrl>& file) {
            answer.resume(file ? copy(*file) : std::nullopt);
        });
    });
}

Copy copyMovie(const QUrl& file) {
    return copyPickedFile(file, QStringLiteral("mov"));
}

// Takes the first paired video among the live photo's resources and copies it on the pool. Without
// one the result is empty, and the item counts as not copied.
Task<Copy> copyPairedVideo(NSItemProvider provider) {
    for (const PHAssetResource& resource : provider.livePhoto()) {
        if (resource.type == PHAssetResourceType::pairedVideo)
            co_return co_await onPool([url = resource.url] { return copyMovie(url); });
    }
    co_return std::nullopt;
}

struct Picker {
    PhotoPicker picker;

    // Accepts one selection.
    struct Coordinator final : Object, PHPickerViewControllerDelegate {
        explicit Coordinator(const Picker& view)
            : parent(view.picker) {}

        void pickerDidFinishPicking(PHPickerViewController& controller,
                                    const std::vector<PHPickerResult>& results) override {
            // Only the first answer counts. The picker stays on screen during the copying, so
            // another tap could otherwise start a second run.
            if (!std::exchange(isEnabled, false)) return;
            controller.view()->setUserInteractionEnabled(false);
            controller.view()->setAlpha(0.4);
            if (!results.empty()) OrvaneProgressView::show(QStringLiteral("viewer.downloading"));
            // The references keep coordinator and picker alive until the copying is done.
            Task<>::start([self = Ref(this), controller = Ref(&controller), results] {
                return self->processResults(controller, results);
            });
        }

        Task<> processResults(Ref<PHPickerViewController> controller, std::vector<PHPickerResult> results) {
            // A live photo counts as a video only if the setting is on and the picker isn't
            // limited to images.
            const bool takesLivePhotos = parent.filter != PHPickerFilter::images &&
                                         UserDefaults::standard().bool_(QStringLiteral("UseLivePhotosAsVideos"));
            std::vector<PickedAsset> assets;
            for (const PHPickerResult& result : results) {
                const NSItemProvider& provider = result.itemProvider;
                const bool isLive = takesLivePhotos && provider.canLoadLivePhoto();
                const bool isVideo = provider.hasItemConformingTo(movie) || isLive;
                Copy copy;
                // A movie file comes first, so an item that offers both a movie and a live photo
                // is copied as the movie.
                if (provider.hasItemConformingTo(movie)) {
                    copy = co_await copied(provider, movie, copyMovie);
                } else if (isLive) {
                    copy = co_await copyPairedVideo(provider);
                } else {
                    copy = co_await copied(provider, image, copyPickedPhoto);
                }
                // What failed is left out, and the others keep the order of the selection.
                if (copy) assets.push_back({*copy, result.assetIdentifier, isVideo});
            }
            // Under the same condition as the call that showed it, so the two stay paired.
            if (!results.empty()) OrvaneProgressView::hide();
            // What the choice leads to finds the picker gone.
            controller->dismiss(true, [self = Ref(this), assets, isComplete = assets.size() == results.size()] {
                if (self->parent.assetsPicked) self->parent.assetsPicked(assets);
                if (!isComplete)
                    OrvaneAlert("error.title", "photos.not_copied").cancelAction("common.ok_button").show();
            });
        }

        const PhotoPicker parent;
        bool isEnabled = true;
    };

    Ref<PHPickerViewController> makeUIViewController(const Ref<Coordinator>& coordinator) const {
        const auto controller = make<PHPickerViewController>(
            PHPickerConfiguration{picker.maxCount, picker.filter, picker.preselectedAssetIdentifiers});
        controller->delegate = coordinator;
        return controller;
    }
    void updateUIViewController(PHPickerViewController&, const Ref<Coordinator>&) const {}
};

} // namespace

View PhotoPicker::body() const {
    return Picker{*this};
}
