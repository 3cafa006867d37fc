#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/SubjectMask.h"
#include "tests/support/Sheet.h"

#include <QDir>
#include <QDirIterator>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QGuiApplication>
#include <QPainter>
#include <QResource>

#include <algorithm>
#include <array>
#include <functional>

using namespace Qt::StringLiterals;

// tools-cutout PHOTOS MASKS [PHOTOS.rcc…]: cuts the subjects out of photos and compares them with masks of the same
// names that were drawn by hand. MASKS has a folder for each kind of subject. Leaves a sheet in build/pictures; ends
// with 1 when a kind is cut out worse than it was.

namespace {

// The common area by the joint area. What is drawn grey may stay or go.
double overlap(const QImage& found, const QImage& drawn) {
    double common = 0, joint = 0;
    for (int y = 0; y < found.height(); ++y) {
        for (int x = 0; x < found.width(); ++x) {
            const int wanted = drawn.constScanLine(y)[x];
            if (wanted > 64 && wanted < 192) continue;
            const bool isFound = found.constScanLine(y)[x] > 127, isDrawn = wanted > 127;
            common += isFound && isDrawn;
            joint += isFound || isDrawn;
        }
    }
    return common / std::max(1., joint);
}

// Drawn for photos of which no part stands for itself.
bool isBlack(const QImage& mask) {
    for (int y = 0; y < mask.height(); ++y)
        if (std::any_of(mask.constScanLine(y), mask.constScanLine(y) + mask.width(), std::identity())) return false;
    return true;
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

struct Kind {
    const char* name;
    double leastMean;
    double least;
};

// As good as they were when this was written. In "alike" somebody's hair has the colours of the wall. In the last
// nothing is to be cut out. What is aimed at is .9 on average and .75 at least, in each kind; where nothing is cut out,
// because the brush is better, counts as 0.
constexpr std::array kinds{Kind{"people", .96, .95}, Kind{"flash", .89, .89},   Kind{"in-front", .97, .97},
                           Kind{"alike", .9, .9},    Kind{"animals", .97, .95}, Kind{"things", .95, .92},
                           Kind{"plants", .92, .75}, Kind{"vehicles", .9, .79}, Kind{"buildings", .91, .83},
                           Kind{"kites", .95, .95},  Kind{"thin", .88, .82},    Kind{"unclear", 1, 1}};

struct Result {
    double overlap = 0;
    Named cutout;
};

QString photoNamed(const QString& name, const QDir& photos) {
    const QStringList files = photos.entryList({name + ".*"}, QDir::Files | QDir::CaseSensitive);
    if (!files.isEmpty()) return photos.filePath(files.first());
    // Of two that were packed under one name it is always the same.
    QString last;
    QDirIterator packed(":/gcompris", {name + ".webp"}, QDir::Files, QDirIterator::Subdirectories);
    while (packed.hasNext())
        last = std::max(last, packed.next());
    return last;
}

Result tried(const QDir& photos, const QString& maskPath) {
    const QString name = QFileInfo(maskPath).completeBaseName();
    const auto photo = UIImage::fromFile(photoNamed(name, photos));
    if (!photo) qFatal("There is no photo %s.", qPrintable(name));
    QElapsedTimer timer;
    timer.start();
    const auto mask = subjectMask(photo->cgImage());
    const double seconds = double(timer.elapsed()) / 1000;
    const QImage drawn = QImage(maskPath).convertToFormat(QImage::Format_Grayscale8);
    Result result{.overlap = mask || !isBlack(drawn) ? 0. : 1.};
    QImage alone;
    if (mask) {
        const QImage small = mask->pixels().scaled(drawn.size(), Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
        result.overlap = overlap(small.convertToFormat(QImage::Format_Grayscale8), drawn);
        alone = cutOut(photo->cgImage(), mask)->pixels();
    }
    const QString title = u"%1  %2"_s.arg(name).arg(result.overlap, 0, 'f', 3);
    std::printf("  %s  %.2f s\n", qPrintable(title), seconds);
    result.cutout = {title, onStrongColor(alone)};
    return result;
}

} // namespace

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    if (count < 3) qFatal("tools-cutout PHOTOS MASKS [PHOTOS.rcc…]");
    for (int i = 3; i < count; ++i)
        if (!QResource::registerResource(arguments[i])) qFatal("%s holds no files.", arguments[i]);
    const QDir photos(QString::fromLocal8Bit(arguments[1])), masks(QString::fromLocal8Bit(arguments[2]));

    std::vector<Named> cutouts;
    bool isGood = true;
    for (const Kind& kind : kinds) {
        const QDir folder(masks.filePath(kind.name));
        const QStringList names = folder.entryList({"*.png"}, QDir::Files);
        double sum = 0, least = 1;
        for (const QString& name : names) {
            Result result = tried(photos, folder.filePath(name));
            sum += result.overlap;
            least = std::min(least, result.overlap);
            cutouts.push_back(std::move(result.cutout));
        }
        const double mean = sum / std::max(1, int(names.size()));
        std::printf("%s: %.3f on average, %.3f at least, %d photos\n", kind.name, mean, least, int(names.size()));
        isGood = isGood && mean >= kind.leastMean && least >= kind.least;
    }
    sheet("cutouts", 6, cutouts);
    return isGood ? 0 : 1;
}
