/*
 * Climbs once from the running program's folder to the nearest one with CMakePresets.json, and
 * puts that before each path.
 */
#include "tests/support/SourceTree.h"

#include <QDir>
#include <QFileInfo>

using namespace Qt::StringLiterals;

QString inSourceTree(const QString& path) {
    static const QString root = [] {
        QDir folder(QFileInfo(u"/proc/self/exe"_s).canonicalPath());
        while (!folder.exists(u"CMakePresets.json"_s) && folder.cdUp()) {
        }
        return folder.path() + u'/';
    }();
    return root + path;
}
