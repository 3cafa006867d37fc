#include "Vantile/export/ExportFiles.h"

#include "Vantile/export/ExportResult.h"
#include "Vantile/store/explanation.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/graphics/ImageData.h"

#include <QFileInfo>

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

void nameFiles(ExportResult& result, const QString& name) {
    constexpr int longest = 80;
    QString wanted = name.simplified().left(longest).replace(u'/', u'-');
    while (wanted.startsWith(u'.'))
        wanted.remove(0, 1);
    const auto base = plainFileName(wanted);
    if (!base) return;
    try {
        const QUrl folder = newExportFile(QStringLiteral("exported"), FileManager::temporaryDirectory());
        FileManager::createDirectory(folder);
        int number = 0;
        for (QUrl& file : result.files) {
            const QString which = result.files.size() > 1 ? u'-' + QString::number(++number) : QString();
            const QUrl named =
                appendingPathComponent(folder, *base + which + u'.' + QFileInfo(file.fileName()).suffix());
            FileManager::moveItem(file, named);
            file = named;
        }
    } catch (const Error& error) {
        // They are there, whatever they are called.
        print(error.localizedDescription());
    }
}
