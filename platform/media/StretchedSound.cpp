#include "platform/media/StretchedSound.h"

#include <rubberband/RubberBandStretcher.h>

#include <algorithm>
#include <cmath>

using RubberBand::RubberBandStretcher;

namespace {

constexpr int blockSize = 1024;
// In seconds. Whoever plays reads the first samples twice.
constexpr double remembered = 0.2;
// Pieces may lie on two tracks, and whoever reads both asks for the later one first.
constexpr double skipped = 1;

} // namespace

StretchedSound::StretchedSound(std::vector<CMTimeMapping> joined, SoundFormat format)
    : mappings(std::move(joined))
    , format(format)
    , channels(std::size_t(format.channels), std::vector<float>(blockSize)) {
    for (const CMTimeMapping& mapping : mappings) {
        pieces.push_back({.end = std::llround(mapping.source.end().seconds() * format.sampleRate),
                          .ratio = mapping.target.duration.seconds() / mapping.source.duration.seconds()});
    }
}

StretchedSound::~StretchedSound() = default;

void StretchedSound::begin(SoundDecoder& decoder, qint64 first) {
    const double time = double(first) / format.sampleRate;
    std::size_t piece = 0;
    while (piece + 1 < mappings.size() && mappings[piece].target.end().seconds() <= time)
        ++piece;
    const CMTimeMapping& mapping = mappings[piece];
    const double ratio = pieces[piece].ratio;
    const double place = mapping.source.start.seconds() + (time - mapping.target.start.seconds()) / ratio;

    const int options = RubberBandStretcher::OptionProcessRealTime | RubberBandStretcher::OptionEngineFiner |
                        RubberBandStretcher::OptionChannelsTogether;
    stretcher = std::make_unique<RubberBandStretcher>(format.sampleRate, format.channels, options, ratio);
    stretcher->setMaxProcessSize(blockSize);
    // It starts up with what comes before in the file, instead of with silence.
    lead = qint64(stretcher->getPreferredStartPad());
    source = std::llround(place * format.sampleRate) - lead;
    superfluous = qint64(stretcher->getStartDelay());
    samples.clear();
    start = first;
    feed(decoder);
}

void StretchedSound::feed(SoundDecoder& decoder) {
    // The stretcher works on the middle of what it has got.
    const qint64 middle = source - lead;
    const auto piece =
        std::find_if(pieces.begin(), pieces.end() - 1, [&](const Piece& each) { return middle < each.end; });
    const bool isLast = piece == pieces.end() - 1;
    const int count = isLast ? blockSize : int(std::min<qint64>(piece->end - middle, blockSize));
    const float* interleaved = decoder.read(source, count);
    std::vector<const float*> planes;
    for (std::size_t channel = 0; channel < channels.size(); ++channel) {
        for (int i = 0; i < count; ++i)
            channels[channel][std::size_t(i)] = interleaved[std::size_t(i) * channels.size() + channel];
        planes.push_back(channels[channel].data());
    }
    stretcher->setTimeRatio(piece->ratio);
    stretcher->process(planes.data(), std::size_t(count), false);
    source += count;
    collect();
}

void StretchedSound::collect() {
    std::vector<float*> planes;
    for (std::vector<float>& channel : channels)
        planes.push_back(channel.data());
    while (const int ready = std::min(stretcher->available(), blockSize)) {
        if (ready < 0) break;
        const auto count = qint64(stretcher->retrieve(planes.data(), std::size_t(ready)));
        const qint64 passed = std::min(superfluous, count);
        superfluous -= passed;
        for (qint64 i = passed; i < count; ++i) {
            for (const std::vector<float>& channel : channels)
                samples.push_back(channel[std::size_t(i)]);
        }
    }
}

const float* StretchedSound::read(SoundDecoder& decoder, qint64 first, int count) {
    if (!stretcher || first < start || double(first - end()) > skipped * format.sampleRate) begin(decoder, first);
    const qint64 old = first - start - qint64(remembered * format.sampleRate);
    // Moving what is left costs more than a little memory.
    if (old > format.sampleRate) {
        samples.erase(samples.begin(), samples.begin() + old * format.channels);
        start += old;
    }
    while (end() < first + count)
        feed(decoder);
    return samples.data() + (first - start) * format.channels;
}
