#pragma once

#include "Vantile/catalogue/model/ItemModel.h"

class StickerPackModel;
struct CGSize;

// A picture of a pack, or one that the person has brought: then it has no pack.
class StickerModel : public ItemModel {
public:
    explicit StickerModel(const QString& id = {}, const QString& stickerId = {});

    Weak<StickerPackModel> pack;
    QString stickerId; // its file name

    QString itemKey() const override;
    ItemType itemType() const override;
    virtual bool isAnimated() const { return false; }

    std::optional<QUrl> fileURL() const;
    // Lies with the downloaded items, also for packs that the program ships.
    std::optional<QUrl> thumbnailURL() const;

    Ref<ZqImage> image(const std::optional<Gradient>& tintColor) const override;
    // Made when it is first asked for. Animated ones take a while: meanwhile this is the whole picture.
    Ref<ZqImage> thumbnail(const std::optional<Gradient>& tintColor) const override;
    // Every frame shrunk to fit, the last one held for a second unless it is `fullSize`, which is 512 × 512.
    void writeAnimatedWebP(const QUrl& url, CGSize size, bool fullSize) const;

    // Writes the picture with its tint into a file for others: PNG or GIF. Nothing when that fails.
    virtual std::optional<QUrl> exportedFileURL() const;

private:
    std::optional<Gradient> packTint() const;
};

class AnimatedStickerModel final : public StickerModel {
public:
    using StickerModel::StickerModel;

    bool isAnimated() const override { return true; }
    std::optional<QUrl> exportedFileURL() const override;
};
