#pragma once

#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/catalogue/model/PackModel.h"

class BackgroundPackModel;

// A picture to lie behind a page: of a pack, or the person's own.
class BackgroundModel final : public ItemModel {
public:
    explicit BackgroundModel(const QString& id = {}, const QString& backgroundId = {});

    Weak<BackgroundPackModel> pack;
    QString backgroundId; // its file name

    QString itemKey() const override;
    ItemType itemType() const override { return ItemType::background; }

    std::optional<QUrl> fileURL() const;
    std::optional<QUrl> thumbnailURL() const;

    Ref<ZqImage> image(const std::optional<Gradient>& tintColor) const override;
    Ref<ZqImage> thumbnail(const std::optional<Gradient>& tintColor) const override;

    // Writes the picture with its tint into a PNG file for others. Nothing when that fails.
    std::optional<QUrl> exportedFileURL() const;
};

// Backgrounds that are downloaded and tinted together.
class BackgroundPackModel final : public ItemModel, public PackModel {
public:
    using ItemModel::ItemModel;

    std::vector<QString> backgroundNames;
    std::vector<Ref<BackgroundModel>> backgrounds;

    void fields(Coder& c) override;

    std::vector<Ref<ItemModel>> members() const override;
    Ref<ItemModel> member(const QString& id) const override;

    ItemType itemType() const override { return ItemType::background; }
    void refreshDownloadState() override;
    // The thumbnails.
    std::vector<ItemFile> initialFileList() const override;
    std::vector<ItemFile> fullFileList() const override;
    std::vector<QUrl> cachedFileURLs() const override;
};
