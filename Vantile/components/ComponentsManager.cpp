#include "Vantile/components/ComponentsManager.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/ZipArchive.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

QUrl ComponentsManager::componentsDirectory() {
    return appendingPathComponent(FileManager::documentDirectory(), u"Components"_s);
}

QUrl ComponentsManager::unpackComponent(const QUrl& archive) {
    const auto name = plainFileName(QFileInfo(lastPathComponent(archive)).completeBaseName());
    if (!name) throw Error(u"components"_s, 1, u"A component has no name."_s);
    const QUrl folder = appendingPathComponent(componentsDirectory(), *name);
    if (FileManager::fileExists(folder)) FileManager::removeItem(folder);
    FileManager::createDirectory(folder);
    unzip(archive, folder);
    return folder;
}
