/*
 * Ties the elements of a page to its project folder and loads the media that the page shows.
 * attachToProjectFolder hands the folder to everything on the page before it asks for the
 * background's pictures. takeFiles is for elements that come from elsewhere: it remembers their
 * old folder, gives them the new one and copies or writes the files they need. The background's
 * photo or video sets the shape of the page, so the order of these assignments matters. The page
 * thumbnail is read on another queue and set on the main one.
 */
#include "PellamFoundation/media/Assets.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/ProjectFile.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"
#include "platform/media/AVAsset.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Whether the photo's project has the file, or gets it from the one that the photo comes from.
bool bring(const TransformableItem& photo, const QString& name, const std::optional<QUrl>& from) {
    const auto file = projectFile(from, name), target = projectFile(photo.projectURL, name);
    // Either address is missing when there is no folder to build it from, and then nothing can be
    // copied.
    if (!file || !target) return false;
    try {
        // A file that is already in place counts as brought, whether or not the source still
        // exists.
        if (!FileManager::fileExists(*target)) FileManager::copyItem(*file, *target);
        return true;
    } catch (const Error& error) {
        print(u"A picture of a copied photo stays behind: "_s + error.localizedDescription());
        return false;
    }
}

// Files are never written again, so copies in one project share those of their edits.
void bringEdits(TransformableItem& photo, const QByteArray& state, const std::optional<QUrl>& from) {
    const auto names = photoEditFiles(state);
    const auto isThere = [&](const QString& name) { return bring(photo, name, from); };
    // Edits that name no files depend on no folder and can be set as they are.
    if (names.empty()) return setPhotoEdits(photo, state);
    // If all files are there, the state stays as it is, since the names are the same in the new
    // folder. At the first one that cannot be brought, the state is rewritten with the help of the
    // old folder.
    if (!std::ranges::all_of(names, isThere)) photo.photoEditState = withPhotoEditFiles(state, from);
}

// What was cut away can be brought back on the copy, too. Its picture has a new name, or a new project.
void bringGround(TransformableItem& photo, CutoutSource source, const std::optional<QUrl>& from) {
    const auto isThere = [&](const QString& name) { return bring(photo, name, from); };
    // Reads the name that the picture has now, so this must run after storePicture, which may have
    // given it a new one.
    source.cutout = photo.pictureName().value_or(QString());
    // The original can be done without, but without the photo the whole source is dropped.
    if (source.original && !isThere(*source.original)) source.original.reset();
    photo.cutoutSource = isThere(source.photo) ? std::optional(source) : std::nullopt;
}

// That of a copy, which has brought it along.
void storePicture(const Ref<Sticker>& sticker) {
    // Only a sticker that carries its picture within itself has something to write. A missing mask
    // is allowed and does nothing.
    if (!sticker || !sticker->serializedImageData) return;
    // A fresh name keeps the copy from writing over the file of the one it was copied from.
    sticker->imageName = uuidString() + u".webp"_s;
    sticker->storeInlineImage();
}

} // namespace

void EditorModel::attachToProjectFolder() {
    const auto giveFolderToCells = [this](const Ref<CollageInfo>& collage) {
        if (!collage) return;
        for (const auto& cell : collage->items)
            cell->projectURL = projectURL;
    };
    for (const auto& layer : {backdropModel.get(), backgroundModel.get()}) {
        if (layer) giveFolder(*layer);
    }
    for (const auto& clip : videoClips) {
        clip->projectURL = projectURL;
        giveFolderToCells(clip->collageInfo);
    }
    // Needs only the page's own folder, and a thumbnail that is already there is kept.
    if (!pageThumbnail) loadPageThumbnail();
    migrateBackgroundPlacement();
    for (const auto& model : previewModels.get())
        giveFolder(*model);
    for (const auto& group : rootGroup->allGroups())
        giveFolder(*group);

    const Ref<ItemIdentifiable> background = backgroundModel ? backgroundModel->item.get() : nullptr;
    const auto photo = as<ImageItem>(background);
    const auto video = as<VideoItem>(background);
    // The cells need their folder before the background is asked for its picture below.
    giveFolderToCells(photo ? photo->collageInfo : video ? video->collageInfo : nullptr);
    // A file that is missing may come back: until then the page keeps its shape.
    const double shape = originalRatio;
    if (photo && photo->smallImage()) backgroundPhoto = photo->smallImage();
    if (video) videoAsset = video->asset();
    // Setting the asset may have changed the shape. Without a picture track it says nothing about
    // it, so the shape from before is put back.
    if (videoAsset && videoAsset->tracks(AVMediaType::video).empty()) originalRatio = shape;
}

// Only changes where files are looked for and copies none; that is what takeFiles does.
void EditorModel::giveFolder(const EditorPreviewModel& model) const {
    model.item->projectURL = projectURL;
    if (const auto& mask = model.additionalInfo->mask.get()) mask->projectURL = projectURL;
}

void EditorModel::giveFolder(EditorGroupModel& group) const {
    group.projectURL = projectURL;
    if (const auto& mask = group.additionalInfo->mask.get()) mask->projectURL = projectURL;
}

void EditorModel::takeFiles(EditorGroupModel& group) const {
    giveFolder(group);
    storePicture(group.additionalInfo->mask);
    for (const auto& model : group.previewModels.get())
        takeFiles(*model);
}

// Copies bring their pictures along.
void EditorModel::takeFiles(EditorPreviewModel& model) const {
    const auto photo = as<TransformableItem>(model.item.get());
    // The cutout's source and the old folder must be read before giveFolder, which overwrites the
    // folder that the files are copied from.
    const auto ground = photo ? photo->sourceOfCutout() : std::nullopt;
    const auto from = photo ? photo->projectURL : std::nullopt;
    giveFolder(model);
    model.changeFiles([&] {
        // The edits are brought first, then pictures are stored under new names, and the cutout's
        // source comes last because it takes up the new name.
        if (photo && photo->photoEditState.get()) bringEdits(*photo, *photo->photoEditState.get(), from);
        storePicture(as<Sticker>(model.item.get()));
        storePicture(model.additionalInfo->mask);
        if (ground) bringGround(*photo, *ground, from);
    });
}

void EditorModel::refreshBackgroundMedia() {
    const Ref<ItemIdentifiable> background = backgroundModel ? backgroundModel->item.get() : nullptr;
    const auto photo = as<ImageItem>(background);
    const auto video = as<VideoItem>(background);
    // The one that comes last decides about the shape of the page.
    if (photo) {
        // The video goes first, so that the photo's shape is the one that stays.
        videoAsset = nullptr;
        backgroundPhoto = photo->smallImage();
    } else {
        // Each assignment sets the shape, which a page with several clips keeps.
        if (backgroundPhoto) backgroundPhoto = nullptr;
        videoAsset = video ? video->asset() : nullptr;
    }
}

void EditorModel::videoAssetDidChange() {
    const auto& asset = videoAsset.get();
    if (asset) {
        // The frame arrives later. By then the page may be gone or show another video, so it is
        // taken only if the asset is still the same.
        generateStillFrame(asset, {120, 120}, weakly(this, [asset](EditorModel& self, const Ref<UIImage>& frame) {
                               if (self.videoAsset == asset) self.thumbnailImage = frame;
                           }));
    }
    // With several clips the shape does not follow a single asset. Without an asset the page is
    // square.
    if (videoClips.size() <= 1) originalRatio = asset ? videoNaturalRatio(*asset) : 1;
}

std::optional<QUrl> EditorModel::pageThumbnailURL() const {
    return projectURL ? std::optional(pageThumbnailFile(*projectURL, pageID)) : std::nullopt;
}

void EditorModel::letGoOfPageThumbnail() {
    // A thumbnail marked as changed is kept, because loading it again would bring back the older
    // one from the file.
    if (!pageThumbnail || pageThumbnailDirty) return;
    pageThumbnail = nullptr;
    hasLetGoOfPageThumbnail = true;
}

void EditorModel::wantPageThumbnail() {
    // The mark is cleared in any case, so one letting go leads to one loading at most. A page that
    // never let go of its thumbnail loads nothing here.
    if (std::exchange(hasLetGoOfPageThumbnail, false) && !pageThumbnail) loadPageThumbnail();
}

void EditorModel::loadPageThumbnail() {
    // The address is worked out here, so that the other queue gets a finished path and does not
    // touch the page.
    const auto url = pageThumbnailURL();
    if (!url) return;
    // It is seen until the photos have come.
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([path = url->toLocalFile(), self = Weak<EditorModel>(this)] {
            const auto image = UIImage::fromFile(path);
            if (!image) return;
            DispatchQueue::main().async([image, self] {
                const auto page = self.lock();
                // The page may have closed while the file was read, or have got a newer thumbnail,
                // which must not be replaced by the stored one.
                if (!page || page->pageThumbnail) return;
                page->pageThumbnail = image;
                // It has just come from the file, so it does not differ from it and may be let go
                // again.
                page->pageThumbnailDirty = false;
            });
        });
}
