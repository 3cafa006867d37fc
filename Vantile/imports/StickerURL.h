#pragma once

#include "Vantile/items/SymbolStickerID.h"

#include <QUrl>

#include <optional>

class Sticker;
struct PickedAsset;

// A new sticker's picture on its way to the page, which takes the file.
struct StickerURL {
    static StickerURL of(const PickedAsset& photo);

    QUrl url;
    // Under which the person knows it, if it has one.
    QString name = {};
    // Of a photo in the photo library.
    std::optional<QString> assetID = {};
    // The system symbol that the picture shows; a photo has none.
    std::optional<SymbolStickerID> symbolID = {};
    // If it was read already.
    Ref<UIImage> picture = {};
};

// A sticker with that picture, which moves into the project's folder. Throws when that cannot be; nothing when the file
// holds no picture.
Ref<Sticker> makeSticker(const StickerURL& source, const QUrl& projectFolder);
