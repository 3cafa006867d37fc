#include "Vantile/catalogue/model/StickerPackModel.h"

#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/ItemProto.h"
#include "Vantile/catalogue/model/MembersOfPacks.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

void StickerPackModel::fields(Coder& c) {
    c.required("stickers", stickerNames);
    c.required("stickerPreviews", stickerPreviews);
    ItemModel::fields(c);
    if (!c.isReading()) return;

    checkFileNames(c, "stickers", stickerNames);
    stickers.clear();
    for (const QString& file : stickerNames) {
        const bool moves = file.contains(u".gif") || file.contains(u".webp");
        const auto sticker = moves ? make<AnimatedStickerModel>(id, file) : make<StickerModel>(id, file);
        sticker->pack = this;
        isAnimated |= moves;
        stickers.push_back(sticker);
    }
}

std::vector<Ref<ItemModel>> StickerPackModel::members() const {
    return {stickers.begin(), stickers.end()};
}

Ref<ItemModel> StickerPackModel::member(const QString& file) const {
    const auto found = std::ranges::find(stickers, file, &StickerModel::stickerId);
    return found == stickers.end() ? nullptr : Ref<ItemModel>(*found);
}

Ref<ZqImage> StickerPackModel::previewImage() const {
    return tintedPromoImage();
}

void StickerPackModel::refreshDownloadState() {
    refreshPack(*this, stickers);
}

std::vector<ItemFile> StickerPackModel::fullFileList() const {
    std::vector<ItemFile> files;
    for (const auto& sticker : stickers) {
        if (const auto url = sticker->fileURL()) files.push_back({*url, id + u'/' + sticker->stickerId});
    }
    return files;
}

std::vector<QUrl> StickerPackModel::cachedFileURLs() const {
    std::vector<QUrl> urls;
    for (const auto& sticker : stickers) {
        if (const auto url = sticker->thumbnailURL()) urls.push_back(*url);
    }
    return urls;
}

QString StickerPackModel::promoImageName() const {
    return id + u"Promo.webp"_s;
}

std::optional<QUrl> StickerPackModel::promoImageURL() const {
    return initialFileURL(promoImageName());
}

void StickerPackModel::writePromoStrip() const {
    constexpr double side = 512;
    const CGSize size{side * double(stickerPreviews.size()), side};
    const auto strip = UIGraphicsImageRenderer(size, 1).image([&](CGContext& context) {
        for (std::size_t place = 0; place < stickerPreviews.size(); ++place) {
            const auto index = std::size_t(stickerPreviews[place]);
            const auto picture = index < stickers.size() ? stickers[index]->image(std::nullopt) : nullptr;
            if (!picture) continue;
            const CGSize whole = picture->size();
            const double factor = std::min(side / whole.width, side / whole.height);
            const CGSize shown = whole * factor;
            picture->draw(context,
                          {{side * double(place) + (side - shown.width) / 2, (side - shown.height) / 2}, shown});
        }
    });
    if (!strip) return;
    ZqImageEncoder encoder(ZqImageType::webp);
    encoder.addImage(strip, 0);
    try {
        const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), id);
        FileManager::createDirectory(folder);
        FileManager::write(encoder.encode(), appendingPathComponent(folder, promoImageName()));
    } catch (const Error& error) {
        print(u"The preview of %1 cannot be written: %2"_s.arg(id, error.localizedDescription()));
    }
}

void StickerPackModel::writeAnimatedStickers512() const {
    if (!isAnimated) return;
    try {
        const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), id);
        FileManager::createDirectory(folder);
        for (const auto& sticker : stickers) {
            const QString name = QFileInfo(sticker->stickerId).completeBaseName() + u".webp"_s;
            sticker->writeAnimatedWebP(appendingPathComponent(folder, name), {}, true);
        }
    } catch (const Error& error) {
        print(u"The stickers of %1 cannot be written: %2"_s.arg(id, error.localizedDescription()));
    }
}
