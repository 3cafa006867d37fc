#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/SubjectMask.h"
#include "tests/support/Sheet.h"

#include <QDir>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <QPainter>

#include <set>

// tools-cutout PHOTOS MASKS: cuts the subjects out of photos and compares them with masks of the same names that were
// drawn by hand. Leaves a sheet in build/pictures; ends with 1 when a cut-out is not good enough.

namespace {

// The common area by the joint area.
double overlap(const QImage& found, const QImage& drawn) {
    double common = 0, joint = 0;
    for (int y = 0; y < found.height(); ++y) {
        for (int x = 0; x < found.width(); ++x) {
            const bool isFound = found.constScanLine(y)[x] > 127, isDrawn = drawn.constScanLine(y)[x] > 127;
            common += isFound && isDrawn;
            joint += isFound || isDrawn;
        }
    }
    return common / std::max(1., joint);
}

QImage onStrongColor(const QImage& picture) {
    constexpr int side = 400;
    QImage result(side, side, QImage::Format_RGB32);
    result.fill(QColor(20, 200, 90));
    if (picture.isNull()) return result;
    const QImage small = picture.scaled(side, side, Qt::KeepAspectRatio, Qt::SmoothTransformation);
    QPainter(&result).drawImage((side - small.width()) / 2, (side - small.height()) / 2, small);
    return result;
}

} // namespace

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    if (count != 3) qFatal("tools-cutout PHOTOS MASKS");
    const QDir photos(QString::fromLocal8Bit(arguments[1])), masks(QString::fromLocal8Bit(arguments[2]));
    const std::set<QString> people{"astronaut.png", "camera.png", "Astronaut.png"};

    std::vector<Named> cutouts;
    double sum = 0;
    int things = 0;
    bool isGood = true;
    for (const QString& name : masks.entryList({"*.png"}, QDir::Files)) {
        const auto photo = UIImage::fromFile(photos.filePath(name));
        if (!photo) qFatal("There is no photo %s.", qPrintable(name));
        QElapsedTimer timer;
        timer.start();
        const auto mask = subjectMask(photo->cgImage());
        const double seconds = double(timer.elapsed()) / 1000;
        const QImage drawn(masks.filePath(name));
        double found = 0;
        QImage alone;
        if (mask) {
            const QImage small = mask->pixels().scaled(drawn.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
            found = overlap(small.convertToFormat(QImage::Format_Grayscale8),
                            drawn.convertToFormat(QImage::Format_Grayscale8));
            alone = cutOut(photo->cgImage(), mask)->pixels();
        }
        const bool isPerson = people.contains(name);
        isGood = isGood && found >= (isPerson ? .95 : .8);
        if (!isPerson) {
            sum += found;
            ++things;
        }
        const QString title = QStringLiteral("%1  %2").arg(name).arg(found, 0, 'f', 3);
        std::printf("%s  %.2f s\n", qPrintable(title), seconds);
        cutouts.push_back({title, onStrongColor(alone)});
    }
    sheet("cutouts", 4, cutouts);
    const double mean = sum / std::max(1, things);
    std::printf("things on average  %.3f\n", mean);
    return isGood && mean >= .92 ? 0 : 1;
}
