#include "Vantile/items/Sticker.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/shapeToCutOut.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/StickerModel.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "Vantile/items/PackMember.h"
#include "Vantile/items/PhotoEdits.h"
#include "Vantile/items/ProjectFile.h"
#include "Vantile/items/canvasPicture.h"
#include "animated-image/ZqImage.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/PlainFileName.h"

using namespace Qt::StringLiterals;

namespace {

// What files call those with a picture of their own.
constexpr auto photoKindID = "photoSticker"_L1, symbolKindID = "symbolSticker"_L1;

Ref<UIImage> thumbnailOf(const Ref<UIImage>& image) {
    return image ? resizedImage(image, {192, 192}, ResizeMode::cover, CGInterpolationQuality::medium) : nullptr;
}

} // namespace

Sticker::Sticker(const Ref<StickerModel>& sticker, const std::optional<QString>& imageName,
                 const std::optional<Gradient>& tintColor, float repeatCount, double animationSpeed,
                 const std::optional<QUrl>& projectURL)
    : sticker(sticker)
    , packID(packIDOf(*sticker))
    , stickerID(sticker->stickerId)
    , imageName(imageName)
    , tintColor(tintColor)
    , repeatCount(repeatCount)
    , animationSpeed(animationSpeed) {
    this->projectURL = projectURL;
    tryToResolveModel();
}

Ref<Sticker> Sticker::withPicture(StickerKind kind, const std::optional<QString>& imageName,
                                  const std::optional<QUrl>& projectURL) {
    const QString id = kind == StickerKind::symbol ? symbolKindID : photoKindID;
    return make<Sticker>(make<StickerModel>(id, id), imageName, std::nullopt, 1000.f, 1.0, projectURL);
}

StickerKind Sticker::kind() const {
    return stickerID == photoKindID    ? StickerKind::photo
           : stickerID == symbolKindID ? StickerKind::symbol
                                       : StickerKind::catalogue;
}

void Sticker::didInit() {
    TransformableItem::didInit();
    tintColor.didSet([this] { tintIsEnabled = bool(tintColor); });
}

void Sticker::findModel() {
    if (packID) {
        sticker = as<StickerModel>(ItemsManager::shared()->item(*packID, stickerID));
    } else {
        // The id becomes part of file names.
        if (!plainFileName(stickerID)) throw ItemManagerError(stickerID);
        sticker = make<StickerModel>(stickerID, stickerID);
    }
}

QString Sticker::identifier() const {
    return memberIdentifier(packID, stickerID);
}

Ref<ItemModel> Sticker::itemModel() const {
    return sticker.get();
}

std::vector<QString> Sticker::fileNames() const {
    auto names = photoEditFiles(photoEditState);
    if (imageName) names.push_back(*imageName.get());
    return names;
}

std::optional<QUrl> Sticker::imageURL() const {
    return imageName ? projectFile(projectURL, *imageName.get()) : std::nullopt;
}

Ref<UIImage> Sticker::image() const {
    return loadedImage.get([this]() -> Ref<UIImage> {
        if (serializedImageData) {
            if (const auto own = canvasPicture(*serializedImageData)) return own;
        }
        const auto file = imageURL();
        return file ? canvasPictureOfFile(file->toLocalFile()) : nullptr;
    });
}

Ref<UIImage> Sticker::wholeImage() const {
    if (hasWholeImage()) return image();
    Ref<UIImage> whole = serializedImageData ? ZqImage::fromData(*serializedImageData) : nullptr;
    const auto file = imageURL();
    if (!whole && file) whole = ZqImage::fromFile(file->toLocalFile());
    return whole ? whole : image();
}

bool Sticker::isAnimated() const {
    if (!image()) return sticker && sticker->isAnimated();
    const auto frames = as<ZqAnimatedImage>(image());
    return frames && frames->animatedImageFrameCount() > 1;
}

double Sticker::aspectRatio() const {
    const Ref<UIImage> picture = tintedImage({}, false);
    return picture ? ::aspectRatio(picture) : 1;
}

Ref<UIImage> Sticker::tintedImage(const std::optional<Gradient>& tint, bool applyTint) const {
    const auto color = colorFor(tint, applyTint);
    if (const auto own = image()) return tinted(own, color);
    return sticker ? sticker->image(color) : nullptr;
}

std::optional<Gradient> Sticker::colorFor(const std::optional<Gradient>& tint, bool applyTint) const {
    return !applyTint ? std::nullopt : tint ? tint : tintColor.get();
}

Ref<UIImage> Sticker::wholeEditedImage(const std::optional<Gradient>& tint) {
    const auto own = wholeImage();
    return withEdits(own ? tinted(own, colorFor(tint, true)) : tintedImage(tint));
}

Ref<UIImage> Sticker::thumbnailImage() const {
    return madeThumbnail.get([this] { return thumbnailOf(tintedImage()); });
}

Ref<UIImage> Sticker::shape() const {
    return madeShape.get([this] {
        const Ref<UIImage> picture = tintedImage();
        return picture ? shapeToCutOut(picture) : nullptr;
    });
}

Ref<UIImage> Sticker::invertedImage() const {
    return madeInverted.get([this] {
        const Ref<UIImage> picture = shape();
        return picture ? invertingAlpha(picture) : nullptr;
    });
}

void Sticker::setEditedImage(const Ref<UIImage>& image) {
    const auto name = savedPicture(image);
    if (!name) return;
    imageName = *name;
    show(canvasPicture(image));
}

void Sticker::replaceImage(const QUrl& file, double aspectRatio, bool keepCrop) {
    if (!imageName || !takeFile(file, *imageName.get())) return;
    show(canvasPictureOfFile(imageURL()->toLocalFile()));
    if (!keepCrop && image()) cropToFill(image()->size(), aspectRatio);
}

void Sticker::storeInlineImage() {
    const auto file = imageURL();
    if (!serializedImageData || !file) return;
    try {
        FileManager::write(*serializedImageData, *file);
        serializedImageData.reset();
    } catch (const Error& error) {
        print("A sticker's picture stays in its page: " + error.localizedDescription());
    }
}

void Sticker::show(const Ref<UIImage>& picture) {
    loadedImage = SharedPicture(picture);
    madeThumbnail = SharedPicture(thumbnailOf(image()));
    madeShape = madeInverted = SharedPicture();
    // It lies in the file now; these would hide that one when the sticker is read again.
    serializedImageData.reset();
}

Ref<Sticker> Sticker::copy() const {
    auto copy = make<Sticker>(*this);
    copy->assetID.reset();
    copy->symbolID.reset();
    copy->serializedImageData.reset();
    copy->madeThumbnail = SharedPicture();
    copy->madeShape = copy->madeInverted = SharedPicture();
    copy->tintIsEnabled = false;
    copy->tryToResolveModel();
    return copy;
}

Ref<ItemIdentifiable> Sticker::snapshot() {
    return make<Sticker>(*this);
}

bool Sticker::operator==(const Sticker& other) const {
    if (stickerID != other.stickerID) return false;
    switch (kind()) {
    case StickerKind::photo:
        return imageName == other.imageName;
    case StickerKind::symbol:
        return symbolID == other.symbolID;
    case StickerKind::catalogue:
        return true;
    }
    return true;
}

void Sticker::members(Coder& c) {
    c.required("packID", packID);
    c.required("stickerID", stickerID);
    // Some old projects have it misspelt.
    if (stickerID == u"photoSticker)") stickerID = photoKindID;
    c.lenientNullable("assetID", assetID);
    c.lenientNullable("symbolID", symbolID);
    c.required("imageName", imageName);
    c.lenientNullable("serializedImageData", serializedImageData);
    c.required("tintColor", tintColor);
    c.required("repeatCount", repeatCount);
    c.required("animationSpeed", animationSpeed);
    codeContentMode(c);
    codeTransformation(c);
    codeCropInfo(c);
    codePhotoEditState(c);
    codeCutoutSource(c);
}
