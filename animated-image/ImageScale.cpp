#include "animated-image/ImageScale.h"

#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

double imageScaleOfFile(const QString& path) {
    static const QRegularExpression mark(u"...@([0-9]+\\.?[0-9]*)x$"_s);
    const QString extension = QFileInfo(path).suffix();
    const auto found = mark.match(extension.isEmpty() ? path : path.chopped(extension.size() + 1));
    const double scale = found.hasMatch() ? found.captured(1).toDouble() : 1;
    return scale > 0 ? scale : 1;
}
