#include "Vantile/store/LastingFiles.h"

#include "Vantile/store/thumbnailFileName.h"
#include "platform/foundation/FileManager.h"

#include <QFileInfo>

namespace {

// These are written by `FileManager::write`, which waits for the disk itself.
bool lastsAnyway(const QString& name) {
    return name.startsWith("project.plist") || name.startsWith("pageThumb-") || name == thumbnailFileName();
}

} // namespace

void LastingFiles::update(const QUrl& projectFolder) {
    std::map<QString, Version> present;
    std::vector<QString> added;
    for (const QString& name : FileManager::namesInDirectory(projectFolder)) {
        const QFileInfo file(appendingPathComponent(projectFolder, name).toLocalFile());
        if (lastsAnyway(name) || !file.isFile()) continue;
        const Version version{file.size(), file.lastModified()};
        const auto found = known.find(name);
        if (found == known.end() || found->second != version) added.push_back(name);
        present.emplace(name, version);
    }
    if (!added.empty()) FileManager::synchronize(projectFolder, added);
    if (!std::exchange(isListed, true)) FileManager::synchronize(projectFolder.adjusted(QUrl::RemoveFilename), {});
    known = std::move(present);
}
