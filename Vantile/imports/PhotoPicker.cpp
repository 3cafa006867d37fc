#include "Vantile/imports/PhotoPicker.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/OrvaneProgressView.h"
#include "Vantile/imports/LivePhoto.h"
#include "Vantile/imports/copyPicked.h"
#include "platform/declarative/Representable.h"
#include "platform/foundation/Continuation.h"
#include "platform/foundation/Task.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/photos/PHAsset.h"

namespace {

using Copy = std::optional<PickedAsset>;

const QString movie = "public.movie", image = "public.image";

Task<Copy> copied(NSItemProvider provider, QString type) {
    co_return co_await continuation<Copy>([&](const Continuation<Copy>& answer) {
        provider.loadFileRepresentation(type, [answer](const std::optional<QUrl>& file) {
            answer.resume(file ? copyPicked(*file) : std::nullopt);
        });
    });
}

Task<Copy> copyPairedVideo(NSItemProvider provider) {
    co_return co_await continuation<Copy>([&](const Continuation<Copy>& answer) {
        extractLivePhoto(provider.livePhoto(), [answer](const std::optional<LivePhotoResources>& files) {
            if (!files) return answer.resume(std::nullopt);
            answer.resume(PickedAsset{.url = files->pairedVideo, .isVideo = true, .leftover = files->leftover});
        });
    });
}

struct Picker {
    PhotoPicker picker;

    // Accepts one selection.
    struct Coordinator final : Object, PHPickerViewControllerDelegate {
        explicit Coordinator(const Picker& view)
            : parent(view.picker) {}

        void pickerDidFinishPicking(PHPickerViewController& controller,
                                    const std::vector<PHPickerResult>& results) override {
            if (!std::exchange(isEnabled, false)) return;
            controller.view()->setUserInteractionEnabled(false);
            controller.view()->setAlpha(0.4);
            if (!results.empty()) OrvaneProgressView::show(QStringLiteral("loading.title"));
            Task<>::start([self = Ref(this), controller = Ref(&controller), results] {
                return self->processResults(controller, results);
            });
        }

        Task<> processResults(Ref<PHPickerViewController> controller, std::vector<PHPickerResult> results) {
            const bool takesLivePhotos = parent.filter != PHPickerFilter::images &&
                                         UserDefaults::standard().bool_(QStringLiteral("UseLivePhotosAsVideos"));
            std::vector<PickedAsset> assets;
            for (const PHPickerResult& result : results) {
                const NSItemProvider& provider = result.itemProvider;
                const bool isFilm = provider.hasItemConformingTo(movie);
                Copy copy = !isFilm && takesLivePhotos && provider.canLoadLivePhoto()
                                ? co_await copyPairedVideo(provider)
                                : co_await copied(provider, isFilm ? movie : image);
                if (!copy) continue;
                copy->id = result.assetIdentifier;
                assets.push_back(*copy);
            }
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
