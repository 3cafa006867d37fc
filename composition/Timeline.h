#pragma once

#include "composition/Providers.h"
#include "platform/graphics/UIColor.h"

#include <vector>

// What a film is made of. Items of the two channels follow each other and overlap by their transitions; everything else
// stands by itself, at its own start time.
class Timeline final : public Object {
public:
    CGSize renderSize{960, 540};
    UIColor backgroundColor = UIColor::black();
    std::vector<Ref<TransitionableVideoProvider>> videoChannel;
    std::vector<Ref<TransitionableAudioProvider>> audioChannel;
    // From back to front.
    std::vector<Ref<VideoProvider>> overlays;
    std::vector<Ref<AudioProvider>> audios;
    // Has the last word about every picture.
    Ref<VideoCompositionProvider> passingThroughVideoCompositionProvider;

    // Set the start times, so that the list plays as one sequence. A transition longer than one of its two clips
    // becomes a cut. Both throw when a clip is too short for the transitions at its two ends.
    static void layOutVideoStartTimes(const std::vector<Ref<TransitionableVideoProvider>>& channel);
    static void layOutAudioStartTimes(const std::vector<Ref<TransitionableAudioProvider>>& channel);
};
