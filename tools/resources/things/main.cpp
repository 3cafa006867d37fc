/*
 * Turns the files named on standard input, one a line, into raw bytes on standard output, or into
 * lines of text for sizes. The first argument picks one writer, and resource files are registered
 * before the first name is read, so names can point into them. Pictures go out without header or
 * separator and unusable ones are left out, so a reader must know the size of a picture and can't
 * match pictures to names by count.
 */
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/SubjectMask.h"
#include "tools/resources/things/pictures.h"

#include <QGuiApplication>
#include <QImageReader>
#include <QPainter>
#include <QResource>
#include <QTextStream>

#include <vector>

// make-lessons models|drawings|grounds|photos [FILES.rcc…] < list of files > pictures
// make-lessons sizes [FILES.rcc…] < list of photos > width and height of each

namespace {

// In the middle of a square; grounds fill it.
QImage fitted(const QString& path, int side, int room, Qt::AspectRatioMode mode, const QColor& around) {
    // Scales while decoding, and returns a null image on failure, over which the callers' loops
    // run zero times. A 1000 by 500 file with side 256, room 248 and KeepAspectRatio becomes 248
    // by 124 and is drawn at 4, 66.
    QImageReader reader(path);
    if (!reader.size().isValid()) return {};
    reader.setScaledSize(reader.size().scaled(room, room, mode));
    const QImage picture = reader.read();
    if (picture.isNull()) return {};
    QImage result(side, side, QImage::Format_RGBA8888_Premultiplied);
    result.fill(around);
    QPainter(&result).drawImage((side - picture.width()) / 2, (side - picture.height()) / 2, picture);
    return result;
}

void writeSize(const QString& path) {
    const auto photo = UIImage::fromFile(path);
    if (!photo) qFatal("There is no photo %s.", qPrintable(path));
    std::printf("%d %d\n", int(photo->size().width), int(photo->size().height));
}

} // namespace

void writeDrawing(const QString& path) {
    constexpr int side = 256;
    const QImage picture = fitted(path, side, 248, Qt::KeepAspectRatio, Qt::transparent);
    std::vector<uchar> bytes;
    int covered = 0, atRim = 0;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < side; ++x) {
            const uchar* point = picture.constScanLine(y) + 4 * x;
            // The alpha goes out twice to give five bytes a point, as writeModel does with its
            // coverage and presence.
            bytes.insert(bytes.end(), {point[0], point[1], point[2], point[3], point[3]});
            const bool isThere = point[3] > 127;
            covered += isThere;
            // The picture fills 4 to 251 at most, so this counts its outer three points on each
            // side: 4 to 6 and 249 to 251.
            atRim += isThere && (x < 7 || y < 7 || x > 248 || y > 248);
        }
    }
    // Lines alone, and pictures with a ground of their own, teach nothing.
    if (covered >= 4000 && covered <= 52000 && atRim <= 600) std::fwrite(bytes.data(), 1, bytes.size(), stdout);
}

void writeGround(const QString& path) {
    const QImage picture = fitted(path, 640, 640, Qt::KeepAspectRatioByExpanding, Qt::gray);
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x)
            std::fwrite(picture.constScanLine(y) + 4 * x, 1, 3, stdout);
}

void writePhoto(const QString& path) {
    constexpr int side = 384;
    const auto photo = UIImage::fromFile(path);
    const auto mask = photo ? subjectMask(photo->cgImage()) : nullptr;
    if (!mask) {
        qWarning("Nothing can be cut out of %s.", qPrintable(path));
        return;
    }
    // Both are squashed to the same square, so colours and mask still match point for point.
    const QImage colors =
        photo->cgImage()->pixels().scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    const QImage there = mask->pixels().scaled(side, side, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            const QRgb color = colors.pixel(x, y);
            for (const int value : {qRed(color), qGreen(color), qBlue(color), qGray(there.pixel(x, y))})
                std::putchar(value);
        }
    }
}

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    const QByteArray kind = count > 1 ? arguments[1] : "";
    for (int i = 2; i < count; ++i)
        if (!QResource::registerResource(arguments[i])) qFatal("%s holds no files.", arguments[i]);
    // Any other word, and no word at all, falls through to writeGround.
    const auto write = kind == "models"     ? writeModel
                       : kind == "drawings" ? writeDrawing
                       : kind == "photos"   ? writePhoto
                       : kind == "sizes"    ? writeSize
                                            : writeGround;
    QTextStream names(stdin);
    // readLine gives a null string at the end of the input; a blank line is empty but not null and
    // doesn't stop the loop.
    for (QString name = names.readLine(); !name.isNull(); name = names.readLine())
        write(name);
}
