/*
 * Copies the image and the film of a moving photo into a cache folder and reports both or nothing.
 * The copying runs on a global queue, and the answer is passed to the main queue.
 */
#include "Vantile/rendering/LivePhoto.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UUID.h"

namespace {

QUrl copied(const PHAssetResource& resource) {
    const QUrl folder = appendingPathComponent(FileManager::cachesDirectory(), QStringLiteral("LivePhoto"));
    FileManager::createDirectory(folder);
    const QString extension = UTType::named(resource.uniformTypeIdentifier()).filenameExtension;
    // A new name for each copy, so that two photos with the same file name do not collide; the
    // ending comes from the type.
    const QUrl file = appendingPathComponent(folder, uuidString() + u'.' + extension);
    FileManager::copyItem(resource.url, file);
    return file;
}

std::optional<LivePhotoResources> copied(const std::vector<PHAssetResource>& livePhoto) {
    std::optional<QUrl> image, video;
    for (const PHAssetResource& resource : livePhoto) {
        // Whatever is not the paired film counts as the image, and a later one replaces an
        // earlier. A failed copy is logged and leaves its place empty, which makes the whole
        // answer empty.
        try {
            (resource.type == PHAssetResourceType::pairedVideo ? video : image) = copied(resource);
        } catch (const Error& error) {
            print(
                QStringLiteral("Could not save %1: %2").arg(resource.originalFilename(), error.localizedDescription()));
        }
    }
    if (!image || !video) return std::nullopt;
    return LivePhotoResources{*image, *video};
}

} // namespace

void extractLivePhoto(const std::vector<PHAssetResource>& livePhoto,
                      std::function<void(const std::optional<LivePhotoResources>&)> completion) {
    DispatchQueue::global().async([livePhoto, completion = std::move(completion)] {
        // The files are copied while this block is being made, still in the background; the main
        // queue only calls the completion.
        DispatchQueue::main().async([completion, files = copied(livePhoto)] { completion(files); });
    });
}
