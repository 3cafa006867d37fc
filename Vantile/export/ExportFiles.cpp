#include "Vantile/export/ExportFiles.h"

#include "Vantile/export/ExportResult.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/ImageData.h"

#include <QFileDevice>

#include <cerrno>

QUrl newExportFile(const QString& name, const QUrl& folder) {
    const QUrl url = appendingPathComponent(folder, name);
    if (FileManager::fileExists(url)) FileManager::removeItem(url);
    return url;
}

void writePNG(const Ref<CGImage>& image, const QUrl& url) {
    const QByteArray bytes = pngData(image);
    if (bytes.isEmpty()) throw ShareError(ShareError::fileError);
    try {
        FileManager::write(bytes, url);
    } catch (const Error& error) {
        // A file that could be opened lacks room. When some of it was written, there is no reason given.
        const int reason = error.code();
        const bool isFull =
            reason == QFileDevice::NoError || reason == QFileDevice::WriteError || reason == QFileDevice::ResourceError;
        if (isFull) throw Error(QStringLiteral("NSPOSIXErrorDomain"), ENOSPC, error.localizedDescription());
        throw ShareError(ShareError::fileError);
    }
}

void keepUnlessCancelled(const QUrl& file) {
    if (!Task<>::isCancelled()) return;
    FileManager::removeItem(file);
    throw CancellationError();
}
