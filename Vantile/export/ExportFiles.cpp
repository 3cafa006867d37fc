/*
 * Creates, writes, discards and finally names the files of an export. An export writes to a random
 * name in the temporary directory and calls keepUnlessCancelled once the file is there; nameFiles
 * then moves the results into a folder of their own. Failures to write reach the caller, while
 * failures to name are only logged.
 */
#include "Vantile/export/ExportFiles.h"

#include "Vantile/export/ExportResult.h"
#include "Vantile/store/SharedFiles.h"
#include "Vantile/store/explanation.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/ImageData.h"

#include <QFileInfo>

QUrl newExportFile(const char* ending) {
    return appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + QLatin1String(ending));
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
    const QString base = fileNameOf(name);
    // When fileNameOf leaves nothing of the name, the files stay where they are.
    if (base.isEmpty()) return;
    try {
        removeOldSharedFiles();
        const QUrl folder = newSharedFolder();
        int number = 0;
        for (QUrl& file : result.files) {
            // A number alone would be that of another project of the day.
            const QString own = result.files.size() > 1
                                    ? format(localized("export.page_file"), {base, QString::number(++number)})
                                    : base;
            // The ending is that of the working file, so pictures and films can lie side by side
            // in one result.
            const QUrl named = appendingPathComponent(folder, own + u'.' + QFileInfo(file.fileName()).suffix());
            FileManager::moveItem(file, named);
            // Updated after each move: if a later one fails, every entry still points to where its
            // file is.
            file = named;
        }
    } catch (const Error& error) {
        // They are there, whatever they are called.
        print("Exported files keep their working names: " + error.localizedDescription());
    }
}
