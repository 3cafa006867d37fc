#include "Vantile/imports/copyPicked.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UTType.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/ImageData.h"

#include <QFile>

#include <algorithm>

namespace {

constexpr int mostPixels = 8192;

QUrl newFile(const QString& extension) {
    return appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + u'.' + extension);
}

// A smaller picture of one that is too large; nothing for all others.
QByteArray smallerPhoto(const QUrl& photo) {
    QFile file(photo.toLocalFile());
    if (!file.open(QFile::ReadOnly)) return {};
    // Only what is asked for is read from the disk: mostly the size.
    const uchar* bytes = file.map(0, file.size());
    if (!bytes) return {};
    const auto source =
        CGImageSource::create(QByteArray::fromRawData(reinterpret_cast<const char*>(bytes), file.size()));
    const CGSize size = source ? source->size(0) : CGSize();
    return std::max(size.width, size.height) > mostPixels ? pngData(source->thumbnail(mostPixels)) : QByteArray();
}

} // namespace

std::optional<PickedAsset> copyPicked(const QUrl& original) {
    const UTType type = UTType::ofFile(original.fileName());
    const bool isVideo = type.conformsTo("public.movie");
    if (!isVideo && !type.conformsTo("public.image")) return std::nullopt;
    try {
        const QByteArray smaller = isVideo ? QByteArray() : smallerPhoto(original);
        const QUrl copy = newFile(isVideo ? "mov" : smaller.isEmpty() ? type.filenameExtension : "png");
        if (smaller.isEmpty()) {
            FileManager::copyItem(original, copy);
        } else {
            FileManager::write(smaller, copy);
        }
        const auto remove = [path = copy.toLocalFile()](std::nullptr_t) { QFile::remove(path); };
        return PickedAsset{.url = copy, .isVideo = isVideo, .leftover = {nullptr, remove}};
    } catch (const Error& error) {
        print(error.localizedDescription());
        return std::nullopt;
    }
}
