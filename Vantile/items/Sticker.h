#pragma once

#include "PhotoEditorKit/model/CropInfo.h"
#include "PhotoEditorKit/model/CropTransformation.h"
#include "Vantile/catalogue/model/StickerURL.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/items/TransformableItem.h"
#include "gradients/Gradient.h"
#include "platform/graphics/UIViewContentMode.h"

#include <vector>

class StickerModel;

// A sticker: of a pack, or with a picture of its own. A photo has the sticker id "photoSticker", a system symbol
// "symbolSticker".
class Sticker final : public ItemIdentifiable, public TransformableItem {
public:
    Sticker();
    explicit Sticker(const Ref<StickerModel>& sticker, const std::optional<QString>& imageName = {},
                     const std::optional<Gradient>& tintColor = {}, float repeatCount = 1000, double animationSpeed = 1,
                     const std::optional<QUrl>& projectURL = {});

    // Nothing when the catalogue lacks it; the two ids are kept all the same.
    Published<Ref<StickerModel>> sticker;
    std::optional<QString> packID;
    QString stickerID;
    // What a photo sticker was made from, in the photo library.
    std::optional<QString> assetID;
    std::optional<SymbolStickerID> symbolID;
    // The sticker's own picture: a file in the project's folder or, before the sticker has one, its bytes.
    Published<std::optional<QString>> imageName;
    std::optional<QByteArray> serializedImageData;
    Published<std::optional<Gradient>> tintColor;
    Published<float> repeatCount = 1000;
    Published<double> animationSpeed = 1;
    // Pictures that fill their element are cropped when they are replaced.
    Published<UIViewContentMode> contentMode = UIViewContentMode::center;
    Published<std::optional<CropTransformation>> transformation;
    Published<std::optional<CropInfo>> cropInfo;
    // What the photo editor was told, see `EditState`.
    Published<std::optional<QByteArray>> photoEditState;

    EditorItemType itemType() const override { return EditorItemType::sticker; }
    QString identifier() const override;
    Ref<ItemModel> itemModel() const override;
    std::vector<QString> fileNames() const;
    std::optional<QUrl> imageURL() const;

    // The sticker's own picture, without tint; it may move. Read once.
    const Ref<UIImage>& image();
    // Width / height; 1 without a picture.
    double aspectRatio();
    // In the given colour, or else in that of the sticker.
    Ref<UIImage> tintedImage(const std::optional<Gradient>& tint = {}, bool applyTint = true);
    // With tint, adjustments and crop, as it is shown.
    Ref<UIImage> editedImage(const std::optional<Gradient>& tint = {}) override;
    // These two are made once: a later tint doesn't change them.
    const Ref<UIImage>& thumbnailImage();
    // Opaque where the sticker is clear: a mask of what lies around it.
    const Ref<UIImage>& invertedImage();

    // The picture goes into a new file, the old one stays for undo. If that fails the sticker keeps its picture.
    void setEditedImage(const Ref<UIImage>& image) override;
    void setPhotoEditState(const std::optional<QByteArray>& state) override { photoEditState = state; }
    // Moves the file to the place of the sticker's own. Unless the crop is to be kept, a picture that fills its element
    // shows its middle. If the file cannot be moved the sticker keeps its picture.
    void replaceImage(const QUrl& file, double aspectRatio, bool keepCrop);
    // Puts the bytes into the file `imageName`, as soon as the sticker has its folder.
    void storeInlineImage();

    // Shares the file. Where it came from is forgotten.
    Ref<Sticker> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

    // Whether both show the same sticker, however it looks.
    bool operator==(const Sticker& other) const;

protected:
    void didInit() override;
    void members(Coder& c) override;
    void didRead() override;
    void findModel() override;

private:
    void updateTintEnabled();
    void updateCropEnabled();

    // Nothing before the first look; then also that there is none.
    std::optional<Ref<UIImage>> loadedImage;
    std::optional<Ref<UIImage>> madeThumbnail;
    std::optional<Ref<UIImage>> madeInverted;
};
