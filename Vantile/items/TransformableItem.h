#pragma once

#include "PhotoEditorKit/model/CropInfo.h"
#include "PhotoEditorKit/model/CropTransformation.h"
#include "Vantile/items/CutoutSource.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/items/SharedPicture.h"
#include "gradients/Gradient.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/UIViewContentMode.h"

#include <QByteArray>

// An item with a picture that can be cropped, and changed in the photo editor.
class TransformableItem : public ItemIdentifiable {
public:
    // Pictures that fill their element are cropped when they are replaced.
    Published<UIViewContentMode> contentMode = UIViewContentMode::center;
    Published<std::optional<CropTransformation>> transformation;
    Published<std::optional<CropInfo>> cropInfo;
    // What the photo editor was told, see `EditState`.
    Published<std::optional<QByteArray>> photoEditState;

    // As it was noted when the picture was cut out; see `sourceOfCutout`.
    std::optional<CutoutSource> cutoutSource;
    // The name of the item's own picture in the project's folder.
    virtual std::optional<QString> pictureName() const = 0;
    // Nothing when the picture is no cut-out, or has been replaced since.
    std::optional<CutoutSource> sourceOfCutout() const;

    // The picture goes into a new file; the old one stays, for undo and for copies of the item. If that fails the item
    // keeps its picture.
    virtual void setEditedImage(const Ref<UIImage>& image) = 0;
    // As it is shown, with adjustments and crop, in the pixels that a canvas needs. Stickers also take the tint, or
    // else have their own.
    Ref<UIImage> editedImage(const std::optional<Gradient>& tint = {});
    // These have each of the pixels and are read anew: no work for the main loop, unless `hasWholeImage`.
    virtual Ref<UIImage> wholeImage() const = 0;
    virtual Ref<UIImage> wholeEditedImage(const std::optional<Gradient>& tint = {}) = 0;
    bool hasWholeImage() const;

    // Somebody has read it already.
    void setReadImage(const Ref<UIImage>& image);
    bool isRead() const { return loadedImage.isMade(); }
    // Nobody should wait for it.
    bool isSlowToRead() const;
    // Frees its memory, here and in all copies, until it is next asked for. What lies in no file stays.
    void forgetImage() const;
    // Crops a picture of that size around its middle, if it is to fill its element.
    void cropToFill(CGSize imageSize, double aspectRatio);

protected:
    void didInit() override;

    // One key each: every kind of item has an order of its own.
    void codeContentMode(Coder& c);
    void codeTransformation(Coder& c);
    void codeCropInfo(Coder& c);
    void codePhotoEditState(Coder& c);
    void codeCutoutSource(Coder& c);

    virtual std::optional<QUrl> pictureFile() const = 0;
    virtual Ref<UIImage> uneditedImage(const std::optional<Gradient>& tint) = 0;

    Ref<UIImage> withEdits(const Ref<UIImage>& picture) const;

    // Writes the picture into the project's folder. The name of the file, or nothing if that fails.
    std::optional<QString> savedPicture(const Ref<UIImage>& image) const;
    // Whether the file now lies in the project's folder under that name, which must be free.
    bool takeFile(const QUrl& file, const QString& name) const;

    // The item's own picture, for the canvas.
    SharedPicture loadedImage;
};
