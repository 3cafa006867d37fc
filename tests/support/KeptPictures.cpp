/*
 * Saves the picture as PNG, making the folder first, and hands it back for use in further checks.
 */
#include "tests/support/KeptPictures.h"

#include "tests/support/SourceTree.h"

#include <QDir>
#include <QImage>

using namespace Qt::StringLiterals;

QImage keep(const char* name, QImage picture) {
    const QString folder = inSourceTree(u"build/pictures"_s);
    QDir().mkpath(folder);
    picture.save(folder + u'/' + QLatin1String(name) + u".png"_s);
    return picture;
}
