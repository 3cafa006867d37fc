#pragma once

#include "Vantile/items/SymbolStickerID.h"

#include <QUrl>

#include <optional>

class Sticker;
struct PickedAsset;

// A new sticker's picture on its way to the page, which takes the file.
struct StickerURL {
    virtual ~StickerURL() = default;

    QUrl url;
    // Under which the person knows it, if it has one.
    QString name;

protected:
    explicit StickerURL(const QUrl& url)
        : url(url) {}
};

struct PhotoStickerURL final : StickerURL {
    explicit PhotoStickerURL(const PickedAsset& photo);
    explicit PhotoStickerURL(const QUrl& url, const std::optional<QString>& assetID = {})
        : StickerURL(url)
        , assetID(assetID) {}

    std::optional<QString> assetID; // in the photo library
    Ref<UIImage> picture;           // if it was read already
};

struct SymbolStickerURL final : StickerURL {
    SymbolStickerURL(const QUrl& url, const SymbolStickerID& symbolID)
        : StickerURL(url)
        , symbolID(symbolID) {}

    SymbolStickerID symbolID;
};

// A sticker with that picture, which moves into the project's folder. Throws when that cannot be; nothing when the file
// holds no picture.
Ref<Sticker> makeSticker(const StickerURL& picture, const QUrl& projectFolder);
