#include "animated-image/ImageScale.h"

#include <QFileInfo>
#include <QRegularExpression>

double imageScaleOfFile(const QString& path) {
    static const QRegularExpression mark(QStringLiteral("..@([0-9]+\\.?[0-9]*)x$"));
    const QString withoutExtension = path.left(path.size() - QFileInfo(path).suffix().size() - 1);
    const auto found = mark.match(withoutExtension);
    const double scale = found.hasMatch() ? found.captured(1).toDouble() : 1;
    return scale > 0 ? scale : 1;
}
