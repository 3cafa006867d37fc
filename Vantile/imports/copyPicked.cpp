/*
 * Makes private copies of photos and films in the temporary folder. Both forms of copyPicked first
 * see whether a photo is too large; such a photo is drawn smaller and saved as PNG, all else goes
 * over unchanged. Either way newAsset writes the file and ties its life to the asset. The tasks at
 * the end do the slow work on the pool while a busy sign lives in their frame.
 */
#include "Vantile/imports/copyPicked.h"

#include "OrvaneKit/Controllers.h"
#include "Vantile/imports/BusySign.h"
#include "Vantile/items/canvasPicture.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/ImageData.h"
#include "platform/media/AVAsset.h"

#include <QFile>
#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int mostPixels = 8192;

// A smaller picture of one that is too large; nothing for all others.
Ref<CGImage> smallerPhoto(const QByteArray& photo) {
    const auto source = CGImageSource::create(photo);
    const CGSize size = source ? source->size(0) : CGSize();
    // A photo that cannot be read counts as size zero and is never asked for a thumbnail. A side
    // of exactly 8192 still passes, 8193 does not.
    return std::max(size.width, size.height) > mostPixels ? source->thumbnail(mostPixels) : nullptr;
}

Ref<CGImage> smallerPhoto(const QUrl& photo) {
    QFile file(photo.toLocalFile());
    if (!file.open(QFile::ReadOnly)) return nullptr;
    // Only what is asked for is read from the disk: mostly the size.
    const auto* bytes = reinterpret_cast<const char*>(file.map(0, file.size()));
    // The array only borrows the mapped bytes, which stay valid as long as `file` does. When
    // mapping fails there is no smaller picture, and the photo is copied as it is.
    return bytes ? smallerPhoto(QByteArray::fromRawData(bytes, file.size())) : nullptr;
}

// `write` puts it into its file. The picture is read from there, unless it is there already.
std::optional<PickedAsset> newAsset(const QString& extension, bool isVideo,
                                    const std::function<void(const QUrl&)>& write,
                                    const Ref<UIImage>& picture = nullptr) {
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + u'.' + extension);
    const QString path = file.toLocalFile();
    try {
        write(file);
        // Known from here on, so that the main loop needn't open it.
        if (isVideo) make<AVURLAsset>(file)->duration();
        // The shared pointer holds null, yet its deleter runs when the last copy of the asset
        // goes. It has its own copy of the path and finds nothing to remove if the file was moved
        // away.
        return PickedAsset{.url = file,
                           .isVideo = isVideo,
                           .picture = picture   ? canvasPicture(picture)
                                      : isVideo ? nullptr
                                                : canvasPictureOfFile(path),
                           .leftover = {nullptr, [path](std::nullptr_t) { QFile::remove(path); }}};
    } catch (const Error& error) {
        print(u"A photo or film cannot be taken: "_s + error.localizedDescription());
        return std::nullopt;
    }
}

std::optional<PickedAsset> assetOf(const Ref<CGImage>& picture) {
    // The picture is handed on beside the PNG, so newAsset needn't read back what it has just
    // written.
    return newAsset(
        u"png"_s, false, [&](const QUrl& copy) { FileManager::write(pngData(picture, PngSize::largeButSoon), copy); },
        make<UIImage>(picture));
}

} // namespace

std::optional<PickedAsset> copyPicked(const QUrl& original) {
    // Pipes and devices may have no end.
    if (!isPhotoOrFilm(original) || !QFileInfo(original.toLocalFile()).isFile()) return std::nullopt;
    const UTType type = UTType::ofFile(original.fileName());
    const bool isVideo = type.conformsTo("public.movie");
    const Ref<CGImage> smaller = isVideo ? nullptr : smallerPhoto(original);
    // A photo that fits keeps its bytes and takes the extension of its type; a smaller one has
    // become a PNG.
    auto asset = smaller ? assetOf(smaller)
                         : newAsset(isVideo ? "mov" : type.filenameExtension, isVideo,
                                    [&](const QUrl& copy) { FileManager::copyItem(original, copy); });
    // The copy itself is named by a UUID, so the name a person knows has to be taken from the
    // original.
    if (asset) asset->name = original.fileName();
    return asset;
}

std::optional<PickedAsset> copyPicked(const QByteArray& photo, const UTType& type) {
    if (const Ref<CGImage> smaller = smallerPhoto(photo)) return assetOf(smaller);
    return newAsset(type.filenameExtension, false, [&](const QUrl& copy) { FileManager::write(photo, copy); });
}

Ref<UIImage> wholePicture(const PickedAsset& photo) {
    // Only a reduced picture is worth reading again. That needs the file to be still at photo.url;
    // if it cannot be read, the reduced picture has to do.
    if (!photo.picture || !photo.picture->isReduced()) return photo.picture;
    const auto whole = UIImage::fromFile(photo.url.toLocalFile());
    return whole ? whole : photo.picture;
}

Task<Ref<UIImage>> wholePictureToOpen(PickedAsset photo) {
    const BusySign sign;
    const Ref<UIViewController> top = topControllerThatStays();
    // The photo was passed by value and lives in the task's frame, so the pool may refer to it
    // until the wait is over.
    const Ref<UIImage> picture = co_await onPool([&photo] { return wholePicture(photo); });
    // Another controller on top means that the person has moved on, and a late picture must not
    // open over it.
    co_return topControllerThatStays() == top ? picture : nullptr;
}

Task<std::vector<PickedAsset>> copyAllPicked(std::vector<QUrl> originals) {
    const BusySign sign;
    std::vector<PickedAsset> assets;
    for (const QUrl& original : originals) {
        // Each copy is awaited before the next begins, which keeps the order. One that fails is
        // left out and does not stop the rest.
        if (const auto copy = co_await onPool([original] { return copyPicked(original); })) assets.push_back(*copy);
    }
    co_return assets;
}

bool isPhotoOrFilm(const QUrl& file) {
    // Judged by the name alone; the file is not opened.
    const UTType type = UTType::ofFile(file.fileName());
    return type.conformsTo("public.image") || type.conformsTo("public.movie");
}
