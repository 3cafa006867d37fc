/*
 * Moves a picture's file into a project's folder under a fresh name and makes a sticker that knows
 * the file by name and folder.
 */
#include "Vantile/imports/StickerURL.h"

#include "Vantile/imports/PickedAsset.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"

#include <QFileInfo>

StickerURL StickerURL::of(const PickedAsset& photo) {
    return {.url = photo.url, .name = photo.name, .assetID = photo.id, .picture = photo.picture};
}

Ref<Sticker> makeSticker(const StickerURL& source, const QUrl& projectFolder) {
    const QString name = uuidString() + u'.' + QFileInfo(source.url.path()).suffix();
    const QUrl file = appendingPathComponent(projectFolder, name);
    // The folder has to be there before the file can move in. Afterwards source.url leads to no
    // file.
    FileManager::createDirectory(projectFolder);
    FileManager::moveItem(source.url, file);

    const auto sticker = Sticker::withPicture(source.symbolID ? StickerKind::symbol : StickerKind::photo, name);
    sticker->projectURL = projectFolder;
    sticker->symbolID = source.symbolID;
    sticker->assetID = source.assetID;
    if (source.picture) sticker->setReadImage(source.picture);
    // Without a picture, the file that was just moved would stay in the project with no sticker to
    // own it.
    if (sticker->image()) return sticker;
    FileManager::removeItem(file);
    return nullptr;
}
