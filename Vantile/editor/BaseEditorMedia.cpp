#include "PellamFoundation/media/Assets.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/canvas/PageMedia.h"
#include "Vantile/catalogue/model/StickerURL.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/editor/unreadableFile.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/store/Project.h"
#include "Vantile/video/PhotoPicker.h"
#include "Vantile/video/TrimViewController.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/media/AVAsset.h"
#include "platform/ui/UISheetPresentationController.h"

#include <QFile>

namespace {

constexpr int mostPhotos = 10;

constexpr double longestClip = 300;

// Copies that the page has not taken by then go with the last one who knows them.
std::shared_ptr<const void> leftovers(const std::vector<PickedAsset>& assets) {
    return {nullptr, [assets](std::nullptr_t) {
                for (const PickedAsset& asset : assets)
                    QFile::remove(asset.url.toLocalFile());
            }};
}

template <class Item>
std::optional<QString> assetOf(const Ref<EditorPreviewModel>& background) {
    const auto item = background ? as<Item>(background->item.get()) : nullptr;
    return item ? item->assetID : std::nullopt;
}

// Two files without an id are not the same.
bool isSame(const PickedAsset& asset, const std::optional<QString>& id) {
    return id && !id->isEmpty() && asset.id == *id;
}

} // namespace

// The whole page

void BaseEditorViewController::presentBackgroundPicker() {
    finishTool();
    AnalyticsProvider::reportEvent("Editor", "ShowBackgroundController");
    const Ref<EditorPreviewModel> background = page()->backgroundModel;
    std::optional<QString> shown;
    PhotoPicker picker;
    if (page()->videoAsset.get()) {
        picker.filter = PHPickerFilter::videos;
        shown = assetOf<VideoItem>(background);
    } else if (page()->backgroundPhoto.get()) {
        picker.filter = PHPickerFilter::images;
        shown = assetOf<ImageItem>(background);
    } else if (project->numberOfPages > 1) {
        picker.filter = PHPickerFilter::images;
    }
    if (shown) picker.preselectedAssetIdentifiers = {*shown};
    picker.assetsPicked = weakly(this, [shown](auto& self, const std::vector<PickedAsset>& assets) {
        self.backgroundAssetsPicked(assets, shown);
    });
    present(make<UIHostingController>(picker), true);
}

void BaseEditorViewController::backgroundAssetsPicked(const std::vector<PickedAsset>& assets,
                                                      const std::optional<QString>& previousAssetID) {
    const auto copies = leftovers(assets);
    if (assets.empty() || isSame(assets.front(), previousAssetID)) return;
    const PickedAsset& asset = assets.front();
    const std::function<void(const std::optional<CMTimeRange>&)> take =
        weakly(this, [asset, copies](auto& self, const std::optional<CMTimeRange>& range) {
            PageMedia media{.file = asset.url, .isVideo = asset.isVideo, .assetID = asset.id};
            if (range) {
                media.trimStart = range->start.seconds();
                media.trimDuration = range->duration.seconds();
            }
            try {
                if (!setBackgroundMedia(*self.page(), media)) self.showFailure(unreadableFile(media.isVideo));
            } catch (const Error& error) {
                self.showFailure(error);
            }
        });
    if (asset.isVideo) return chooseLength(asset, take);
    take(std::nullopt);
}

void BaseEditorViewController::chooseLength(const PickedAsset& film,
                                            std::function<void(const std::optional<CMTimeRange>&)> use) {
    const auto copies = leftovers({film});
    const auto asset = make<AVURLAsset>(film.url);
    if (asset->tracks(AVMediaType::video).empty()) return showFailure(unreadableFile(true));
    if (videoDuration(*asset).seconds() <= longestClip) return use(std::nullopt);
    presentTrimmer(film.url, std::nullopt, [use, copies](const CMTimeRange& range) { use(range); });
}

void BaseEditorViewController::presentTrimmer(const QUrl& film, const std::optional<CMTimeRange>& initialRange,
                                              std::function<void(const CMTimeRange&)> use) {
    const auto trimmer = make<TrimViewController>(film, initialRange);
    trimmer->saveHandler = [screen = Weak<TrimViewController>(trimmer), use](const QUrl&, const CMTimeRange& range) {
        if (const auto open = screen.lock()) open->dismiss(true);
        use(range);
    };
    present(trimmer, true);
}

// Photos on the page

void BaseEditorViewController::presentPhotoStickerPicker() {
    finishTool();
    AnalyticsProvider::reportEvent("Editor", "ShowPhotoStickerController");
    PhotoPicker picker{.maxCount = mostPhotos, .filter = PHPickerFilter::images};
    picker.assetsPicked =
        weakly(this, [](auto& self, const std::vector<PickedAsset>& assets) { self.photoStickersPicked(assets); });
    const auto screen = make<UIHostingController>(picker);
    using Detent = UISheetPresentationController::Detent;
    screen->sheetPresentationController()->setDetents({Detent::medium(), Detent::large()});
    present(screen, true);
}

void BaseEditorViewController::photoStickersPicked(const std::vector<PickedAsset>& assets) {
    const auto copies = leftovers(assets);
    std::vector<PhotoStickerURL> photos;
    for (const PickedAsset& asset : assets)
        if (!asset.isVideo) photos.emplace_back(asset.url, asset.id);
    std::vector<const StickerURL*> pictures;
    for (const PhotoStickerURL& photo : photos)
        pictures.push_back(&photo);
    addStickers(pictures);
}

void BaseEditorViewController::addStickers(const std::vector<const StickerURL*>& pictures) {
    std::optional<Error> failure;
    for (const StickerURL* picture : pictures) {
        try {
            if (!addStickerItem(*picture)) failure = unreadableFile(false);
        } catch (const Error& error) {
            failure = error;
        }
    }
    if (failure) showFailure(*failure);
}

void BaseEditorViewController::presentPhotoReplacement(const Ref<PreviewRenderView>& view) {
    const auto sticker = as<Sticker>(view->item());
    if (!sticker) return;
    finishTool();
    AnalyticsProvider::reportEvent("Editor", "ShowAssetChangeController");
    PhotoPicker picker{.filter = PHPickerFilter::images};
    if (sticker->assetID) picker.preselectedAssetIdentifiers = {*sticker->assetID};
    picker.assetsPicked = weakly(this, [view](auto& self, const std::vector<PickedAsset>& assets) {
        self.replacementPhotoPicked(assets, view);
    });
    present(make<UIHostingController>(picker), true);
}

void BaseEditorViewController::replacementPhotoPicked(const std::vector<PickedAsset>& assets,
                                                      const Ref<PreviewRenderView>& view) {
    const auto copies = leftovers(assets);
    const auto sticker = as<Sticker>(view->item());
    if (assets.empty() || assets.front().isVideo || !sticker || isSame(assets.front(), sticker->assetID)) return;
    if (!replacePhoto(*view->model, PhotoStickerURL(assets.front().url, assets.front().id)))
        showFailure(unreadableFile(false));
}
