#include "tests/support/KeptPictures.h"

#include "tests/support/SourceTree.h"

#include <QDir>
#include <QImage>

QImage keep(const char* name, QImage picture) {
    const QString folder = inSourceTree(QStringLiteral("build/pictures"));
    QDir().mkpath(folder);
    picture.save(folder + u'/' + QLatin1String(name) + QStringLiteral(".png"));
    return picture;
}
