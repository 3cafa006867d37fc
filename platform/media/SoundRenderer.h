#pragma once

#include "platform/foundation/Object.h"
#include "platform/media/SoundDecoder.h"

#include <memory>
#include <vector>

class AVAssetTrack;
class AVMutableAudioMix;
enum class AVAudioTimePitchAlgorithm;

// What is to be heard at a time of a film: all tracks at their volumes and speeds, together. It works on a copy of all
// that it is given. For one thread at a time.
class SoundRenderer {
public:
    SoundRenderer(const std::vector<Ref<AVAssetTrack>>& tracks, const Ref<AVMutableAudioMix>& mix, SoundFormat format,
                  AVAudioTimePitchAlgorithm pitch = {});
    ~SoundRenderer();

    // The samples from `first` on, counted from the start of the film. Best in order. Valid until the next call.
    const float* read(qint64 first, int count);

private:
    class Track;

    const SoundFormat format;
    std::vector<std::unique_ptr<Track>> tracks;
    std::vector<float> sum;
};
