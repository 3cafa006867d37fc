#pragma once

#include "composition/Timeline.h"

class AVAssetExportSession;
class AVAssetImageGenerator;
class AVMutableAudioMix;
class AVMutableVideoComposition;
class AVPlayerItem;
enum class AVAssetExportPreset;

// Makes of a Timeline what can be played, shown and written. Everything is built once.
class CompositionGenerator final : public Object {
public:
    explicit CompositionGenerator(const Ref<Timeline>& timeline)
        : timeline_(timeline) {}

    const Ref<Timeline>& timeline() const { return timeline_; }
    // Everything is built anew, for the same timeline too: what changes within it is not noticed.
    void setTimeline(const Ref<Timeline>& timeline);

    // Pictures a second. Set it before anything is built.
    int compositionFrameRate = 30;

    Ref<AVMutableComposition> buildComposition();
    Ref<AVMutableVideoComposition> buildVideoComposition();
    // Nothing for a silent film.
    Ref<AVMutableAudioMix> buildAudioMix();

    Ref<AVPlayerItem> buildPlayerItem();
    Ref<AVAssetImageGenerator> buildImageGenerator();
    // Nothing when the film cannot be written in this way.
    Ref<AVAssetExportSession> buildExportSession(AVAssetExportPreset preset);

private:
    // Where an item of the timeline came to lie.
    template <class Provider>
    struct TrackInfo {
        Ref<AVMutableCompositionTrack> track;
        Ref<Provider> provider;
    };

    void buildMainTracks();
    void buildOverlayTracks();

    Ref<Timeline> timeline_;
    Ref<AVMutableComposition> composition;
    Ref<AVMutableVideoComposition> videoComposition;
    Ref<AVMutableAudioMix> audioMix;

    CMPersistentTrackID increasementTrackID = 0;
    std::vector<TrackInfo<TransitionableVideoProvider>> mainVideoTrackInfo;
    std::vector<TrackInfo<TransitionableAudioProvider>> mainAudioTrackInfo;
    std::vector<TrackInfo<VideoProvider>> overlayTrackInfo;
    std::vector<TrackInfo<AudioProvider>> audioTrackInfo;
};
