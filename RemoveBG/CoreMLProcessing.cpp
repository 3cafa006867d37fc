#include "RemoveBG/CoreMLProcessing.h"

#include "platform/foundation/Error.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/MLMultiArray.h"
#include "platform/vision/ResizedMask.h"

#include <QImage>

#include <array>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Of a channel over many photos.
struct Normal {
    float mean;
    float deviation;
};
constexpr std::array<Normal, 3> normals{{{123.675f, 58.395f}, {116.28f, 57.12f}, {103.53f, 57.375f}}};

} // namespace

void CoreMLProcessing::preprocessing(MLMultiArray& array, int size, const QString& path) {
    const auto picture = UIImage::fromFile(path);
    const std::size_t plane = std::size_t(size) * std::size_t(size);
    if (!picture || size <= 0 || array.count() < 3 * plane)
        throw Error(u"RemoveBG"_s, 0, u"The picture cannot be read."_s);
    const QImage pixels = picture->cgImage()
                              ->pixels()
                              .convertToFormat(QImage::Format_RGB32)
                              .scaled(size, size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    float* next = array.data();
    for (int y = 0; y < size; ++y) {
        const auto* row = reinterpret_cast<const QRgb*>(pixels.constScanLine(y));
        for (int x = 0; x < size; ++x, ++next) {
            const std::array<int, 3> color{qRed(row[x]), qGreen(row[x]), qBlue(row[x])};
            for (std::size_t i = 0; i < 3; ++i)
                next[i * plane] = (float(color[i]) - normals[i].mean) / normals[i].deviation;
        }
    }
}

Ref<UIImage> CoreMLProcessing::postprocessing(const MLMultiArray& output, float threshold, int size, CGSize target) {
    if (size <= 0 || output.count() < std::size_t(size) * std::size_t(size))
        throw Error(u"RemoveBG"_s, 1, u"The model's answer is too short."_s);
    QImage mask(size, size, QImage::Format_Grayscale8);
    const float* next = output.data();
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x, ++next) {
            const float part = *next > threshold ? *next : 0;
            mask.scanLine(y)[x] = uchar(std::clamp(std::nearbyint(part * 255), 0.f, 255.f));
        }
    }
    return resized(mask, target);
}

Ref<UIImage> CoreMLProcessing::postprocessingMask4(const CVPixelBuffer& picture, CGSize target) {
    return resized(picture.image()->pixels().convertToFormat(QImage::Format_Alpha8), target);
}

Ref<UIImage> CoreMLProcessing::postprocessingMask(const CVPixelBuffer& mask, CGSize target) {
    QImage sharp = mask.image()->pixels().copy();
    for (int y = 0; y < sharp.height(); ++y)
        for (int x = 0; x < sharp.width(); ++x)
            sharp.scanLine(y)[x] = sharp.constScanLine(y)[x] > 127 ? 255 : 0;
    return resized(sharp, target);
}

Ref<UIImage> CoreMLProcessing::resized(const QImage& mask, CGSize target) {
    QImage values = mask;
    if (values.format() == QImage::Format_Alpha8) values.reinterpretAsFormat(QImage::Format_Grayscale8);
    const QImage result = resizedMask(values, int(target.width), int(target.height));
    return result.isNull() ? nullptr : make<UIImage>(make<CGImage>(result));
}
