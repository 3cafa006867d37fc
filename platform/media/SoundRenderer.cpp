#include "platform/media/SoundRenderer.h"

#include "platform/foundation/Error.h"
#include "platform/media/AVAssetTrack.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/Resampling.h"
#include "platform/media/StretchedSound.h"

#include <algorithm>
#include <cmath>
#include <map>

namespace {

// Ramps are told in whole milliseconds: one that ends so near to the edge of a clip is meant to end there, or a few
// samples at full volume would be heard as a click.
constexpr double snapping = 0.002;

struct Ramp {
    double start, end;
    double startVolume, endVolume;
};

} // namespace

class SoundRenderer::Track {
public:
    Track(const AVAssetTrack& track, const AVMutableAudioMix* mix, SoundFormat format, AVAudioTimePitchAlgorithm pitch)
        : segments(track.segments())
        , format(format) {
        if (pitch == AVAudioTimePitchAlgorithm::spectral) joinStretched();
        if (!mix) return;
        for (const Ref<AVMutableAudioMixInputParameters>& parameters : mix->inputParameters) {
            if (parameters->trackID() != track.trackID()) continue;
            for (const VolumeRamp& ramp : parameters->volumeRamps())
                add(ramp);
            if (parameters->audioTapProcessor) tap = parameters->audioTapProcessor;
        }
        if (tap) tap->prepare(format.sampleRate, format);
    }

    ~Track() {
        if (tap) tap->unprepare();
    }

    void addTo(float* sum, qint64 first, int count) {
        if (!tap) return addSegments(sum, first, count);
        // As many as the tap was told at most.
        for (int done = 0; done < count;) {
            const int part = std::min(count - done, format.sampleRate);
            tapped.assign(std::size_t(part) * std::size_t(format.channels), 0);
            addSegments(tapped.data(), first + done, part);
            buffers.assign(1, tapped);
            tap->process({{first + done, format.sampleRate}, {part, format.sampleRate}}, buffers);
            for (const float sample : tapped)
                *sum++ += sample;
            done += part;
        }
    }

private:
    void addSegments(float* sum, qint64 first, int count) {
        for (const AVCompositionTrackSegment& segment : segments) {
            const CMTimeRange& target = segment.timeMapping.target;
            const qint64 from = std::max(first, place(target.start)), to = std::min(first + count, place(target.end()));
            if (segment.isEmpty() || from >= to || !open(segment)) continue;
            const auto stretched = stretchedSounds.find(&segment);
            const float* sound = stretched != stretchedSounds.end()
                                     ? stretched->second->read(*decoder, from, int(to - from))
                                     : read(segment.timeMapping, from, int(to - from));
            for (qint64 i = from; i < to; ++i) {
                const auto volume = float(volumeAt(double(i) / format.sampleRate));
                for (int channel = 0; channel < format.channels; ++channel)
                    *(sum + (i - first) * format.channels + channel) += *sound++ * volume;
            }
        }
    }

    qint64 place(CMTime time) const { return std::llround(time.seconds() * format.sampleRate); }

    void add(const VolumeRamp& ramp) {
        const auto edge = [&](CMTime time) {
            const double seconds = time.seconds();
            for (const AVCompositionTrackSegment& segment : segments) {
                for (const CMTime border : {segment.timeMapping.target.start, segment.timeMapping.target.end()}) {
                    if (std::abs(border.seconds() - seconds) <= snapping) return border.seconds();
                }
            }
            return seconds;
        };
        ramps.push_back({edge(ramp.timeRange.start), edge(ramp.timeRange.end()), ramp.startVolume, ramp.endVolume});
    }

    // A speed curve is a row of pieces, each at its own speed, and so is a clip that was cut in two.
    void joinStretched() {
        for (std::size_t begin = 0, end = 0; begin < segments.size(); begin = end) {
            std::vector<CMTimeMapping> pieces;
            bool hasSpeed = false;
            do {
                pieces.push_back(segments[end].timeMapping);
                hasSpeed |= pieces.back().source.duration != pieces.back().target.duration;
                ++end;
            } while (end < segments.size() && isContinued(segments[end - 1], segments[end]));
            if (segments[begin].isEmpty() || !hasSpeed) continue;
            const auto sound = std::make_shared<StretchedSound>(pieces, format);
            for (std::size_t i = begin; i < end; ++i)
                stretchedSounds[&segments[i]] = sound;
        }
    }

    static bool isContinued(const AVCompositionTrackSegment& segment, const AVCompositionTrackSegment& next) {
        const double gap = (next.timeMapping.source.start - segment.timeMapping.source.end()).seconds();
        return next.file == segment.file && next.stream == segment.stream && std::abs(gap) <= snapping;
    }

    // Where ramps overlap, the one that was set last counts.
    double volumeAt(double time) const {
        for (auto ramp = ramps.rbegin(); ramp != ramps.rend(); ++ramp) {
            if (time < ramp->start || time >= ramp->end) continue;
            const double progress = (time - ramp->start) / (ramp->end - ramp->start);
            return ramp->startVolume + (ramp->endVolume - ramp->startVolume) * progress;
        }
        return 1;
    }

    bool open(const AVCompositionTrackSegment& segment) {
        if (file == segment.file && stream == segment.stream) return decoder != nullptr;
        file = segment.file;
        stream = segment.stream;
        try {
            decoder = std::make_unique<SoundDecoder>(file, stream, format);
        } catch (const Error&) {
            // Gone since the film was put together: it plays on without this clip.
            decoder = nullptr;
        }
        return decoder != nullptr;
    }

    const float* read(const CMTimeMapping& mapping, qint64 from, int count) {
        const double rate = format.sampleRate;
        const double speed = mapping.source.duration.seconds() / mapping.target.duration.seconds();
        const qint64 passed = from - place(mapping.target.start);
        if (mapping.source.duration == mapping.target.duration)
            return decoder->read(place(mapping.source.start) + passed, count);

        const double start = mapping.source.start.seconds() * rate + double(passed) * speed;
        const int reach = Resampling::reach(speed);
        const auto begin = qint64(std::floor(start)) - reach;
        const float* source = decoder->read(begin, int(std::ceil(count * speed)) + 2 * reach + 2);
        stretched.resize(std::size_t(count) * std::size_t(format.channels));
        for (int i = 0; i < count; ++i) {
            const double position = start + i * speed;
            const double whole = std::floor(position);
            Resampling::read(source + (qint64(whole) - reach - begin) * format.channels, position - whole, speed,
                             format.channels, &stretched[std::size_t(i) * std::size_t(format.channels)]);
        }
        return stretched.data();
    }

    const std::vector<AVCompositionTrackSegment> segments;
    const SoundFormat format;
    std::vector<Ramp> ramps;
    Ref<MTAudioProcessingTap> tap;
    std::vector<float> tapped;
    AudioBufferList buffers;
    // Of segments whose pitch is kept.
    std::map<const AVCompositionTrackSegment*, std::shared_ptr<StretchedSound>> stretchedSounds;

    std::shared_ptr<const MediaFile> file;
    int stream = 0;
    std::unique_ptr<SoundDecoder> decoder;
    std::vector<float> stretched;
};

SoundRenderer::SoundRenderer(const std::vector<Ref<AVAssetTrack>>& tracks, const Ref<AVMutableAudioMix>& mix,
                             SoundFormat format, AVAudioTimePitchAlgorithm pitch)
    : format(format) {
    for (const Ref<AVAssetTrack>& track : tracks)
        this->tracks.push_back(std::make_unique<Track>(*track, mix.get(), format, pitch));
}

SoundRenderer::~SoundRenderer() = default;

const float* SoundRenderer::read(qint64 first, int count) {
    sum.assign(std::size_t(count) * std::size_t(format.channels), 0);
    for (const std::unique_ptr<Track>& track : tracks)
        track->addTo(sum.data(), first, count);
    for (float& sample : sum)
        sample = std::clamp(sample, -1.0f, 1.0f);
    return sum.data();
}
