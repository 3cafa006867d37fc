/*
 * Runs the audio nodes of a track over its samples and collects them in the tap of its mix
 * parameters.
 */
#include "composition/AudioProcessing.h"

// Each node gets the samples as the node before left them, so the order of adding counts.
void AudioProcessingChain::process(const CMTimeRange& timeRange, AudioBufferList& samples) {
    for (const Ref<AudioProcessingNode>& node : nodes)
        node->process(timeRange, samples);
}

void appendAudioProcessingNode(AVMutableAudioMixInputParameters& parameters, const Ref<AudioProcessingNode>& node) {
    auto chain = as<AudioProcessingChain>(parameters.audioTapProcessor);
    if (!chain) parameters.audioTapProcessor = chain = make<AudioProcessingChain>();
    chain->nodes.push_back(node);
}

// Multiplies in place without limiting: volumes above 1 can push samples beyond full scale.
void AudioMixer::applyVolume(AudioBufferList& samples, float volume) {
    for (const std::span<float> buffer : samples) {
        for (float& sample : buffer)
            sample *= volume;
    }
}
