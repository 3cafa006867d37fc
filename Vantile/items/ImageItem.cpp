#include "Vantile/items/ImageItem.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/items/CollageInfo.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/ProjectFile.h"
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

const Ref<UIImage>& ImageItem::image() const {
    return loadedImage.get([this] {
        const auto file = projectFile(projectURL, imageName);
        return file ? ZqImage::fromFile(file->toLocalFile()) : nullptr;
    });
}

Ref<UIImage> ImageItem::editedImage(const std::optional<Gradient>& /*tint*/) {
    return withEdits(image());
}

void ImageItem::setEditedImage(const Ref<UIImage>& image) {
    const auto name = savedPicture(image);
    if (!name) return;
    // Undo has to see the old picture.
    objectWillChange.send();
    imageName = *name;
    loadedImage = pictureIn(*name);
}

void ImageItem::replaceImage(const QUrl& file, std::optional<double> aspectRatio) {
    if (!takeFile(file, imageName)) return;
    loadedImage = pictureIn(imageName);
    if (aspectRatio && this->image()) cropToFill(this->image()->size(), *aspectRatio);
}

Ref<ImageItem> ImageItem::copy() const {
    auto copy = make<ImageItem>(imageName);
    copy->projectURL = projectURL;
    copy->takeEdits(*this);
    return copy;
}

Ref<ItemIdentifiable> ImageItem::snapshot() {
    auto all = copy();
    all->id = id;
    all->assetID = assetID;
    all->collageInfo = collageInfo;
    all->loadedImage = loadedImage;
    all->takeState(*this);
    return all;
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
