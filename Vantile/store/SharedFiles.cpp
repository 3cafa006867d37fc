#include "Vantile/store/SharedFiles.h"

#include "Vantile/store/Project.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/UUID.h"

#include <QDateTime>
#include <QDir>

namespace {

constexpr double secondsToStay = 24 * 60 * 60;
constexpr auto ending = ".pellamproj";

QUrl sharedFiles() {
    return appendingPathComponent(FileManager::documentDirectory(), "Shared");
}

void removeOld(const QUrl& folder, const QStringList& names, QDir::Filters kind) {
    const auto latest =
        QDateTime::fromMSecsSinceEpoch(qint64((Clock::current().now().timeIntervalSince1970() - secondsToStay) * 1000));
    for (const QFileInfo& item : QDir(folder.toLocalFile()).entryInfoList(names, kind | QDir::NoDotAndDotDot)) {
        if (item.lastModified() < latest) FileManager::removeItem(QUrl::fromLocalFile(item.filePath()));
    }
}

} // namespace

QUrl newSharedFolder() {
    const QUrl folder = appendingPathComponent(sharedFiles(), uuidString());
    FileManager::createDirectory(folder);
    return folder;
}

QString fileNameOf(const QString& title) {
    constexpr int longest = 80;
    QString name = title.simplified().left(longest).replace(u'/', u'-');
    while (name.startsWith(u'.'))
        name.remove(0, 1);
    return plainFileName(name).value_or(QString());
}

Task<QUrl> archiveToShare(Ref<Project> project) {
    co_await onPool(removeOldSharedFiles);
    const QString name = fileNameOf(project->name);
    const QUrl file = appendingPathComponent(newSharedFolder(), (name.isEmpty() ? project->id : name) + ending);
    co_await project->exportArchive(file);
    co_return file;
}

void removeOldSharedFiles() {
    try {
        removeOld(sharedFiles(), {}, QDir::Dirs);
        removeOld(FileManager::documentDirectory(), {QString('*') + ending}, QDir::Files);
    } catch (const Error& error) {
        print("Shared files of former days cannot be removed: " + error.localizedDescription());
    }
}
