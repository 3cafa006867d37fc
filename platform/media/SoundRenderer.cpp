/*
 * Renders the edited tracks of a film into one block of interleaved samples. Each track finds the
 * segments that touch the block, reads them through its decoder, applies the volume ramps and, if
 * it has one, sends the result through its tap before it joins the sum. A segment is read in one
 * of three ways: straight from the file, resampled, which changes its pitch, or from a
 * StretchedSound shared by a row of pieces. The rows are worked out once, when the tracks have
 * been made. Buffers are used again, so what a read returns holds until the next one.
 */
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

// Seconds in the film, after edges near a clip have been moved onto it.
struct Ramp {
    double start, end;
    double startVolume, endVolume;
};

} // namespace

class SoundRenderer::Track {
public:
    Track(const AVAssetTrack& track, const AVMutableAudioMix* mix, SoundFormat format)
        : segments(track.segments())
        , format(format) {
        if (!mix) return;
        for (const Ref<AVMutableAudioMixInputParameters>& parameters : mix->inputParameters) {
            if (parameters->trackID() != track.trackID()) continue;
            // Moving the edges of a ramp looks through `segments`, which therefore have to be
            // there first.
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
        // Without a tap the segments can go right into the common sum. With one, the track is
        // rendered by itself, volume included, so the tap gets nothing of the other tracks.
        if (!tap) return addSegments(sum, first, count);
        // As many as the tap was told at most.
        for (int done = 0; done < count;) {
            // At 48000 a second, a block of 100000 goes through in parts of 48000, 48000 and 4000.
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

    // A speed curve is a row of pieces, each at its own speed, and so is a clip that was cut in two, whose parts may
    // lie on different tracks. What plays as it is in the file stays so.
    static void joinStretched(const std::vector<std::unique_ptr<Track>>& tracks, SoundFormat format) {
        struct Piece {
            Track* track;
            const AVCompositionTrackSegment* segment;
            const CMTimeMapping& mapping() const { return segment->timeMapping; }
            bool hasSpeed() const { return mapping().source.duration != mapping().target.duration; }
            bool isVarispeed() const { return segment->isVarispeed; }
        };
        std::vector<Piece> all;
        for (const std::unique_ptr<Track>& track : tracks) {
            for (const AVCompositionTrackSegment& segment : track->segments)
                if (!segment.isEmpty()) all.push_back({track.get(), &segment});
        }
        const auto start = [](const Piece& each) { return each.mapping().target.start.seconds(); };
        // Sorted before any pointer into `all` is taken, because the rows and `before` hold such
        // pointers.
        std::ranges::sort(all, {}, start);
        // What follows in the film as it does in the file. Clips may overlap, so that is not always the next one.
        const auto next = [&](const Piece& piece) -> const Piece* {
            const double end = piece.mapping().target.end().seconds();
            const Piece* found = nullptr;
            // For a piece that ends at 2 s, the ones starting from 1.998 to 2.002 s are looked at.
            for (auto each = std::ranges::lower_bound(all, end - snapping, {}, start);
                 each != all.end() && start(*each) <= end + snapping; ++each) {
                // The first match is kept unless a later one lies on the piece's own track.
                if (isContinued(*piece.segment, *each->segment) && (!found || each->track == piece.track))
                    found = &*each;
            }
            return found;
        };
        // From a piece to one that it continues, to know whether something leads into the front of
        // a row.
        std::map<const Piece*, const Piece*> before;
        for (const Piece& piece : all) {
            if (const Piece* after = next(piece)) before[after] = &piece;
        }
        for (const Piece& first : all) {
            // Pieces go by their start, so a row is met at its front first; the later ones are
            // then already in the map. Varispeed pieces are resampled instead.
            if (first.isVarispeed() || first.track->stretchedSounds.contains(first.segment)) continue;
            std::vector<const Piece*> row{&first};
            const Piece* after = next(first);
            // On the same track a row also takes in pieces at plain speed. To another track it
            // goes on only if both pieces have a changed speed: 2x on one and 1.5x on the next are
            // joined, 2x and plain are not.
            while (after && !after->isVarispeed() &&
                   (after->track == row.back()->track || (after->hasSpeed() && row.back()->hasSpeed()))) {
                row.push_back(after);
                after = next(*after);
            }
            // Nothing is stretched here, so these pieces are read straight from the file.
            if (std::ranges::none_of(row, &Piece::hasSpeed)) continue;
            std::vector<CMTimeMapping> mappings;
            for (const Piece* piece : row)
                mappings.push_back(piece->mapping());
            const auto sound = std::make_shared<StretchedSound>(mappings, format);
            // Only the outer ends of a row can need a blend. If `after` is left over, the sound
            // continues in a piece that the row did not take.
            for (const Piece* piece : row)
                piece->track->stretchedSounds[piece->segment] = {sound, piece == row.front() && before.contains(piece),
                                                                 piece == row.back() && after};
        }
    }

private:
    struct Stretched {
        std::shared_ptr<StretchedSound> sound;
        // What comes before or after it in the film does so in the file, too, and plays as it is there.
        bool followsPlain, leadsToPlain;
    };

    void addSegments(float* sum, qint64 first, int count) {
        for (const AVCompositionTrackSegment& segment : segments) {
            const CMTimeRange& target = segment.timeMapping.target;
            // At 48000 a second, a segment from 1 to 3 s covers 48000 up to 144000. A block of
            // 2048 from 47000 on gets its samples from 48000 up to 49048, written 1000 samples
            // into the block.
            const qint64 from = std::max(first, place(target.start)), to = std::min(first + count, place(target.end()));
            // Opening comes last, so a file is not touched before a block needs it.
            if (segment.isEmpty() || from >= to || !open(segment)) continue;
            const auto stretched = stretchedSounds.find(&segment);
            const float* sound = stretched != stretchedSounds.end()
                                     ? read(stretched->second, segment.timeMapping, from, int(to - from))
                                     : read(segment.timeMapping, from, int(to - from));
            for (qint64 i = from; i < to; ++i) {
                const auto volume = float(volumeAt(double(i) / format.sampleRate));
                for (int channel = 0; channel < format.channels; ++channel)
                    *(sum + (i - first) * format.channels + channel) += *sound++ * volume;
            }
        }
    }

    // Segments that meet at the same time get the same sample as border, with neither a hole nor
    // an overlap.
    qint64 place(CMTime time) const { return std::llround(time.seconds() * format.sampleRate); }

    void add(const VolumeRamp& ramp) {
        // The first border that is near enough counts: with a clip ending at 5 s, a ramp to 4.999
        // s ends at 5 s. Other edges stay as they are.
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

    // Continued means the same stream of the same file, with no more than `snapping` between the
    // two both in the file and in the film. So the pieces of a row can be read with the decoder of
    // whichever track they lie on.
    static bool isContinued(const AVCompositionTrackSegment& segment, const AVCompositionTrackSegment& next) {
        const auto isNear = [](CMTime end, CMTime start) { return std::abs((start - end).seconds()) <= snapping; };
        return next.file == segment.file && next.stream == segment.stream &&
               isNear(segment.timeMapping.source.end(), next.timeMapping.source.start) &&
               isNear(segment.timeMapping.target.end(), next.timeMapping.target.start);
    }

    // Where ramps overlap, the one that was set last counts.
    double volumeAt(double time) const {
        for (auto ramp = ramps.rbegin(); ramp != ramps.rend(); ++ramp) {
            // The end is not part of the ramp. One without length is therefore skipped, and the
            // division below never meets a zero.
            if (time < ramp->start || time >= ramp->end) continue;
            // A ramp from 1 to 0 between 2 and 4 s gives 0.5 at 3 s.
            const double progress = (time - ramp->start) / (ramp->end - ramp->start);
            return ramp->startVolume + (ramp->endVolume - ramp->startVolume) * progress;
        }
        return 1;
    }

    bool open(const AVCompositionTrackSegment& segment) {
        // One decoder serves the track for as long as the file and stream stay the same. A failure
        // is remembered too, so a missing file is not tried again for every block.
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

    // The waves of stretched sound lie elsewhere than in the file: where one goes over into the other, both are heard
    // for a moment, or there would be a click.
    const float* read(const Stretched& sound, const CMTimeMapping& mapping, qint64 from, int count) {
        const float* samples = sound.sound->read(*decoder, from, count);
        const qint64 start = place(mapping.target.start), end = place(mapping.target.end());
        // 10 ms, which is 480 samples at 48000 a second, but at most half of the piece, so that
        // its two fades do not meet.
        const qint64 fade = std::min<qint64>(format.sampleRate / 100, (end - start) / 2);
        // Mixes the plain sound into the part of the fade, from `first` to `last`, that lies in
        // this block. `source` is the place in the file that belongs to `first`, so a fade may be
        // spread over several blocks.
        const auto blend = [&](qint64 first, qint64 last, qint64 source, bool isRising) {
            const qint64 begin = std::max(from, first), stop = std::min(from + count, last);
            if (begin >= stop) return;
            // The samples belong to the StretchedSound and are not to be written to. The first
            // blend copies them, and a second one goes on with the copy.
            if (samples != stretched.data()) {
                stretched.assign(samples, samples + std::size_t(count) * std::size_t(format.channels));
                samples = stretched.data();
            }
            const float* plain = decoder->read(source + begin - first, int(stop - begin));
            for (qint64 i = begin; i < stop; ++i) {
                // Taken at the middle of each sample: over 480 samples it goes from 0.5/480 to
                // 479.5/480. When rising, it is the share of the stretched sound.
                const float passed = (float(i - first) + 0.5f) / float(last - first);
                const float part = isRising ? passed : 1 - passed;
                for (int channel = 0; channel < format.channels; ++channel, ++plain) {
                    float& sample = stretched[std::size_t((i - from) * format.channels + channel)];
                    sample = sample * part + *plain * (1 - part);
                }
            }
        };
        // At the front, the plain sound goes on from where the piece before left the file. At the
        // back, it arrives at the end of the source just where the next piece takes over.
        if (sound.followsPlain) blend(start, start + fade, place(mapping.source.start), true);
        if (sound.leadsToPlain) blend(end - fade, end, place(mapping.source.end()) - fade, false);
        return samples;
    }

    const float* read(const CMTimeMapping& mapping, qint64 from, int count) {
        const double rate = format.sampleRate;
        const double speed = mapping.source.duration.seconds() / mapping.target.duration.seconds();
        const qint64 passed = from - place(mapping.target.start);
        // Nothing to resample: the samples are passed on exactly as decoded.
        if (mapping.source.duration == mapping.target.duration)
            return decoder->read(place(mapping.source.start) + passed, count);

        // Worked out from the place in the film alone, so blocks fit together without anything
        // being kept between them. With 4 s of source in 2 s of film the speed is 2, and 1000
        // samples into the segment lie 2000 into the source.
        const double start = mapping.source.start.seconds() * rate + double(passed) * speed;
        const int reach = Resampling::reach(speed);
        const auto begin = qint64(std::floor(start)) - reach;
        // The kernel looks `reach` samples to both sides, and the 2 more make up for rounding. At
        // speed 2 the reach is 32, so 1024 results need 2048 + 64 + 2 = 2114 samples.
        const float* source = decoder->read(begin, int(std::ceil(count * speed)) + 2 * reach + 2);
        stretched.resize(std::size_t(count) * std::size_t(format.channels));
        for (int i = 0; i < count; ++i) {
            // Multiplied and not added up, so that rounding errors do not grow along the block.
            const double position = start + i * speed;
            const double whole = std::floor(position);
            Resampling::read(source + (qint64(whole) - reach - begin) * format.channels, position - whole, speed,
                             format.channels, &stretched[std::size_t(i) * std::size_t(format.channels)]);
        }
        return stretched.data();
    }

    // Must not change once made: `stretchedSounds` has the addresses of these segments as keys.
    const std::vector<AVCompositionTrackSegment> segments;
    const SoundFormat format;
    std::vector<Ramp> ramps;
    Ref<MTAudioProcessingTap> tap;
    std::vector<float> tapped;
    AudioBufferList buffers;
    // Of segments whose pitch is kept.
    std::map<const AVCompositionTrackSegment*, Stretched> stretchedSounds;

    std::shared_ptr<const MediaFile> file;
    int stream = 0;
    // Null when the file of the current segment could not be opened.
    std::unique_ptr<SoundDecoder> decoder;
    std::vector<float> stretched;
};

SoundRenderer::SoundRenderer(const std::vector<Ref<AVAssetTrack>>& tracks, const Ref<AVMutableAudioMix>& mix,
                             SoundFormat format, AVAudioTimePitchAlgorithm pitch)
    : format(format) {
    for (const Ref<AVAssetTrack>& track : tracks)
        this->tracks.push_back(std::make_unique<Track>(*track, mix.get(), format));
    // Only now, when all tracks are there, as a row may run over several of them. With another
    // algorithm, changed speeds are resampled and change the pitch.
    if (pitch == AVAudioTimePitchAlgorithm::spectral) Track::joinStretched(this->tracks, format);
}

SoundRenderer::~SoundRenderer() = default;

const float* SoundRenderer::read(qint64 first, int count) {
    sum.assign(std::size_t(count) * std::size_t(format.channels), 0);
    for (const std::unique_ptr<Track>& track : tracks)
        track->addTo(sum.data(), first, count);
    // Tracks add up: two at 0.8 would make 1.6 and are cut to 1.
    for (float& sample : sum)
        sample = std::clamp(sample, -1.0f, 1.0f);
    return sum.data();
}
