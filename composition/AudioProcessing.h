#pragma once

#include "platform/media/AVAudioMix.h"

#include <vector>

// Changes the samples of a track in place, on the thread of the sound: it must not wait for anything.
class AudioProcessingNode : public Object {
public:
    // The range is counted as the track's time is.
    virtual void process(const CMTimeRange& timeRange, AudioBufferList& samples) = 0;
};

// Nodes that work one after the other. They must all be there before somebody listens.
class AudioProcessingChain final : public MTAudioProcessingTap {
public:
    std::vector<Ref<AudioProcessingNode>> nodes;

    void prepare(int /*maximumFrames*/, SoundFormat) override {}
    void process(const CMTimeRange& timeRange, AudioBufferList& samples) override;
    void unprepare() override {}
};

// To the chain of the track, which gets one with its first node.
void appendAudioProcessingNode(AVMutableAudioMixInputParameters& parameters, const Ref<AudioProcessingNode>& node);

namespace AudioMixer {

void applyVolume(AudioBufferList& samples, float volume);

} // namespace AudioMixer
