/*
 * Plays a film's sound from a start time. A background job reads one sample first, so that the
 * slow first read does not fall into the mixing, and then hands the source to the output, which
 * asks for block after block. The position of the first block becomes the zero of the clock.
 * Ending is a flag that the next block answers by fading out and returning false.
 */
#include "platform/media/PlayerSound.h"

#include "platform/foundation/DispatchQueue.h"

#include <algorithm>
#include <cmath>

namespace {

// Sound that is cut in the middle of a wave clicks. In samples.
constexpr int fade = 240;

} // namespace

PlayerSound::PlayerSound(const std::vector<Ref<AVAssetTrack>>& tracks, const Ref<AVMutableAudioMix>& mix,
                         AVAudioTimePitchAlgorithm pitch, double start)
    : film(tracks, mix, SoundOutput::format, pitch)
    , next(std::llround(start * SoundOutput::format.sampleRate)) {}

void PlayerSound::begin(const std::shared_ptr<PlayerSound>& sound, SoundOutput& output) {
    DispatchQueue::global(QualityOfService::userInteractive).async([sound, &output] {
        sound->film.read(sound->next, 1);
        output.add(sound);
    });
}

double PlayerSound::elapsed(const SoundOutput& output) const {
    const qint64 begun = begunAt;
    return begun == notYet ? 0 : std::max(output.heard() - double(begun), 0.0) / SoundOutput::format.sampleRate;
}

bool PlayerSound::addTo(float* samples, int count, qint64 position) {
    // Both are read once, so an end that comes during this block waits for the next one.
    const bool isEnding = hasEnded, isBeginning = begunAt == notYet;
    if (isBeginning) {
        // Ended before it was heard: nothing is added, and the clock stays at 0.
        if (isEnding) return false;
        begunAt = position;
    }
    const float* sound = film.read(next, count);
    next += count;
    for (int i = 0; i < count; ++i) {
        // At 48000 samples a second, a fade of 240 takes 5 ms.
        float volume = 1;
        if (isBeginning) volume = std::min(float(i) / fade, 1.0f);
        if (isEnding) volume = std::max(1 - float(i) / fade, 0.0f);
        for (int channel = 0; channel < SoundOutput::format.channels; ++channel)
            *samples++ += *sound++ * volume;
    }
    return !isEnding;
}
