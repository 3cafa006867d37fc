#include "platform/foundation/Bundle.h"

#include "platform/foundation/StringTable.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QUrl>

namespace {

std::mutex mutex;
QString chosen;

QString folderOfProgram() {
    return QFileInfo(QStringLiteral("/proc/self/exe")).canonicalPath();
}

QString folderFoundAtStart() {
    const QString program = folderOfProgram();
    for (const QString& folder : {qEnvironmentVariable("VANTILE_RESOURCES"), program + QLatin1String("/resources"),
                                  program + QLatin1String("/../share/vantile/resources")}) {
        if (!folder.isEmpty() && QFileInfo(folder).isDir()) return QDir(folder).canonicalPath();
    }
    return QStringLiteral(VANTILE_SOURCE_RESOURCES);
}

} // namespace

Bundle Bundle::main() {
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
    const bool isInside = path.startsWith(folder + u'/') && !path.contains(QChar::Null);
    if (name.isEmpty() || !isInside || !QFileInfo::exists(path)) return std::nullopt;
    return QUrl::fromLocalFile(path);
}

bool Bundle::hasFolder(const QString& name) const {
    QDirIterator folders(folder, QDir::Dirs | QDir::NoDotAndDotDot);
    while (folders.hasNext()) {
        folders.next();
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
