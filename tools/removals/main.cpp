/*
 * Takes painted things out of listed photos, times each removal and keeps before-and-after
 * pictures to judge by eye. A list line becomes a Removal, whose path is filled into a mask; photo
 * and mask go to withoutObject, and the same crop of both states lands side by side in one
 * picture. That picture is kept at full size and goes, smaller, onto the sheet at the end. The
 * path stays in the photo's points throughout; only the mask is scaled. A missing list or photo
 * ends the whole run.
 */
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/ObjectRemoval.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/Sheet.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>
#include <QPainter>
#include <QPainterPath>

using namespace Qt::StringLiterals;

// tools-removal PHOTOS THINGS [NAME…]: takes things out of photos. Each line of THINGS has a name, the photo, and what
// somebody painted there, in the photo's points: an outline, or the width of a brush and its strokes with "/" between
// them. Leaves in build/pictures what was there before, with the rim of the paint, and after: all together, and each at
// full size.

namespace {

struct Removal {
    QString name;
    QString photo;
    QPainterPath paint;
};

// The first word decides: "10,20" has a comma and starts an outline, "40" has none and is the
// width of a brush, so the points begin one word later. At least one word must be there.
QPainterPath paintOf(const QStringList& words) {
    const bool isOutline = words.first().contains(u',');
    QPainterPath lines;
    bool isFirst = true;
    for (const QString& word : words.mid(isOutline ? 0 : 1)) {
        if (word != u"/") {
            const QPointF point(word.section(u',', 0, 0).toInt(), word.section(u',', 1, 1).toInt());
            if (isFirst) lines.moveTo(point);
            // A click is a short stroke.
            lines.lineTo(isFirst ? point + QPointF(.1, 0) : point);
        }
        // The point after a slash opens a new stroke; otherwise paint would join the two.
        isFirst = word == u"/";
    }
    if (isOutline) return lines;
    QPainterPathStroker brush(QPen(Qt::black, words.first().toInt(), Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    // Merges strokes that overlap, so that the red rim in main has no lines inside the paint.
    return brush.createStroke(lines).simplified();
}

std::vector<Removal> removals(const QString& path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) qFatal("There is no list %s.", qPrintable(path));
    std::vector<Removal> all;
    for (const QString& line : QString::fromUtf8(file.readAll()).split(u'\n', Qt::SkipEmptyParts)) {
        const QStringList words = line.split(u' ');
        all.push_back({words[0], words[1], paintOf(words.mid(2))});
    }
    return all;
}

// No sharper than the photo editor's brush.
QImage painted(const QPainterPath& paint, QSize photo) {
    // A photo of 4000 by 3000 gets a mask of 1024 by 768. One of 800 by 600 would be scaled up, so
    // boundedTo keeps its own size.
    const QSize size = photo.scaled(1024, 1024, Qt::KeepAspectRatio).boundedTo(photo);
    QImage mask(size, QImage::Format_Grayscale8);
    // A new QImage holds whatever was in memory.
    mask.fill(0);
    QPainter painter(&mask);
    painter.scale(double(size.width()) / photo.width(), double(size.height()) / photo.height());
    painter.fillPath(paint, Qt::white);
    return mask;
}

} // namespace

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    if (count < 3) qFatal("tools-removal PHOTOS THINGS [NAME…]");
    const QStringList names = application.arguments().mid(3);
    const QDir photos(QString::fromLocal8Bit(arguments[1]));
    std::vector<Named> pairs;
    for (const Removal& removal : removals(QString::fromLocal8Bit(arguments[2]))) {
        if (!names.isEmpty() && !names.contains(removal.name)) continue;
        const auto photo = UIImage::fromFile(photos.filePath(removal.photo));
        if (!photo) qFatal("There is no photo %s.", qPrintable(removal.photo));
        const QImage before = photo->cgImage()->pixels();
        const auto mask = make<CGImage>(painted(removal.paint, before.size()));
        QElapsedTimer timer;
        timer.start();
        const QImage after = withoutObject(photo->cgImage(), mask)->pixels();
        std::printf("%-10s %.2f s\n", qPrintable(removal.name), double(timer.elapsed()) / 1000);

        const QRect box = removal.paint.boundingRect().toAlignedRect();
        // Paint of 200 by 100 gets 120 on each side, cut off where the photo ends.
        const int margin = std::max(box.width(), box.height()) * 6 / 10;
        const QRect seen = box.adjusted(-margin, -margin, margin, margin) & before.rect();
        QImage pair(2 * seen.width(), seen.height(), QImage::Format_ARGB32_Premultiplied);
        pair.fill(Qt::transparent);
        QPainter painter(&pair);
        painter.drawImage(QPoint(0, 0), before, seen);
        painter.drawImage(QPoint(seen.width(), 0), after, seen);
        painter.setPen(QPen(Qt::red, std::max(1., seen.width() / 300.)));
        // Keeps the rim in the left half, even where paint reaches the edge of the crop.
        painter.setClipRect(0, 0, seen.width(), seen.height());
        painter.drawPath(removal.paint.translated(-seen.topLeft()));
        painter.end();
        keep(qPrintable(u"removal-"_s + removal.name), pair);
        pairs.push_back({removal.name, pair.scaled(900, 500, Qt::KeepAspectRatio, Qt::SmoothTransformation)});
    }
    sheet("removals", 2, pairs);
}
