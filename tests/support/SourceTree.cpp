#include "tests/support/SourceTree.h"

#include <QDir>
#include <QFileInfo>

QString inSourceTree(const QString& path) {
    static const QString root = [] {
        QDir folder(QFileInfo(QStringLiteral("/proc/self/exe")).canonicalPath());
        while (!folder.exists(QStringLiteral("CMakePresets.json")) && folder.cdUp()) {}
        return folder.path() + u'/';
    }();
    return root + path;
}
