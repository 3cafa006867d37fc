#pragma once

#include "composition/AudioProcessing.h"

#include <functional>

class AudioConfigurationProtocol : public AudioProcessingNode {
public:
    virtual Ref<AudioConfigurationProtocol> copy() const = 0;
};

// How an item sounds.
class AudioConfiguration : public Object {
public:
    double volume = 1;
    std::vector<Ref<AudioConfigurationProtocol>> nodes;

    virtual Ref<AudioConfiguration> copy() const;
};

// Goes from one volume to another during a stretch of the track's time, and leaves the rest alone.
class VolumeAudioConfiguration final : public AudioConfigurationProtocol {
public:
    VolumeAudioConfiguration(const CMTimeRange& timeRange, double startVolume, double endVolume)
        : timeRange(timeRange)
        , startVolume(startVolume)
        , endVolume(endVolume) {}

    CMTimeRange timeRange;
    double startVolume, endVolume;
    // Evenly without one.
    std::function<double(double)> timingFunction;

    Ref<AudioConfigurationProtocol> copy() const override;
    void process(const CMTimeRange& timeRange, AudioBufferList& samples) override;
};
