/*
 * Copies the sound settings of an item and works out the volume of a fade for each buffer.
 */
#include "composition/AudioConfiguration.h"

#include <algorithm>

// Copying the object copies only the references, so each node is replaced by its own copy;
// otherwise both configurations would change together.
Ref<AudioConfiguration> AudioConfiguration::copy() const {
    const auto copy = make<AudioConfiguration>(*this);
    for (Ref<AudioConfigurationProtocol>& node : copy->nodes)
        node = node->copy();
    return copy;
}

Ref<AudioConfigurationProtocol> VolumeAudioConfiguration::copy() const {
    return make<VolumeAudioConfiguration>(*this);
}

void VolumeAudioConfiguration::process(const CMTimeRange& heard, AudioBufferList& samples) {
    if (!heard.duration.isNumeric() || heard.intersection(timeRange).duration <= CMTime::zero) return;
    // The samples that end the fade reach beyond it.
    double progress = std::clamp((heard.end() - timeRange.start).seconds() / timeRange.duration.seconds(), 0.0, 1.0);
    if (timingFunction) progress = timingFunction(progress);
    // The whole buffer gets one volume, taken at its end: in an even fade from 1 to 0 between 2 s
    // and 4 s, a buffer ending at 3 s is played at 0.5.
    AudioMixer::applyVolume(samples, float(startVolume + (endVolume - startVolume) * progress));
}
