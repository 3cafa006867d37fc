#pragma once

#include "PhotoEditorKit/model/CropInfo.h"
#include "PhotoEditorKit/model/CropTransformation.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/items/TransformableItem.h"
#include "platform/graphics/UIViewContentMode.h"

#include <vector>

class CollageInfo;

// A photo.
class ImageItem final : public ItemIdentifiable, public TransformableItem {
public:
    explicit ImageItem(const QString& imageName = {});

    QString id = QStringLiteral("imageItem");
    // In the photo library.
    std::optional<QString> assetID;
    // The file in the project's folder.
    QString imageName;
    // Photos that fill their element are cropped when they are replaced.
    Published<UIViewContentMode> contentMode = UIViewContentMode::center;
    Published<std::optional<CropTransformation>> transformation;
    Published<std::optional<CropInfo>> cropInfo;
    // What the photo editor was told, see `EditState`.
    Published<std::optional<QByteArray>> photoEditState;
    Ref<CollageInfo> collageInfo;

    EditorItemType itemType() const override { return EditorItemType::image; }
    Ref<ItemModel> itemModel() const override;
    // Those in the project's folder.
    std::vector<QString> fileNames() const;

    // The picture as it lies in the file, which is read once: the item has to have its folder by then.
    const Ref<UIImage>& image();
    // Takes no tint.
    Ref<UIImage> editedImage(const std::optional<Gradient>& tint = {}) override;

    // The picture goes into a new file, the old one stays for undo. If that fails the item keeps its picture.
    void setEditedImage(const Ref<UIImage>& image) override;
    void setPhotoEditState(const std::optional<QByteArray>& state) override { photoEditState = state; }
    // Moves the file to the place of the item's own. With an aspect ratio, a photo that fills its element shows its
    // middle. If the file cannot be moved the item keeps its picture.
    void replaceImage(const QUrl& file, std::optional<double> aspectRatio = {});

    // Shares the file. It is a plain photo: without collage and id.
    Ref<ImageItem> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

protected:
    void members(Coder& c) override;
    void didRead() override { applyCrop(); }

private:
    void applyCrop();

    // Nothing before the first look; then also that there is none.
    std::optional<Ref<UIImage>> loadedImage;
};
