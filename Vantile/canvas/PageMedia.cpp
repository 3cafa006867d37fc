#include "Vantile/canvas/PageMedia.h"

#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerURL.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"

namespace {

Ref<ItemIdentifiable> photoItem(const QString& name, const PageMedia& media) {
    const auto photo = make<ImageItem>(name);
    photo->assetID = media.assetID;
    photo->collageInfo = media.collageInfo;
    return photo;
}

Ref<ItemIdentifiable> videoItem(const QString& name, const PageMedia& media) {
    const auto video = make<VideoItem>(name);
    video->assetID = media.assetID;
    video->collageInfo = media.collageInfo;
    video->trimStartSeconds = media.trimStart;
    video->trimDurationSeconds = media.trimDuration;
    return video;
}

} // namespace

bool setBackgroundMedia(EditorModel& page, const PageMedia& media) {
    const QString name = uuidString() + (media.isVideo ? QStringLiteral(".mov") : QStringLiteral(".webp"));
    FileManager::createDirectory(*page.projectURL);
    const QUrl file = appendingPathComponent(*page.projectURL, name);
    FileManager::moveItem(media.file, file);
    const auto item = media.isVideo ? videoItem(name, media) : photoItem(name, media);
    item->projectURL = page.projectURL;
    if (const auto photo = as<ImageItem>(item); photo && !photo->image()) {
        FileManager::removeItem(file);
        return false;
    }
    page.setBackground(make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
    return true;
}

bool replacePhoto(EditorPreviewModel& element, const PhotoStickerURL& photo) {
    const auto old = as<Sticker>(element.item.get());
    if (!old) return false;
    const QString kind = QStringLiteral("photoSticker");
    const auto sticker =
        make<Sticker>(make<StickerModel>(kind, kind), uuidString() + QStringLiteral(".webp"), old->tintColor.get());
    sticker->projectURL = old->projectURL;
    sticker->assetID = photo.assetID;
    sticker->contentMode = old->contentMode.get();
    const Ref<UIImage>& shown = element.realtimeFinalImage;
    sticker->replaceImage(photo.url, shown ? aspectRatio(shown) : 1, false);
    if (!sticker->image()) return false;
    element.item = sticker;
    return true;
}
