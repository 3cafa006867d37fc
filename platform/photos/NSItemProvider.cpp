/*
 * Answers for an asset by its file name and its first resource, which is the main file.
 */
#include "platform/photos/NSItemProvider.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UTType.h"

bool NSItemProvider::hasItemConformingTo(const QString& type) const {
    return UTType::ofFile(asset->filename()).conformsTo(type);
}

bool NSItemProvider::isThere() const {
    return FileManager::fileExists(asset->resources().front().url);
}

void NSItemProvider::loadFileRepresentation(const QString& type,
                                            std::function<void(const std::optional<QUrl>&)> completion) const {
    std::optional<QUrl> file;
    if (hasItemConformingTo(type)) file = asset->resources().front().url;
    // The task captures the address and not the provider, which may be gone by then. Whether the
    // file exists is asked just before `completion`, which also hears of a wrong type this way,
    // with nothing.
    DispatchQueue::global(QualityOfService::userInitiated).async([file, completion = std::move(completion)] {
        completion(file && FileManager::fileExists(*file) ? file : std::nullopt);
    });
}
