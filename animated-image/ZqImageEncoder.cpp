/*
 * Collects frames as functions that give a picture when asked, and writes them as one file.
 * Nothing is read from data or files until encode() runs. GIF frames go one by one into a
 * destination; the frames of WebP and of moving PNG files are first written as stills and then
 * joined. The other types hold the first frame alone. A frame that cannot be read or written makes
 * the result empty instead of leaving a gap.
 */
#include "animated-image/ZqImageEncoder.h"

#include "animated-image/ZqImageDecoder.h"
#include "animated-image/writeFrames.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/inParallel.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/GifDestination.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"

#include <QUrl>

#include <webp/encode.h>

#include <memory>

namespace {

bool isLossy(ZqImageType type) {
    return type == ZqImageType::jpeg || type == ZqImageType::jpeg2000 || type == ZqImageType::webp;
}

Ref<CGImage> pixelsOf(const Ref<UIImage>& image) {
    // The writers get bare pixels without an orientation, so it is worked into them here.
    return image && image->cgImage() ? upright(image)->cgImage() : nullptr;
}

QByteArray webpStill(const Ref<CGImage>& image, bool lossless, double quality) {
    // libwebp reads blue, green, red, alpha with colours not multiplied by alpha, which is how
    // this format lies in memory on little-endian machines.
    const QImage pixels = image->pixels().convertToFormat(QImage::Format_ARGB32);
    if (std::max(pixels.width(), pixels.height()) > WEBP_MAX_DIMENSION) return {};

    WebPConfig config;
    // The scale here is 0 to 100, so 0.8 becomes 80.
    if (!WebPConfigPreset(&config, WEBP_PRESET_DEFAULT, float(std::round(quality * 100)))) return {};
    config.lossless = lossless;
    config.method = 4;
    WebPPicture picture;
    if (!WebPPictureInit(&picture)) return {};
    // Frees the picture on every way out from here on. It must not come before WebPPictureInit()
    // has succeeded.
    const std::unique_ptr<WebPPicture, void (*)(WebPPicture*)> release(&picture, WebPPictureFree);
    // Set before the import, which looks at it to decide whether to store ARGB or convert to YUV.
    picture.use_argb = lossless;
    picture.width = pixels.width();
    picture.height = pixels.height();
    QByteArray file;
    picture.custom_ptr = &file;
    // Called once for each piece of the file, hence the append; 1 tells the encoder to go on.
    picture.writer = [](const std::uint8_t* data, std::size_t size, const WebPPicture* picture) {
        static_cast<QByteArray*>(picture->custom_ptr)->append(reinterpret_cast<const char*>(data), qsizetype(size));
        return 1;
    };
    const bool isWritten = WebPPictureImportBGRA(&picture, pixels.constBits(), int(pixels.bytesPerLine())) &&
                           WebPEncode(&config, &picture);
    // After a failure `file` may hold the first pieces, so it is not handed out.
    return isWritten ? file : QByteArray();
}

// All frames of an APNG are stored in one way, so even those without clear parts get alpha.
QByteArray pngStill(const Ref<CGImage>& image) {
    return pngData(make<CGImage>(image->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied)));
}

} // namespace

// `quality_` is worked out from `lossless`, so that must be declared first in the class. WebP
// starts at 0.8, JPEG at 0.9 and PNG at 1.
ZqImageEncoder::ZqImageEncoder(ZqImageType type)
    : lossless(!isLossy(type))
    , type_(type)
    , quality_(type == ZqImageType::webp ? 0.8
               : lossless                ? 1
                                         : 0.9) {}

void ZqImageEncoder::setQuality(double quality) {
    quality_ = std::clamp(quality, 0.0, 1.0);
}

void ZqImageEncoder::addImage(const Ref<UIImage>& image, double duration) {
    // An image without pixels is left out and adds no frame; a negative duration becomes 0.
    if (image && image->cgImage()) frames.push_back({[image] { return image; }, std::max(duration, 0.0)});
}

void ZqImageEncoder::addImageWithData(const QByteArray& data, double duration) {
    // Whether the data can be decoded shows only in encode(), so a damaged block is accepted here.
    if (!data.isEmpty()) frames.push_back({[data] { return UIImage::fromData(data); }, std::max(duration, 0.0)});
}

void ZqImageEncoder::addImageWithFile(const QString& path, double duration) {
    if (!path.isEmpty()) frames.push_back({[path] { return UIImage::fromFile(path); }, std::max(duration, 0.0)});
}

QByteArray ZqImageEncoder::encode() const {
    if (frames.empty()) return {};
    if (type_ == ZqImageType::gif) return gif();
    if (type_ == ZqImageType::webp) {
        const auto files = stills([&](const auto& image) { return webpStill(image, lossless, quality_); });
        // A single picture is returned as the plain still, without being wrapped as an animation.
        return files.size() > 1 ? writeWebpFrames(files, loopCount) : files.empty() ? QByteArray() : files[0].file;
    }
    if (type_ == ZqImageType::png && frames.size() > 1) {
        const auto files = stills(pngStill);
        return files.empty() ? QByteArray() : writeApngFrames(files, loopCount);
    }
    // From here on later frames are ignored: of five pictures added for a JPEG, the first is
    // written. A PNG arrives here with exactly one.
    const auto first = pixelsOf(frames[0].read());
    if (!first) return {};
    switch (type_) {
    case ZqImageType::png:
        return pngData(first);
    case ZqImageType::jpeg:
        return jpegData(first, quality_);
    case ZqImageType::tiff:
        return tiffData(first);
    case ZqImageType::bmp:
        return bmpData(first);
    case ZqImageType::ico:
        return icoData(first);
    // Types without a writer here, such as JPEG 2000, give no data.
    default:
        return {};
    }
}

bool ZqImageEncoder::encodeToFile(const QString& path) const {
    // Everything is encoded before the file is touched, so a failure in encoding leaves an
    // existing file as it was.
    const QByteArray data = path.isEmpty() ? QByteArray() : encode();
    if (data.isEmpty()) return false;
    try {
        FileManager::write(data, QUrl::fromLocalFile(path));
        return true;
    } catch (const Error&) {
        return false;
    }
}

QByteArray ZqImageEncoder::encodeImage(const Ref<UIImage>& image, ZqImageType type, double quality) {
    ZqImageEncoder encoder(type);
    encoder.setQuality(quality);
    encoder.addImage(image, 0);
    return encoder.encode();
}

QByteArray ZqImageEncoder::encodeImageWithDecoder(const Ref<ZqImageDecoder>& decoder, ZqImageType type,
                                                  double quality) {
    if (!decoder) return {};
    ZqImageEncoder encoder(type);
    encoder.setQuality(quality);
    // Each function holds on to the decoder, and decodes its frame when encode() asks for it.
    for (int i = 0; i < decoder->frameCount(); ++i)
        encoder.frames.push_back({[decoder, i] { return decoder->frameAtIndex(i); }, decoder->frameDurationAtIndex(i)});
    return encoder.encode();
}

// Frames are read one after the other, since later ones may build on earlier ones, and written on all cores.
std::vector<StillFrame> ZqImageEncoder::stills(const std::function<QByteArray(const Ref<CGImage>&)>& write) const {
    // Limits how many decoded pictures are in memory together: 40 frames are done as 16, 16 and 8.
    constexpr std::size_t atOnce = 16;
    std::vector<StillFrame> files;
    while (files.size() < frames.size()) {
        const std::size_t first = files.size();
        std::vector<Ref<CGImage>> pictures;
        for (std::size_t i = first; i < std::min(first + atOnce, frames.size()); ++i) {
            pictures.push_back(pixelsOf(frames[i].read()));
            if (!pictures.back()) return {};
            // Added in order and still empty, before the parallel part begins. There the list no
            // longer grows, so each task can fill its own entry without a lock.
            files.push_back({{}, frames[i].duration});
        }
        inParallel(int(pictures.size()),
                   [&](int i) { files[first + std::size_t(i)].file = write(pictures[std::size_t(i)]); });
    }
    // One still that failed discards all of them, since a file without it would play wrongly.
    const bool isWhole = std::none_of(files.begin(), files.end(), [](const auto& each) { return each.file.isEmpty(); });
    return isWhole ? files : std::vector<StillFrame>();
}

QByteArray ZqImageEncoder::gif() const {
    GifDestination destination(loopCount);
    for (const Frame& frame : frames) {
        const auto pixels = pixelsOf(frame.read());
        // Gives up the whole file, as stills() does.
        if (!pixels) return {};
        destination.add(pixels, frame.duration);
    }
    return destination.finalize();
}
