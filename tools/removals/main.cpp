#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/ObjectRemoval.h"
#include "tests/support/KeptPictures.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>
#include <QPainter>
#include <QTextStream>

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    const QDir photos(QString::fromLocal8Bit(arguments[1]));
    QFile file(QString::fromLocal8Bit(arguments[2]));
    if (!file.open(QIODevice::ReadOnly)) qFatal("no list");
    for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n', Qt::SkipEmptyParts)) {
        const QStringList words = line.split(u' ');
        if (count > 3 && !QString::fromLocal8Bit(arguments[3]).split(u',').contains(words[0])) continue;
        const auto photo = UIImage::fromFile(photos.filePath(words[1]));
        if (!photo) qFatal("There is no photo %s.", qPrintable(words[1]));
        QPolygon outline;
        for (const QString& point : words.mid(2))
            outline << QPoint(point.section(u',', 0, 0).toInt(), point.section(u',', 1, 1).toInt());
        const QRect box = outline.boundingRect();
        const int margin = std::max({96, box.width(), box.height()});
        const QRect window = box.adjusted(-margin, -margin, margin, margin) & photo->cgImage()->pixels().rect();
        QImage mask(window.size(), QImage::Format_Grayscale8);
        mask.fill(0);
        QPainter painter(&mask);
        painter.setPen(Qt::NoPen);
        painter.setBrush(Qt::white);
        painter.drawPolygon(outline.translated(-window.topLeft()));
        painter.end();
        const auto before = make<CGImage>(photo->cgImage()->pixels().copy(window));
        QElapsedTimer timer;
        timer.start();
        const auto after = withoutObject(before, make<CGImage>(mask));
        std::printf("%s %.2f s\n", qPrintable(words[0]), double(timer.elapsed()) / 1000);
        const QRect seen = box.adjusted(-margin * 6 / 10, -margin * 6 / 10, margin * 6 / 10, margin * 6 / 10) & window;
        QImage pair(seen.width() * 2, seen.height(), QImage::Format_RGB32);
        QPainter both(&pair);
        both.drawImage(0, 0, before->pixels(), seen.x() - window.x(), seen.y() - window.y(), seen.width(), seen.height());
        both.drawImage(seen.width(), 0, after->pixels(), seen.x() - window.x(), seen.y() - window.y(), seen.width(), seen.height());
        both.end();
        keep(qPrintable(QStringLiteral("removal-") + words[0]), pair);
    }
}
