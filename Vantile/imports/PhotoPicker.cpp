#include "Vantile/imports/PhotoPicker.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/OrvaneProgressView.h"
#include "Vantile/imports/LivePhoto.h"
#include "Vantile/imports/copyPicked.h"
#include "Vantile/imports/unreadableFile.h"
#include "platform/declarative/Representable.h"
#include "platform/foundation/Continuation.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Task.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/media/AVAsset.h"
#include "platform/photos/PHAsset.h"
#include "platform/ui/UIButton.h"

using namespace Qt::StringLiterals;

namespace {

using Copy = std::optional<PickedAsset>;

const QString movie = "public.movie", image = "public.image";

// What another program has changed since it was picked is another photo or film, though it lies in the same place.
constexpr QChar beforeDate = u'@';

std::optional<QString> idOf(const PHPickerResult& result) {
    if (!result.assetIdentifier) return std::nullopt;
    const double changed = result.itemProvider.modificationDate().timeIntervalSince1970();
    return *result.assetIdentifier + beforeDate + QString::number(qint64(changed * 1000));
}

std::vector<QString> placesOf(std::vector<QString> ids) {
    for (QString& id : ids)
        id = id.section(beforeDate, 0, 0);
    return ids;
}

bool isReadable(const PickedAsset& copy) {
    return copy.isVideo ? !make<AVURLAsset>(copy.url)->tracks(AVMediaType::video).empty() : copy.picture != nullptr;
}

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

// Large photos take seconds. Whoever has picked a wrong one needn't wait for it.
Ref<UIButton> makeWayOut(UIView& over, std::function<void()> leave) {
    constexpr double belowMiddle = 170, untilItIsNeeded = 1;
    const auto button = make<UIButton>(UIButtonConfiguration::quiet(), localized("common.cancel_button"));
    button->on(UIControlEvents::touchUpInside, std::move(leave));
    button->pin(Anchor::centerX);
    button->pin(Anchor::centerY, belowMiddle);
    button->setHidden(true);
    over.addSubview(button);
    DispatchQueue::main().asyncAfter(untilItIsNeeded,
                                     weakly(button.get(), [](UIButton& button) { button.setHidden(false); }));
    return button;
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
            if (!results.empty()) {
                OrvaneProgressView::show(u"loading.title"_s);
                wayOut = makeWayOut(
                    *controller.view()->superview(),
                    [self = Weak<Coordinator>(this), controller = Weak<PHPickerViewController>(&controller)] {
                        const auto living = self.lock();
                        const auto picker = controller.lock();
                        if (living && picker) living->finish(*picker, {});
                    });
            }
            Task<>::start([self = Ref(this), controller = Ref(&controller), results] {
                return self->processResults(controller, results);
            });
        }

        Task<> processResults(Ref<PHPickerViewController> controller, std::vector<PHPickerResult> results) {
            const bool takesFilms = parent.filter != PHPickerFilter::images && parent.whyNoFilms.isEmpty();
            const bool takesLivePhotos = takesFilms && UserDefaults::standard().bool_(u"UseLivePhotosAsVideos"_s);
            std::vector<PickedAsset> assets;
            QString failure = u"photos.not_copied"_s;
            for (const PHPickerResult& result : results) {
                const NSItemProvider& provider = result.itemProvider;
                const bool isFilm = provider.hasItemConformingTo(movie);
                Copy copy = !isFilm && takesLivePhotos && provider.canLoadLivePhoto()
                                ? co_await copyPairedVideo(provider)
                                : co_await copied(provider, isFilm ? movie : image);
                if (!copy || !isReadable(*copy)) {
                    // It is damaged, or was there only when the list was made.
                    if (copy || !provider.isThere())
                        failure = unreadableFile(isFilm, provider.suggestedName()).localizedDescription();
                    continue;
                }
                copy->id = idOf(result);
                assets.push_back(*copy);
            }
            finish(*controller, assets, assets.size() < results.size() ? failure : QString());
        }

        // Once: what comes after the person has left is dropped.
        void finish(PHPickerViewController& controller, const std::vector<PickedAsset>& assets,
                    const QString& failure = {}) {
            if (std::exchange(isFinished, true)) return;
            if (const auto button = std::exchange(wayOut, nullptr)) {
                button->removeFromSuperview();
                OrvaneProgressView::hide();
            }
            // What the choice leads to finds the picker gone.
            controller.dismiss(true, [self = Ref(this), assets, failure] {
                if (self->parent.assetsPicked) self->parent.assetsPicked(assets);
                if (!failure.isEmpty()) OrvaneAlert("error.title", failure).cancelAction("common.ok_button").show();
            });
        }

        const PhotoPicker parent;
        bool isEnabled = true, isFinished = false;
        Ref<UIButton> wayOut;
    };

    Ref<PHPickerViewController> makeUIViewController(const Ref<Coordinator>& coordinator) const {
        const auto controller = make<PHPickerViewController>(
            PHPickerConfiguration{picker.maxCount, picker.filter, placesOf(picker.preselectedAssetIdentifiers),
                                  picker.emptyHint, picker.whyNoFilms});
        controller->delegate = coordinator;
        return controller;
    }
    void updateUIViewController(PHPickerViewController&, const Ref<Coordinator>&) const {}
};

} // namespace

View PhotoPicker::body() const {
    return Picker{*this};
}
