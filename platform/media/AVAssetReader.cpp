#include "platform/media/AVAssetReader.h"

#include "platform/foundation/Error.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/media/FrameRenderer.h"
#include "platform/media/SoundRenderer.h"
#include "platform/media/VideoDecoder.h"
#include "platform/media/VideoFrame.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int blockSize = 16384;
constexpr int decodingThreads = 4;

} // namespace

class AVAssetReader::Samples {
public:
    virtual ~Samples() = default;
    virtual void begin(const CMTimeRange& range) = 0;
    virtual std::optional<CMSampleBuffer> next() = 0;
};

class AVAssetReader::Sound final : public Samples {
public:
    explicit Sound(const Ref<AVAssetTrack>& track)
        : format{int(track->sampleRate()), track->channels()}
        , sound({track}, nullptr, format) {}

    void begin(const CMTimeRange& range) override {
        position = place(range.start);
        end = place(range.end());
    }

    std::optional<CMSampleBuffer> next() override {
        const int count = int(std::min<qint64>(end - position, blockSize));
        if (count <= 0) return std::nullopt;
        const float* samples = sound.read(position, count);
        CMSampleBuffer buffer{{position, format.sampleRate}, QByteArray(qsizetype(count) * format.channels * 2, 0), {}};
        auto* target = reinterpret_cast<qint16*>(buffer.bytes.data());
        for (int i = 0; i < count * format.channels; ++i)
            target[i] = qint16(std::clamp(std::lrint(samples[i] * 32768), -32768L, 32767L));
        position += count;
        return buffer;
    }

private:
    qint64 place(CMTime time) const { return qint64(std::llround(time.seconds() * format.sampleRate)); }

    const SoundFormat format;
    SoundRenderer sound;
    qint64 position = 0, end = 0;
};

// Every picture once, at the time at which the track shows it.
class AVAssetReader::StoredPictures final : public Samples {
public:
    StoredPictures(const AVAssetTrack& track, CGSize size)
        : segments(track.segments())
        , size(int(std::lround(size.width)), int(std::lround(size.height))) {}

    void begin(const CMTimeRange& wanted) override {
        range = wanted;
        segment = 0;
        isInside = false;
    }

    std::optional<CMSampleBuffer> next() override {
        for (; segment < segments.size(); ++segment, isInside = false) {
            const CMTimeMapping& mapping = segments[segment].timeMapping;
            const CMTimeRange part = range.intersection(mapping.target);
            if (segments[segment].isEmpty() || part.duration <= CMTime::zero || !openFile()) continue;
            const std::shared_ptr<const VideoFrame> frame =
                isInside ? decoder->nextFrame() : decoder->frameAt(mapping.sourceTime(part.start));
            isInside = true;
            if (!frame) continue;
            const CMTime time = mapping.targetTime(frame->time());
            if (time >= part.end()) continue;
            const Ref<CVPixelBuffer> picture = size.isEmpty() || size == frame->size()
                                                   ? frame->pixelBuffer()
                                                   : make<CVPixelBuffer>(frame->scaled(size));
            return CMSampleBuffer{time, {}, picture};
        }
        return std::nullopt;
    }

private:
    bool openFile() {
        const AVCompositionTrackSegment& wanted = segments[segment];
        if (file == wanted.file && stream == wanted.stream) return decoder != nullptr;
        file = wanted.file;
        stream = wanted.stream;
        try {
            decoder = std::make_unique<VideoDecoder>(file, stream, decodingThreads);
        } catch (const Error&) {
            decoder = nullptr;
        }
        return decoder != nullptr;
    }

    const std::vector<AVCompositionTrackSegment> segments;
    const QSize size;
    CMTimeRange range;
    std::size_t segment = 0;
    // Whether the first picture of the segment has been read.
    bool isInside = false;

    std::shared_ptr<const MediaFile> file;
    int stream = 0;
    std::unique_ptr<VideoDecoder> decoder;
};

class AVAssetReader::ComposedPictures final : public Samples {
public:
    ComposedPictures(const AVAsset& asset, const Ref<AVMutableVideoComposition>& composition, CGSize size)
        : renderer(asset, composition, {.pixels = {int(std::lround(size.width)), int(std::lround(size.height))}})
        , composer(renderer)
        , interval(composition->frameDuration) {}

    void begin(const CMTimeRange& range) override {
        number = qint64(std::floor(range.start.seconds() / interval.seconds() + 1e-6));
        end = range.end();
    }

    std::optional<CMSampleBuffer> next() override {
        const CMTime time{interval.value * number, interval.timescale};
        if (time >= end) return std::nullopt;
        ++number;
        return CMSampleBuffer{time, {}, composer.compose(renderer.read(time))};
    }

private:
    FrameRenderer renderer;
    const FrameRenderer::Composer composer;
    const CMTime interval;
    qint64 number = 0;
    CMTime end;
};

AVAssetReader::AVAssetReader(const Ref<AVAssetTrack>& track)
    : timeRange(track->timeRange())
    , open([this, track]() -> std::unique_ptr<Samples> {
        if (track->mediaType() == AVMediaType::audio) return std::make_unique<Sound>(track);
        return std::make_unique<StoredPictures>(*track, pictureSize);
    }) {}

AVAssetReader::AVAssetReader(const Ref<AVAsset>& asset, const Ref<AVMutableVideoComposition>& composition)
    : timeRange{CMTime::zero, asset->duration()}
    , open([this, asset, composition] {
        return std::make_unique<ComposedPictures>(*asset, composition, pictureSize);
    }) {}

AVAssetReader::~AVAssetReader() = default;

std::optional<CMSampleBuffer> AVAssetReader::copyNextSampleBuffer() {
    auto fresh = AVAssetReaderStatus::unknown;
    if (status_.compare_exchange_strong(fresh, AVAssetReaderStatus::reading)) {
        if (!samples) samples = open();
        samples->begin(timeRange);
    }
    if (status_ != AVAssetReaderStatus::reading) return std::nullopt;
    std::optional<CMSampleBuffer> buffer = samples->next();
    auto reading = AVAssetReaderStatus::reading;
    if (!buffer) status_.compare_exchange_strong(reading, AVAssetReaderStatus::completed);
    return buffer;
}

void AVAssetReader::reset(const CMTimeRange& range) {
    timeRange = range;
    if (status_ != AVAssetReaderStatus::cancelled) status_ = AVAssetReaderStatus::unknown;
}
