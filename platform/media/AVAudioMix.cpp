/*
 * Keeps only the track's number, not the track itself.
 */
#include "platform/media/AVAudioMix.h"

#include "platform/media/AVAssetTrack.h"

AVMutableAudioMixInputParameters::AVMutableAudioMixInputParameters(const AVAssetTrack& track)
    : trackID_(track.trackID()) {}
