#include "Vantile/video/copyPickedFile.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"
#include "platform/graphics/ImageData.h"

#include <QFileInfo>
#include <QUrl>

#include <algorithm>

namespace {

constexpr int mostPixels = 8192;

QUrl newFile(const QString& extension) {
    return appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + u'.' + extension);
}

} // namespace

std::optional<QUrl> copyPickedFile(const QUrl& original, const std::optional<QString>& extension) {
    const QUrl copy = newFile(extension.value_or(QFileInfo(original.toLocalFile()).suffix()));
    try {
        FileManager::copyItem(original, copy);
        return copy;
    } catch (const Error& error) {
        print(error.localizedDescription());
        return std::nullopt;
    }
}

std::optional<QUrl> copyPickedPhoto(const QUrl& original) {
    const auto copy = copyPickedFile(original);
    if (!copy) return std::nullopt;
    try {
        const auto source = CGImageSource::create(FileManager::read(*copy));
        const CGSize size = source ? source->size(0) : CGSize();
        if (std::max(size.width, size.height) <= mostPixels) return copy;
        const QByteArray smaller = pngData(source->thumbnail(mostPixels));
        if (smaller.isEmpty()) return copy;
        const QUrl file = newFile(QStringLiteral("png"));
        FileManager::write(smaller, file);
        FileManager::removeItem(*copy);
        return file;
    } catch (const Error& error) {
        print(error.localizedDescription());
        return std::nullopt;
    }
}
