/*
 * Takes each photo from its file through autoValues and adjusted(), measures with atAnEnd() how
 * many points were pushed to black or white, and collects small copies for the first sheet. For
 * photos that have counterparts from the other program, four single tones at fixed strengths go
 * onto the second sheet. One photo over the limit decides the exit code, but the loop still goes
 * through the rest, so the printed table is complete.
 */
#include "PhotoEditorKit/model/AutoValues.h"
#include "PhotoEditorKit/model/ImageProcessor.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/Sheet.h"

#include <QDir>
#include <QGuiApplication>

using namespace Qt::StringLiterals;

// tools-adjustments PHOTOS OTHERS: what "Auto" and the tones do to photos, on two sheets in build/pictures. `OTHERS`
// has what another program made of them. Ends with 1 when "Auto" takes more than it should from a photo.

namespace {

using enum AdjustmentKind;

QImage adjusted(const Ref<CGImage>& photo, const AdjustmentValues::Values& values) {
    const Ref<CIImage> image = ImageProcessor::apply(make<CIImage>(photo), values);
    return CIContext().createCGImage(image, image->extent())->pixels();
}

// In percent of all points.
double atAnEnd(const QImage& picture) {
    double count = 0;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            const QRgb pixel = picture.pixel(x, y);
            const auto [lowest, highest] = std::minmax({qRed(pixel), qGreen(pixel), qBlue(pixel)});
            // One channel is enough: pure red (255, 0, 0) counts, though it is neither black nor
            // white.
            count += lowest == 0 || highest == 255;
        }
    }
    return 100 * count / (double(picture.width()) * picture.height());
}

// Fits into 360 by 240 and keeps the proportions, so 2000 by 3000 becomes 160 by 240. It is for
// the sheets only: smoothing would average away the very points that atAnEnd() looks for.
QImage small(const QImage& picture) {
    return picture.scaled(360, 240, Qt::KeepAspectRatio, Qt::SmoothTransformation);
}

} // namespace

int main(int count, char** arguments) {
    const QGuiApplication application(count, arguments);
    if (count != 3) qFatal("tools-adjustments PHOTOS OTHERS");
    const QDir photos(QString::fromLocal8Bit(arguments[1])), others(QString::fromLocal8Bit(arguments[2]));

    bool isGood = true;
    std::vector<Named> automatic, tones;
    for (const QFileInfo& file : photos.entryInfoList(QDir::Files)) {
        const Ref<CGImage> photo = upright(UIImage::fromFile(file.filePath()))->cgImage();
        const auto values = autoValues(make<CIImage>(photo));
        const QImage before = photo->pixels(), after = adjusted(photo, values);
        // Points that were at an end before are not blamed on "Auto". From 1.00 % to 1.40 % is
        // 0.40 and passes, from 0 % to 0.60 % does not.
        const double more = atAnEnd(after) - atAnEnd(before);
        isGood = isGood && more <= 0.5;
        std::printf("%-20s at an end %5.2f %% -> %5.2f %%", qPrintable(file.fileName()), atAnEnd(before),
                    atAnEnd(after));
        for (const auto& [kind, value] : values)
            std::printf("  %s %.0f", qPrintable(title(kind)), value);
        std::printf("\n");
        automatic.push_back({file.completeBaseName(), small(before)});
        automatic.push_back({u"Auto, %1 % more at an end"_s.arg(more, 0, 'f', 2), small(after)});

        const std::pair<const char*, AdjustmentValues::Values> tools[]{{"highlights", {{highlights, -60}}},
                                                                       {"shadows", {{shadows, 60}}},
                                                                       {"brilliance", {{brilliance, 60}}},
                                                                       {"definition", {{definition, 100}}}};
        // For "beach.jpg" and "shadows" this loads "beach-shadows.png". The picture is null when
        // it cannot be read.
        const auto other = [&](const char* tool) {
            return QImage(others.filePath(file.completeBaseName() + u'-' + QLatin1StringView(tool) + ".png"));
        };
        // The shadows picture stands for the whole set: without it the photo is left off the
        // second sheet.
        if (other("shadows").isNull()) continue;
        for (const auto& [tool, change] : tools) {
            // Three pictures for each tone, in the order before, ours, theirs.
            tones.push_back({file.completeBaseName(), small(before)});
            tones.push_back({QLatin1StringView(tool) + QString(), small(adjusted(photo, change))});
            tones.push_back({u"RawTherapee"_s, small(other(tool))});
        }
    }
    sheet("auto", 6, automatic);
    sheet("tones-beside-others", 6, tones);
    return isGood ? 0 : 1;
}
