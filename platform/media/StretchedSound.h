#pragma once

#include "platform/media/AVAssetTrack.h"
#include "platform/media/SoundDecoder.h"

#include <memory>
#include <vector>

namespace RubberBand {
class RubberBandStretcher;
}

// Sound that plays faster or slower at its own pitch. Pieces that follow each other in the file are stretched in one
// go, so that nobody hears where the speed changes.
class StretchedSound {
public:
    StretchedSound(std::vector<CMTimeMapping> pieces, SoundFormat format);
    ~StretchedSound();

    // The samples from `first` on, counted from the start of the film. Best in order. Valid until the next call.
    const float* read(SoundDecoder& decoder, qint64 first, int count);

private:
    struct Piece {
        // Where it ends in the file, and how much longer it lasts in the film.
        qint64 end;
        double ratio;
    };

    void begin(SoundDecoder& decoder, qint64 first);
    void feed(SoundDecoder& decoder);
    void collect();
    qint64 end() const { return start + qint64(samples.size()) / format.channels; }

    const std::vector<CMTimeMapping> mappings;
    const SoundFormat format;
    std::vector<Piece> pieces;
    std::unique_ptr<RubberBand::RubberBandStretcher> stretcher;

    // The next one of the file to be stretched.
    qint64 source = 0;
    // How far the stretcher looks ahead.
    qint64 lead = 0;
    // What comes out first belongs to the time before.
    qint64 superfluous = 0;
    // What is stretched, from `start` on.
    std::vector<float> samples;
    qint64 start = 0;

    std::vector<std::vector<float>> channels;
};
