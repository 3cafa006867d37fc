#include "Vantile/items/ImageItem.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/ProjectFile.h"
#include "Vantile/items/canvasPicture.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"

Ref<ItemModel> ImageItem::itemModel() const {
    return make<ItemModel>(id);
}

std::vector<QString> ImageItem::fileNames() const {
    auto names = mediaFileNames(imageName, collageInfo);
    std::ranges::copy(photoEditFiles(photoEditState), std::back_inserter(names));
    return names;
}

std::optional<QUrl> ImageItem::pictureFile() const {
    return projectFile(projectURL, imageName);
}

Ref<UIImage> ImageItem::image() const {
    return loadedImage.get([this] {
        const auto file = pictureFile();
        return file ? canvasPictureOfFile(file->toLocalFile()) : nullptr;
    });
}

Ref<UIImage> ImageItem::smallImage() const {
    constexpr int side = 400;
    return madeSmall.get([this] {
        const auto file = pictureFile();
        if (const auto known = loadedImage.known()) return canvasPicture(known, side);
        return file ? canvasPictureOfFile(file->toLocalFile(), side) : nullptr;
    });
}

Ref<UIImage> ImageItem::wholeImage() const {
    if (hasWholeImage()) return image();
    const auto file = pictureFile();
    const auto whole = file ? ZqImage::fromFile(file->toLocalFile()) : nullptr;
    return whole ? whole : image();
}

Ref<UIImage> ImageItem::uneditedImage(const std::optional<Gradient>& /*tint*/) {
    return image();
}

Ref<UIImage> ImageItem::wholeEditedImage(const std::optional<Gradient>& /*tint*/) {
    return withEdits(wholeImage());
}

void ImageItem::setEditedImage(const Ref<UIImage>& image) {
    const auto name = savedPicture(image);
    if (!name) return;
    // Undo has to see the old picture.
    objectWillChange.send();
    imageName = *name;
    setReadImage(image);
    madeSmall = SharedPicture();
}

void ImageItem::replaceImage(const QUrl& file, std::optional<double> aspectRatio) {
    if (!takeFile(file, imageName)) return;
    loadedImage = SharedPicture();
    madeSmall = SharedPicture();
    if (aspectRatio && this->image()) cropToFill(this->image()->size(), *aspectRatio);
}

Ref<ImageItem> ImageItem::copy() const {
    auto copy = make<ImageItem>(*this);
    copy->id = usualID;
    copy->assetID.reset();
    copy->collageInfo = nullptr;
    copy->loadedImage = SharedPicture();
    copy->madeSmall = SharedPicture();
    return copy;
}

Ref<ItemIdentifiable> ImageItem::snapshot() {
    return make<ImageItem>(*this);
}

void ImageItem::members(Coder& c) {
    c.required("id", id);
    c.lenientNullable("assetID", assetID);
    c.required("imageName", imageName);
    codeTransformation(c);
    codeCropInfo(c);
    codeContentMode(c);
    c.lenientNullable("collageInfo", collageInfo);
    codePhotoEditState(c);
    codeCutoutSource(c);
}
