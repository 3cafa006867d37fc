/*
 * Keeps small JPEG files of videos and HEIC pictures in the caches directory, so that they need
 * not be decoded again. Everything needed to find one is in its file name: the asset, its date of
 * change and the side. There is no list to keep in step, and no state in memory. Failures are
 * swallowed, since a lost thumbnail only costs time.
 */
#include "platform/photos/Thumbnails.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UTType.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/ImageData.h"

#include <set>

namespace {

// Measured on the picture made, not on the size asked for. A picture of 4096 by 2048 that fills
// 600 by 600 has a side of 1200 and is not kept here.
constexpr int largest = 600;

bool takesLong(const PHAsset& asset) {
    return asset.mediaType() == PHAssetMediaType::video ||
           UTType::ofFile(asset.filename()).identifier == QLatin1String("public.heic");
}

QUrl folder() {
    return appendingPathComponent(FileManager::cachesDirectory(), "thumbnails");
}

// "identifier-changed-side.jpg"
QUrl fileFor(const PHAsset& asset, int side) {
    // With the change in milliseconds in the name, an edited file looks for a name that does not
    // exist yet.
    const auto changed = qint64(asset.modificationDate().timeIntervalSince1970() * 1000);
    return appendingPathComponent(folder(),
                                  QString("%1-%2-%3.jpg").arg(asset.localIdentifier()).arg(changed).arg(side));
}

} // namespace

Ref<CGImage> Thumbnails::find(const PHAsset& asset, int side) {
    if (side > largest || !takesLong(asset)) return nullptr;
    try {
        const Ref<CGImageSource> source = CGImageSource::create(FileManager::read(fileFor(asset, side)));
        return source ? source->image(0) : nullptr;
    } catch (const Error&) {
        return nullptr;
    }
}

void Thumbnails::keep(const Ref<CGImage>& picture, const PHAsset& asset, int side) {
    if (side > largest || !takesLong(asset)) return;
    try {
        // Done before each write, as the caches may have been emptied since the last one.
        FileManager::createDirectory(folder());
        FileManager::write(jpegData(picture, 0.85), fileFor(asset, side));
    } catch (const Error&) {
        // It will be made again.
    }
}

void Thumbnails::removeOthers(const std::vector<Ref<PHAsset>>& assets) {
    std::set<QString> known;
    for (const Ref<PHAsset>& asset : assets)
        known.insert(asset->localIdentifier());
    try {
        for (const FileManager::Item& item : FileManager::itemsInDirectory(folder())) {
            // Takes the first five parts between dashes as the identifier, which fits one that has
            // four dashes itself, as a UUID does. The date and the side play no part.
            if (!known.contains(item.url.fileName().section('-', 0, 4))) FileManager::removeItem(item.url);
        }
    } catch (const Error&) {
        // There are none.
    }
}
