/*
 * Recognises a picture file by its first bytes, opens the reader for that kind, and makes images
 * of what the reader decodes. `image` and `thumbnail` both rest on the virtual `read`; the checks,
 * the shrinking and the turning upright happen here, after it. `toSRGB` brings decoded pixels into
 * sRGB and one of two four-byte formats.
 */
#include "platform/graphics/CGImageSource.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageSources.h"
#include "platform/graphics/ShrunkRows.h"

#include <QColorSpace>
#include <QImage>

#include <optional>
#include <string_view>

namespace {

std::optional<CGImageSource::Type> typeOf(std::string_view bytes) {
    using Type = CGImageSource::Type;
    using namespace std::string_view_literals;
    // `substr` throws for an offset beyond the end, hence the length is checked first.
    const auto at = [&](std::size_t offset, std::string_view mark) {
        return bytes.size() > offset && bytes.substr(offset).starts_with(mark);
    };
    if (at(0, "\xFF\xD8\xFF")) return Type::jpeg;
    if (at(0, "\x89PNG\r\n\x1A\n")) return Type::png;
    if (at(0, "GIF8")) return Type::gif;
    // Marks with a zero byte need `sv`: a plain literal would end at the first zero, and the ICO
    // marks would be empty and match every file that is not.
    if (at(0, "II*\0"sv) || at(0, "MM\0*"sv)) return Type::tiff;
    if (at(0, "BM")) return Type::bmp;
    if (at(0, "\0\0\1\0"sv) || at(0, "\0\0\2\0"sv)) return Type::ico;
    if (at(0, "RIFF") && at(8, "WEBP")) return Type::webp;
    if (at(4, "ftyp")) return Type::heic;
    return std::nullopt;
}

} // namespace

Ref<CGImageSource> CGImageSource::create(const QByteArray& data) {
    const auto type = typeOf({data.constData(), std::size_t(data.size())});
    if (!type) return nullptr;
    switch (*type) {
    case Type::gif:
        return openGif(data);
    case Type::tiff:
        return openTiff(data);
    case Type::heic:
        return openHeic(data);
    case Type::webp:
        return openWebp(data);
    default:
        return openWithQt(data, *type);
    }
}

Ref<CGImage> CGImageSource::image(int index) const {
    if (index < 0 || index >= count()) return nullptr;
    QImage pixels = read(index, std::numeric_limits<int>::max());
    return pixels.isNull() ? nullptr : make<CGImage>(std::move(pixels));
}

Ref<CGImage> CGImageSource::thumbnail(int maxPixelSize) const {
    if (maxPixelSize <= 0) return nullptr;
    QImage pixels = read(0, maxPixelSize);
    if (pixels.isNull()) return nullptr;
    if (std::max(pixels.width(), pixels.height()) > maxPixelSize) {
        // A very long picture would lose its short side: 4000 × 3 scaled to 100 gives 100 × 0,
        // which is raised to 100 × 1. Shrinking before turning is fine, as the limit holds for the
        // longer side either way.
        const QSize size = pixels.size().scaled(maxPixelSize, maxPixelSize, Qt::KeepAspectRatio);
        pixels = shrunk(pixels, size.expandedTo({1, 1}));
    }
    return upright(make<UIImage>(make<CGImage>(std::move(pixels)), 1, orientation()))->cgImage();
}

QImage toSRGB(QImage image, const QByteArray& iccProfile) {
    if (image.isNull()) return image;
    // Grey files are photos: grey bytes alone would be taken for a mask.
    const bool isGray = image.format() == QImage::Format_Grayscale8 || image.format() == QImage::Format_Grayscale16;
    if (isGray) image = std::move(image).convertToFormat(QImage::Format_RGB32);
    // A profile passed in wins over the one in the image. If neither is valid, the colour values
    // stay as they are and count as sRGB.
    const QColorSpace profile = iccProfile.isEmpty() ? image.colorSpace() : QColorSpace::fromIccProfile(iccProfile);
    if (profile.isValid() && profile != QColorSpace(QColorSpace::SRgb)) {
        image.setColorSpace(profile);
        image.convertToColorSpace(QColorSpace::SRgb);
    }
    image.setColorSpace({});
    return std::move(image).convertToFormat(image.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                                    : QImage::Format_RGB32);
}
