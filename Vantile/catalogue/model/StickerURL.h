#pragma once

#include "platform/graphics/UIImage.h"

#include <QString>
#include <QUrl>

#include <optional>

class Coder;

// A system symbol as a sticker.
struct SymbolStickerID {
    QString id;
    UIImageSymbolWeight weight = UIImageSymbolWeight::unspecified;

    void fields(Coder& c);
    bool operator==(const SymbolStickerID&) const = default;
};

// A new sticker's picture on its way from a toolbar to the page, which copies the file.
struct StickerURL {
    virtual ~StickerURL() = default;

    QUrl url;

protected:
    explicit StickerURL(const QUrl& url)
        : url(url) {}
};

struct PhotoStickerURL final : StickerURL {
    explicit PhotoStickerURL(const QUrl& url, const std::optional<QString>& assetID = {})
        : StickerURL(url)
        , assetID(assetID) {}

    std::optional<QString> assetID; // in the photo library
};

struct SymbolStickerURL final : StickerURL {
    SymbolStickerURL(const QUrl& url, const SymbolStickerID& symbolID)
        : StickerURL(url)
        , symbolID(symbolID) {}

    SymbolStickerID symbolID;
};
