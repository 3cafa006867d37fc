#pragma once

#include "Vantile/items/TransformableItem.h"

#include <vector>

using namespace Qt::StringLiterals;

class CollageInfo;

// A photo.
class ImageItem final : public TransformableItem {
public:
    explicit ImageItem(const QString& imageName = {})
        : imageName(imageName) {}

    static constexpr auto usualID = "imageItem"_L1;
    QString id = usualID;
    // In the photo library.
    std::optional<QString> assetID;
    // The file in the project's folder.
    QString imageName;
    Ref<CollageInfo> collageInfo;

    EditorItemType itemType() const override { return EditorItemType::image; }
    Ref<ItemModel> itemModel() const override;
    std::optional<QString> pictureName() const override { return imageName; }
    // All that it keeps in the project's folder.
    std::vector<QString> fileNames() const;

    // The picture in the file, with the pixels that a canvas needs; it may move. It is read once: the item has to have
    // its folder by then.
    Ref<UIImage> image() const;
    // For lists, without reading the other.
    Ref<UIImage> smallImage() const;
    Ref<UIImage> wholeImage() const override;
    Ref<UIImage> wholeEditedImage(const std::optional<Gradient>& tint = {}) override;
    void setEditedImage(const Ref<UIImage>& image) override;
    // Moves the file to `imageName`. With an aspect ratio, a photo that fills its element shows its middle. If the file
    // cannot be moved, the item keeps its picture.
    void replaceImage(const QUrl& file, std::optional<double> aspectRatio = {});

    // A plain photo of the same file, without id and collage.
    Ref<ImageItem> copy() const;
    Ref<ItemIdentifiable> duplicate() override { return copy(); }
    Ref<ItemIdentifiable> snapshot() override;

protected:
    void members(Coder& c) override;

    Ref<UIImage> uneditedImage(const std::optional<Gradient>& tint) override;
    std::optional<QUrl> pictureFile() const override;

private:
    SharedPicture madeSmall;
};
