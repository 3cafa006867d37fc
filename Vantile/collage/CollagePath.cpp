#include "Vantile/collage/CollagePath.h"

#include "platform/graphics/SvgPath.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

QString CollagePath::absolutePathText(const QString& path, double width, double height) {
    static const QRegularExpression stroke(u"([a-zA-Z])([0-9-., ]+)"_s), gaps(u"[, ]+"_s);
    QStringList parts;
    for (const QRegularExpressionMatch& match : stroke.globalMatch(path)) {
        parts << match.captured(1);
        bool isAcross = true;
        for (const QString& number : match.captured(2).split(gaps, Qt::SkipEmptyParts)) {
            bool isNumber;
            const double part = number.toDouble(&isNumber);
            parts << (isNumber ? QString::number(part * (isAcross ? width : height), 'f', 2) : number);
            isAcross = !isAcross;
        }
    }
    return parts.join(u' ');
}

CGPath CollagePath::path(const QString& path, CGSize size) {
    return pathFromSvg(absolutePathText(path, size.width, size.height).toUtf8()).value_or(CGPath());
}
