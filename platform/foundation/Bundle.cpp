/*
 * Finds the folder of resources by climbing from the program's own place, and looks up files and
 * texts in it. A folder chosen through useAsMain() goes before the one found; the mutex guards
 * that choice, so that main() and useAsMain() may run on different threads.
 */
#include "platform/foundation/Bundle.h"

#include "platform/foundation/StringTable.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

std::mutex mutex;
QString chosen;

QString folderOfProgram() {
    return QFileInfo(u"/proc/self/exe"_s).canonicalPath();
}

// The source tree has them above the build folder, an installed program in its own share.
QString folderFoundAtStart() {
    const QString wanted = qEnvironmentVariable("VANTILE_RESOURCES");
    if (!wanted.isEmpty()) return QDir(wanted).canonicalPath();
    QDir above(folderOfProgram());
    // Climbs until a folder holds an Info.json or the root is passed: a program in /a/build finds
    // /a/resources on the second round.
    do {
        for (const char* folder : {"resources", "share/vantile/resources"}) {
            const QString path = above.filePath(QLatin1String(folder));
            if (QFileInfo::exists(path + QLatin1String("/Info.json"))) return path;
        }
    } while (above.cdUp());
    return {};
}

} // namespace

Bundle Bundle::main() {
    // Searched on the first call only, so a later change of the variable has no effect.
    static const QString found = folderFoundAtStart();
    const std::lock_guard lock(mutex);
    return Bundle(chosen.isEmpty() ? found : chosen);
}

void Bundle::useAsMain(const QString& folder) {
    const std::lock_guard lock(mutex);
    chosen = folder;
}

Bundle Bundle::ofModule(const QString& name) {
    for (const QString& folder : {main().path(), folderOfProgram()}) {
        const QString path = folder + u'/' + name + QLatin1String(".bundle");
        if (QFileInfo(path).isDir()) return Bundle(path);
    }
    qFatal("unable to find bundle named %s", qUtf8Printable(name));
}

Bundle::Bundle(const QString& folder)
    : folder(QDir::cleanPath(folder)) {}

std::optional<QUrl> Bundle::url(const QString& name, const QString& extension, const QString& subfolder) const {
    const QString file = extension.isEmpty() ? name : name + u'.' + extension;
    const QString path = QDir::cleanPath(folder + u'/' + subfolder + u'/' + file);
    // cleanPath has resolved any "..", so a name that climbs out no longer starts with the folder.
    // The added slash keeps /res2 from passing for /res.
    const bool isInside = path.startsWith(folder + u'/') && !path.contains(QChar::Null);
    if (name.isEmpty() || !isInside || !QFileInfo::exists(path)) return std::nullopt;
    return QUrl::fromLocalFile(path);
}

bool Bundle::hasFolder(const QString& name) const {
    QDirIterator folders(folder, QDir::Dirs | QDir::NoDotAndDotDot);
    while (folders.hasNext()) {
        folders.next();
        // Matches with or without the last extension: de.lproj answers to both de and de.lproj.
        if (folders.fileName() == name || folders.fileInfo().completeBaseName() == name) return true;
    }
    return false;
}

QString Bundle::localizedString(const QString& key, const QString& table) const {
    return StringTable::of(*this, table).text(key).value_or(key);
}

std::optional<QString> Bundle::info(const QString& key) const {
    return StringTable::at(folder + QLatin1String("/Info.json")).text(key);
}
