/*
 * Finds a sticker's file through its pack's id and makes thumbnails and exports from it. A missing
 * still thumbnail is written at once by the caller's thread, while an animated one goes to
 * StickerConverter, which comes back to writeAnimatedWebP on its queue. Thumbnail files hold no
 * tint, as it is applied on loading; exports have it drawn in.
 */
#include "Vantile/catalogue/model/StickerModel.h"

#include "PellamFoundation/Images.h"
#include "Vantile/catalogue/model/PictureExport.h"
#include "Vantile/catalogue/model/ResourceLocations.h"
#include "Vantile/catalogue/model/StickerConverter.h"
#include "Vantile/catalogue/model/StickerPackModel.h"
#include "animated-image/ZqImage.h"
#include "animated-image/ZqImageEncoder.h"
#include "gradients/Tinting.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/ImageData.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize thumbnailSize{192, 192};

// Only the last extension is replaced: "a.b.png" with "webp" becomes "a.b.webp".
QString withExtension(const QString& file, const QString& extension) {
    return QFileInfo(file).completeBaseName() + u'.' + extension;
}

void writeStillThumbnail(const QUrl& picture, const QUrl& thumbnail) {
    const auto image = UIImage::fromFile(picture.toLocalFile());
    if (!image) return;
    const auto small = resizedImage(image, thumbnailSize, ResizeMode::cover, CGInterpolationQuality::medium);
    if (small) FileManager::write(pngData(small), thumbnail);
}

} // namespace

StickerModel::StickerModel(const QString& id, const QString& stickerId)
    : ItemModel(id)
    , stickerId(stickerId) {}

// The id is the same for all members of a pack, so the file name is needed to tell them apart.
QString StickerModel::itemKey() const {
    return id + u'/' + stickerId;
}

ItemType StickerModel::itemType() const {
    // The sticker does not keep its pack alive; once that is gone, the type falls back to
    // ItemType::sticker.
    const auto owner = pack.lock();
    return owner ? owner->itemType() : ItemType::sticker;
}

std::optional<QUrl> StickerModel::fileURL() const {
    return resourceURL(stickerId);
}

std::optional<QUrl> StickerModel::thumbnailURL() const {
    if (!proto) return std::nullopt;
    // "cat.png" has its thumbnail in "thumb_cat.png" when still and in "thumb_cat.webp" when
    // animated.
    const QString name = u"thumb_"_s + withExtension(stickerId, isAnimated() ? u"webp"_s : u"png"_s);
    return appendingPathComponent(appendingPathComponent(downloadedItemsURL(), id), name);
}

Ref<ZqImage> StickerModel::image(const std::optional<Gradient>& tintColor) const {
    const auto url = fileURL();
    return url ? ZqImage::fromFile(url->toLocalFile(), tintColor) : nullptr;
}

std::optional<Gradient> StickerModel::packTint() const {
    const auto owner = pack.lock();
    return owner ? owner->tintColor() : std::nullopt;
}

Ref<ZqImage> StickerModel::thumbnail(const std::optional<Gradient>& tintColor) const {
    const auto picture = fileURL();
    const auto file = thumbnailURL();
    if (!picture || !file) return nullptr;
    // A tint from the caller goes before that of the pack.
    const auto tint = tintColor ? tintColor : packTint();
    if (!FileManager::fileExists(*file)) {
        try {
            // The folder may be missing, because thumbnails go among the downloaded items wherever
            // the sticker's own file lies.
            FileManager::createDirectory(appendingPathComponent(downloadedItemsURL(), id));
            if (isAnimated()) {
                StickerConverter::makePreview(const_cast<StickerModel*>(this));
                // The preview is not ready yet, so the full sticker is shown this time; later
                // calls find the file.
                return image(tint);
            }
            writeStillThumbnail(*picture, *file);
        } catch (const Error&) {
            // Without room for thumbnails there are none.
        }
    }
    return ZqImage::fromFile(file->toLocalFile(), tint);
}

void StickerModel::writeAnimatedWebP(const QUrl& url, CGSize size, bool fullSize) const {
    // Read without a tint, so that one file serves for every colour.
    const auto picture = image(std::nullopt);
    if (!picture) return;
    // With fullSize the given size is ignored.
    const CGSize box = fullSize ? CGSize{512, 512} : size;
    ZqImageEncoder encoder(ZqImageType::webp);
    const auto add = [&](const Ref<UIImage>& frame, double duration) {
        if (frame)
            encoder.addImage(resizedImage(frame, box, ResizeMode::fitInside, CGInterpolationQuality::default_),
                             duration);
    };
    // The last frame is added apart from the loop. With 3 frames last is 2 and the loop adds
    // frames 0 and 1; a picture without frames gives -1, and the loop adds nothing.
    const int last = picture->animatedImageFrameCount() - 1;
    for (int frame = 0; frame < last; ++frame)
        add(picture->animatedImageFrameAtIndex(frame), picture->animatedImageDurationAtIndex(frame));
    if (last < 0) {
        add(picture, 1);
    } else {
        // A preview rests on its last frame for a duration of 1, whereas the full size keeps the
        // frame's own timing.
        add(picture->animatedImageFrameAtIndex(last), fullSize ? picture->animatedImageDurationAtIndex(last) : 1);
    }
    if (!encoder.encodeToFile(url.toLocalFile())) print(u"The sticker %1 cannot be written."_s.arg(id));
}

std::optional<QUrl> StickerModel::exportedFileURL() const {
    return exportPicture(fileURL(), tintColor(), u"sticker_export.png"_s);
}

std::optional<QUrl> AnimatedStickerModel::exportedFileURL() const {
    try {
        // Clears away the last export first, so a later failure does not leave an old GIF in its
        // place.
        const QUrl url = placeForExport(u"sticker_export.gif"_s);
        const auto picture = image(tintColor());
        if (!picture) return std::nullopt;
        ZqImageEncoder encoder(ZqImageType::gif);
        for (int frame = 0; frame < picture->animatedImageFrameCount(); ++frame)
            encoder.addImage(picture->animatedImageFrameAtIndex(frame), picture->animatedImageDurationAtIndex(frame));
        // A picture that reports no frames is written as a single one, so the GIF is not empty.
        if (picture->animatedImageFrameCount() == 0) encoder.addImage(picture, 0);
        if (!encoder.encodeToFile(url.toLocalFile())) return std::nullopt;
        return url;
    } catch (const Error&) {
        return std::nullopt;
    }
}
