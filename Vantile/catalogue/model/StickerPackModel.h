#pragma once

#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/catalogue/model/PackModel.h"

class StickerModel;

// Stickers that are downloaded and tinted together.
class StickerPackModel : public ItemModel, public PackModel {
public:
    using ItemModel::ItemModel;

    std::vector<QString> stickerNames;
    std::vector<Ref<StickerModel>> stickers;
    std::vector<qint64> stickerPreviews; // places of those that make up the promotional picture
    bool isAnimated = false;             // at least one of them is

    void fields(Coder& c) override;

    std::vector<Ref<ItemModel>> members() const override;
    Ref<ItemModel> member(const QString& id) const override;

    ItemType itemType() const override { return ItemType::sticker; }
    Ref<ZqImage> previewImage() const override;
    void refreshDownloadState() override;
    std::vector<ItemFile> fullFileList() const override;
    std::vector<QUrl> cachedFileURLs() const override;
    QString promoImageName() const override;
    std::optional<QUrl> promoImageURL() const override;

    // For those who make packs: files for the catalogue, in the documents folder.
    void writePromoStrip() const;
    void writeAnimatedStickers512() const;
};

class AnimatedStickerPackModel final : public StickerPackModel {
public:
    using StickerPackModel::StickerPackModel;

    ItemType itemType() const override { return ItemType::animatedSticker; }
};
