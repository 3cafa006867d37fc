#include "Vantile/store/SharedArchive.h"

#include "Vantile/store/Project.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"

#include <QDateTime>
#include <QDir>

namespace {

constexpr double secondsToStay = 24 * 60 * 60;
constexpr auto ending = ".pellamproj";

} // namespace

Task<QUrl> archiveToShare(Ref<Project> project) {
    co_await onPool(removeOldArchives);
    const QUrl file = appendingPathComponent(FileManager::documentDirectory(), project->id + ending);
    if (FileManager::fileExists(file)) FileManager::removeItem(file);
    co_await project->exportArchive(file);
    co_return file;
}

void removeOldArchives() {
    try {
        const QDir documents(FileManager::documentDirectory().toLocalFile());
        const auto latest = QDateTime::fromMSecsSinceEpoch(
            qint64((Clock::current().now().timeIntervalSince1970() - secondsToStay) * 1000));
        for (const QFileInfo& file : documents.entryInfoList({QString('*') + ending}, QDir::Files)) {
            if (file.lastModified() < latest) FileManager::removeItem(QUrl::fromLocalFile(file.filePath()));
        }
    } catch (const Error& error) {
        print(error.localizedDescription());
    }
}
