#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/media/AVMediaType.h"
#include "platform/media/SoundDecoder.h"

#include <span>
#include <vector>

class AVAssetTrack;

// What becomes of the pitch when sound plays faster or slower.
enum class AVAudioTimePitchAlgorithm {
    // As on a record that turns faster.
    varispeed,
    // The pitch stays.
    spectral,
};

using AudioBufferList = std::vector<std::span<float>>;

// Hears the sound of a track on its way into the mix, with its volume already set, and may change it. Works on the
// thread of the sound, where nobody may wait for anything. A new film asks `prepare` first.
class MTAudioProcessingTap : public Object {
public:
    virtual void prepare(int maximumFrames, SoundFormat) = 0;
    // The range is counted as the track's time is.
    virtual void process(const CMTimeRange& range, AudioBufferList& samples) = 0;
    virtual void unprepare() = 0;
};

struct VolumeRamp {
    double startVolume;
    double endVolume;
    CMTimeRange timeRange;
};

// How loud a track is. Outside of its ramps it plays at full volume: the next clip on the same track need not know how
// the one before it ended.
class AVMutableAudioMixInputParameters final : public Object {
public:
    explicit AVMutableAudioMixInputParameters(const AVAssetTrack& track);

    CMPersistentTrackID trackID() const { return trackID_; }
    void setVolumeRamp(double startVolume, double endVolume, const CMTimeRange& timeRange) {
        ramps.push_back({startVolume, endVolume, timeRange});
    }
    const std::vector<VolumeRamp>& volumeRamps() const { return ramps; }

    Ref<MTAudioProcessingTap> audioTapProcessor;

private:
    const CMPersistentTrackID trackID_;
    std::vector<VolumeRamp> ramps;
};

class AVMutableAudioMix final : public Object {
public:
    std::vector<Ref<AVMutableAudioMixInputParameters>> inputParameters;
};
