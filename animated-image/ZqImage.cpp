/*
 * Builds an image from a resource, a file or data, which all end in fromData(): the decoder gives
 * the first frame, and that becomes the picture itself. The decoder is kept for the other frames
 * when there are several. A frame comes from the preloaded ones, or else is decoded and tinted on
 * the spot. The lock guards just the tint and the preloaded frames; the rest is constant.
 */
#include "animated-image/ZqImage.h"

#include "animated-image/ImageScale.h"
#include "animated-image/ZqImageDecoder.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Bundle.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <QFile>
#include <QFileInfo>
#include <QUrl>

using namespace Qt::StringLiterals;

Ref<ZqImage> ZqImage::named(const QString& name) {
    if (name.isEmpty() || name.endsWith(u'/')) return nullptr;
    const QString given = QFileInfo(name).suffix();
    const QString base = given.isEmpty() ? name : name.chopped(given.size() + 1);
    const QStringList extensions = given.isEmpty() ? u"png jpeg jpg gif webp apng"_s.split(u' ') : QStringList(given);
    // The scale of the screen first, then the larger one.
    for (const char* scale : {"@2x", "@3x", ""}) {
        for (const QString& extension : extensions) {
            const auto url = Bundle::main().url(base + QLatin1String(scale), extension, u"images"_s);
            if (url) return fromFile(url->toLocalFile());
        }
    }
    return nullptr;
}

Ref<ZqImage> ZqImage::fromFile(const QString& path, const std::optional<Gradient>& tintColor) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? fromData(file.readAll(), imageScaleOfFile(path), tintColor) : nullptr;
}

Ref<ZqImage> ZqImage::fromData(const QByteArray& data, double scale, const std::optional<Gradient>& tintColor) {
    const auto decoder = ZqImageDecoder::decoderWithData(data, scale > 0 ? scale : screenScale);
    const auto firstFrame = decoder ? decoder->frameAtIndex(0) : nullptr;
    return firstFrame ? make<ZqImage>(*tinted(firstFrame, tintColor), decoder, tintColor) : nullptr;
}

// A still image lets go of the decoder, and with that its counts and sizes are 0. `bytesPerFrame`
// reads the member `decoder`, so that must stay declared before it.
ZqImage::ZqImage(const UIImage& firstFrame, const Ref<ZqImageDecoder>& decoder,
                 const std::optional<Gradient>& tintColor)
    : UIImage(firstFrame.cgImage(), firstFrame.scale(), firstFrame.orientation())
    , type(decoder->type())
    , decoder(decoder->frameCount() > 1 ? decoder : nullptr)
    , bytesPerFrame(this->decoder ? cgImage()->bytesPerRow() * cgImage()->height() : 0)
    , tint(tintColor) {}

QByteArray ZqImage::animatedImageData() const {
    return decoder ? decoder->data() : QByteArray();
}

qint64 ZqImage::animatedImageMemorySize() const {
    return bytesPerFrame * animatedImageFrameCount();
}

std::optional<Gradient> ZqImage::tintColor() const {
    const std::lock_guard guard(lock);
    return tint;
}

void ZqImage::setTintColor(const std::optional<Gradient>& tintColor) {
    const std::lock_guard guard(lock);
    tint = tintColor;
}

bool ZqImage::preloadAllAnimatedImageFrames() const {
    const std::lock_guard guard(lock);
    return isPreloading;
}

void ZqImage::setPreloadAllAnimatedImageFrames(bool preload) {
    if (preload == preloadAllAnimatedImageFrames()) return;
    // Decoded before the lock is taken, because animatedImageFrameAtIndex() takes the same lock
    // and would block forever. When preloading is turned off the list stays empty, which drops the
    // frames kept so far.
    std::vector<Ref<UIImage>> frames;
    for (int i = 0; preload && i < animatedImageFrameCount(); ++i)
        frames.push_back(animatedImageFrameAtIndex(i));
    const std::lock_guard guard(lock);
    preloadedFrames = std::move(frames);
    isPreloading = preload;
}

int ZqImage::animatedImageFrameCount() const {
    return decoder ? decoder->frameCount() : 0;
}

int ZqImage::animatedImageLoopCount() const {
    return decoder ? decoder->loopCount() : 0;
}

Ref<UIImage> ZqImage::animatedImageFrameAtIndex(int index) const {
    if (!decoder) return nullptr;
    // A negative index passes through: as std::size_t it is larger than any list, and the decoder
    // answers it with nothing.
    const int known = std::min(index, decoder->frameCount() - 1);
    std::optional<Gradient> tint;
    {
        const std::lock_guard guard(lock);
        if (std::size_t(known) < preloadedFrames.size()) return preloadedFrames[std::size_t(known)];
        // Copied, so that the slow decoding below runs without the lock and still uses one tint
        // throughout.
        tint = this->tint;
    }
    const auto frame = decoder->frameAtIndex(known);
    return frame ? tinted(frame, tint) : nullptr;
}

double ZqImage::animatedImageDurationAtIndex(int index) const {
    if (!decoder) return 0;
    // A negative index gets 0 from the decoder and so ends up as 0.1, like a delay of 0.01; one of
    // 0.02 stays as it is.
    const double duration = decoder->frameDurationAtIndex(std::min(index, decoder->frameCount() - 1));
    // Files with such short delays mean "as usual".
    return duration < 0.011 ? 0.1 : duration;
}

int ZqImage::animatedImageFirstNeededAtIndex(int index) const {
    return decoder ? decoder->firstNeededAtIndex(index) : index;
}
