#include "Vantile/export/ExportFiles.h"

#include "Vantile/export/ExportResult.h"
#include "Vantile/export/ShareDestinations.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/ImageData.h"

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
        if (isDiskFull(error)) throw;
        throw ShareError(ShareError::fileError);
    }
}

void keepUnlessCancelled(const QUrl& file) {
    if (!Task<>::isCancelled()) return;
    FileManager::removeItem(file);
    throw CancellationError();
}
