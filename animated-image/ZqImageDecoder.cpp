/*
 * Decodes a file into frames, also while it is still arriving. Everything known about the data so
 * far is in one Contents, which is built completely, then put in place under the lock and not
 * changed after that. Readers take the current one through now() and work on it without the lock.
 * Complete PNG and WebP files are first tried as frames on a canvas; whatever gives no canvas goes
 * to the image source.
 */
#include "animated-image/ZqImageDecoder.h"

#include "animated-image/FrameCanvas.h"
#include "animated-image/readFrames.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CGImageSource.h"

struct ZqImageDecoder::Contents {
    QByteArray data;
    ZqImageType type = ZqImageType::unknown;
    int loopCount = 0;
    std::vector<double> durations;
    UIImageOrientation orientation = UIImageOrientation::up;
    // One of the two reads the frames.
    Ref<CGImageSource> source;
    // If this is set, `source` is empty. If neither is set there are no durations, so a caller
    // that checks the index against these finds one of the two.
    std::unique_ptr<FrameCanvas> canvas;

    Contents(const QByteArray& data, bool isFinal)
        : data(data)
        , type(ZqDetectImageType(data)) {
        // `type` is already set here, since members are built in the order of their declaration,
        // after `data`.
        if (isFinal && (type == ZqImageType::png || type == ZqImageType::webp)) readFrames();
        if (!canvas) readSource(isFinal);
    }

    void readFrames() {
        auto frames = type == ZqImageType::png ? readApngFrames(data) : readWebpFrames(data);
        if (!frames) return;
        loopCount = frames->loopCount;
        for (const ZqImageFrame& frame : frames->frames)
            durations.push_back(frame.duration);
        canvas = std::make_unique<FrameCanvas>(std::move(*frames));
    }

    void readSource(bool isFinal) {
        source = CGImageSource::create(data);
        if (!source) return;
        orientation = source->orientation();
        // The pictures of an icon are sizes, and those of a scan pages.
        const bool isMoving = isFinal && type == ZqImageType::gif;
        if (isMoving) loopCount = source->loopCount();
        // An icon with five sizes counts as one frame, and so does a GIF until its last part is
        // there.
        const int count = isMoving ? source->count() : std::min(source->count(), 1);
        for (int i = 0; i < count; ++i)
            durations.push_back(source->delay(i));
    }

    Ref<CGImage> image(int index) const {
        if (!canvas) return source->image(index);
        QImage pixels = canvas->image(index);
        return pixels.isNull() ? nullptr : make<CGImage>(std::move(pixels));
    }
};

Ref<ZqImageDecoder> ZqImageDecoder::decoderWithData(const QByteArray& data, double scale) {
    auto decoder = make<ZqImageDecoder>(scale);
    decoder->updateData(data, true);
    return decoder->frameCount() > 0 ? decoder : nullptr;
}

ZqImageDecoder::ZqImageDecoder(double scale)
    : scale(scale > 0 ? scale : 1)
    , contents(std::make_shared<const Contents>(QByteArray(), false)) {}

ZqImageDecoder::~ZqImageDecoder() = default;

bool ZqImageDecoder::updateData(const QByteArray& data, bool isFinal) {
    // Built before the lock is taken, so that readers need not wait for the parsing.
    const auto next = std::make_shared<const Contents>(data, isFinal);
    const std::lock_guard guard(lock);
    // Up to 16 bytes the type may still change, as a short beginning need not show it. Data of the
    // same length is accepted, so a last call can merely say that the file is complete.
    const bool isTypeKnown = contents->data.size() > 16;
    if (this->isFinal || data.size() < contents->data.size() || (isTypeKnown && next->type != contents->type))
        return false;
    this->isFinal = isFinal;
    contents = next;
    return true;
}

std::shared_ptr<const ZqImageDecoder::Contents> ZqImageDecoder::now() const {
    // The caller shares ownership: an update on another thread does not take the contents away
    // while a frame is being read.
    const std::lock_guard guard(lock);
    return contents;
}

QByteArray ZqImageDecoder::data() const {
    return now()->data;
}

ZqImageType ZqImageDecoder::type() const {
    return now()->type;
}

int ZqImageDecoder::frameCount() const {
    return int(now()->durations.size());
}

int ZqImageDecoder::loopCount() const {
    return now()->loopCount;
}

Ref<UIImage> ZqImageDecoder::frameAtIndex(int index) const {
    // Taken once, so that the check of the index and the reading concern the same contents.
    const auto contents = now();
    if (index < 0 || index >= int(contents->durations.size())) return nullptr;
    const auto image = contents->image(index);
    return image ? make<UIImage>(image, scale, contents->orientation) : nullptr;
}

double ZqImageDecoder::frameDurationAtIndex(int index) const {
    const auto contents = now();
    return index >= 0 && index < int(contents->durations.size()) ? contents->durations[std::size_t(index)] : 0;
}

int ZqImageDecoder::firstNeededAtIndex(int index) const {
    const auto contents = now();
    if (index < 0 || index >= int(contents->durations.size())) return index;
    return contents->canvas ? contents->canvas->firstNeeded(index) : contents->source->firstNeeded(index);
}
