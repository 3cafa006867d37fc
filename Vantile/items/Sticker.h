#pragma once

#include "Vantile/items/SymbolStickerID.h"
#include "Vantile/items/TransformableItem.h"
#include "gradients/Gradient.h"

#include <vector>

class StickerModel;

// Of a pack, or with a picture of its own: a photo or a system symbol.
enum class StickerKind { catalogue, photo, symbol };

class Sticker final : public TransformableItem {
public:
    Sticker() = default; // to be read into
    explicit Sticker(const Ref<StickerModel>& sticker, const std::optional<QString>& imageName = {},
                     const std::optional<Gradient>& tintColor = {}, float repeatCount = 1000, double animationSpeed = 1,
                     const std::optional<QUrl>& projectURL = {});
    // A photo or a symbol, whose picture is that file or comes later.
    static Ref<Sticker> withPicture(StickerKind kind, const std::optional<QString>& imageName = {},
                                    const std::optional<QUrl>& projectURL = {});

    StickerKind kind() const;

    // Nothing when the catalogue lacks it; the ids stay.
    Published<Ref<StickerModel>> sticker;
    std::optional<QString> packID;
    QString stickerID;
    // What a photo sticker was made from, in the photo library.
    std::optional<QString> assetID;
    std::optional<SymbolStickerID> symbolID;
    // The sticker's own picture: a file in the project's folder or, before there is one, its bytes.
    Published<std::optional<QString>> imageName;
    std::optional<QByteArray> serializedImageData;
    Published<std::optional<Gradient>> tintColor;
    Published<float> repeatCount = 1000;
    Published<double> animationSpeed = 1;

    EditorItemType itemType() const override { return EditorItemType::sticker; }
    QString identifier() const override;
    Ref<ItemModel> itemModel() const override;
    std::optional<QString> pictureName() const override { return imageName; }
    // All that it keeps in the project's folder.
    std::vector<QString> fileNames() const;
    std::optional<QUrl> imageURL() const;

    // The sticker's own picture without its tint, with the pixels that a canvas needs; it may move. Read once.
    Ref<UIImage> image() const;
    Ref<UIImage> wholeImage() const override;
    // Whether the picture moves, its own or that of the catalogue.
    bool isAnimated() const;
    // Width / height; 1 without a picture.
    double aspectRatio() const;
    // In that colour, or else in the sticker's.
    Ref<UIImage> tintedImage(const std::optional<Gradient>& tint = {}, bool applyTint = true) const;
    Ref<UIImage> wholeEditedImage(const std::optional<Gradient>& tint = {}) override;
    // The following are made once; a later tint doesn't change them.
    Ref<UIImage> thumbnailImage() const;
    // For what it cuts out.
    Ref<UIImage> shape() const;
    // Opaque where the sticker is clear: a mask of what lies around it.
    Ref<UIImage> invertedImage() const;

    void setEditedImage(const Ref<UIImage>& image) override;
    // Moves the file to `imageName`. Unless the crop is to be kept, a picture that fills its element shows its middle.
    // If the file cannot be moved, the sticker keeps its picture.
    void replaceImage(const QUrl& file, double aspectRatio, bool keepCrop);
    // Writes the bytes into the file `imageName`, once the sticker has its folder. If that fails it keeps them.
    void storeInlineImage();

    // With the same picture, but without its source.
    Ref<Sticker> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

    // Whether both show the same sticker, in whatever colour.
    bool operator==(const Sticker& other) const;

protected:
    void didInit() override;
    void members(Coder& c) override;
    void findModel() override;
    std::optional<QUrl> pictureFile() const override { return imageURL(); }
    Ref<UIImage> uneditedImage(const std::optional<Gradient>& tint) override { return tintedImage(tint); }

private:
    void show(const Ref<UIImage>& picture);
    std::optional<Gradient> colorFor(const std::optional<Gradient>& tint, bool applyTint) const;

    SharedPicture madeThumbnail;
    SharedPicture madeShape;
    SharedPicture madeInverted;
};
