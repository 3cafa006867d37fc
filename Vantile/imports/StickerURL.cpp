#include "Vantile/imports/StickerURL.h"

#include "Vantile/imports/PickedAsset.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"

#include <QFileInfo>

PhotoStickerURL::PhotoStickerURL(const PickedAsset& photo)
    : StickerURL(photo.url)
    , assetID(photo.id)
    , picture(photo.picture) {
    name = photo.name;
}

Ref<Sticker> makeSticker(const StickerURL& picture, const QUrl& projectFolder) {
    const QString name = uuidString() + u'.' + QFileInfo(picture.url.path()).suffix();
    const QUrl file = appendingPathComponent(projectFolder, name);
    FileManager::createDirectory(projectFolder);
    FileManager::moveItem(picture.url, file);

    const auto* symbol = dynamic_cast<const SymbolStickerURL*>(&picture);
    const auto* photo = dynamic_cast<const PhotoStickerURL*>(&picture);
    const auto sticker = Sticker::withPicture(symbol ? StickerKind::symbol : StickerKind::photo, name);
    sticker->projectURL = projectFolder;
    if (symbol) sticker->symbolID = symbol->symbolID;
    if (photo) {
        sticker->assetID = photo->assetID;
        if (photo->picture) sticker->setReadImage(photo->picture);
    }
    if (sticker->image()) return sticker;
    FileManager::removeItem(file);
    return nullptr;
}
