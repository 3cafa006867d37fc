/*
 * Turns a timeline into a composition, a video composition and an audio mix, and bundles these for
 * playing, for stills and for export. The three parts are built when first needed and kept until
 * setTimeline drops them. buildComposition comes first in each path, because it fills the track
 * lists from which the other two are made. Those lists pair each track with the provider that put
 * its media there.
 */
#include "composition/CompositionGenerator.h"

#include "composition/TimeRanges.h"
#include "composition/TrackItem.h"
#include "composition/Transitions.h"
#include "composition/VideoCompositionInstruction.h"
#include "composition/VideoCompositor.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVPlayerItem.h"

#include <algorithm>

namespace {

using Layer = VideoCompositionLayerInstruction;

// Clips that follow each other lie on different tracks, so that they can overlap.
CMPersistentTrackID bankOf(std::size_t clip) {
    // Added to a small running number: clips 0, 1 and 2 with one track each get 1001, 2001 and
    // 1001 again. While the running number stays below 1000, the banks meet neither each other nor
    // the plain numbers of overlays.
    return clip % 2 == 0 ? 1000 : 2000;
}

// Gaps in the track do not count, and ranges that only touch do not collide: a track filled from 0
// s to 5 s is free for 5 s to 9 s.
bool isFree(const AVAssetTrack& track, const CMTimeRange& range) {
    return std::ranges::all_of(track.segments(), [&](const AVCompositionTrackSegment& segment) {
        return segment.isEmpty() || segment.timeMapping.target.intersection(range).duration <= CMTime::zero;
    });
}

template <class Info>
Layer layerOf(const Info& info, CGSize renderSize) {
    const CMTimeRange range = info.provider->timeRange();
    // Several clips can share a track, so the transform is found by the clip's time range and not
    // by the track alone. Without an entry the layer gets a default one.
    const auto transform = info.track->positionTransforms.find(positionKey(range));
    return {.trackID = info.track->trackID(),
            .videoCompositionProvider = info.provider,
            .timeRange = range,
            .transition = nullptr,
            .prefferdTransform =
                transform == info.track->positionTransforms.end() ? CGAffineTransform() : transform->second,
            .sourceScale = info.provider->sourceScale(renderSize)};
}

// One set of parameters for each track, so clips that share a track also share it. The reference
// is to the object and not to its place in the vector, and stays good when more are added.
AVMutableAudioMixInputParameters& parametersOf(const AVAssetTrack& track, AVMutableAudioMix& mix) {
    for (const Ref<AVMutableAudioMixInputParameters>& known : mix.inputParameters) {
        if (known->trackID() == track.trackID()) return *known;
    }
    mix.inputParameters.push_back(make<AVMutableAudioMixInputParameters>(track));
    return *mix.inputParameters.back();
}

} // namespace

// Forgets the built parts, so that the next call builds from the new timeline. Changing a timeline
// that is already set does not do this.
void CompositionGenerator::setTimeline(const Ref<Timeline>& timeline) {
    timeline_ = timeline;
    composition = nullptr;
    videoComposition = nullptr;
    audioMix = nullptr;
}

Ref<AVMutableComposition> CompositionGenerator::buildComposition() {
    if (composition) return composition;
    // Starting over gives the same timeline the same track numbers again.
    increasementTrackID = 0;
    mainVideoTrackInfo.clear();
    mainAudioTrackInfo.clear();
    overlayTrackInfo.clear();
    audioTrackInfo.clear();
    composition = make<AVMutableComposition>();
    // Both calls write into the composition made above. The overlays go on with the numbers the
    // main tracks have left.
    buildMainTracks();
    buildOverlayTracks();
    return composition;
}

void CompositionGenerator::buildMainTracks() {
    const auto build = [this](const auto& channel, auto numberOfTracks, auto addTrack, auto& infos) {
        // One number for each track index, shared by all clips of the channel. If clip 0 has one
        // track and clip 1 has two, ids grows from 1 to 1, 2 and the tracks are 1001, 2001 and
        // 2002.
        std::vector<CMPersistentTrackID> ids;
        for (std::size_t clip = 0; clip < channel.size(); ++clip) {
            const int count = (*channel[clip].*numberOfTracks)();
            for (std::size_t index = 0; index < std::size_t(count); ++index) {
                if (index == ids.size()) ids.push_back(++increasementTrackID);
                // A provider may give no track; then the clip is not listed for this index, but
                // the number stays taken.
                if (const auto track = (*channel[clip].*addTrack)(*composition, int(index), ids[index] + bankOf(clip)))
                    infos.push_back({track, channel[clip]});
            }
        }
    };
    build(timeline_->videoChannel, &VideoProvider::numberOfVideoTracks, &VideoProvider::videoCompositionTrack,
          mainVideoTrackInfo);
    // ids starts empty again while the running number goes on, so sound never gets the number of a
    // picture track.
    build(timeline_->audioChannel, &AudioProvider::numberOfAudioTracks, &AudioProvider::audioCompositionTrack,
          mainAudioTrackInfo);
}

void CompositionGenerator::buildOverlayTracks() {
    // Tracks that overlays may share. If the next number is 3, overlays at 0–5 s, 3–8 s and 5–9 s
    // land on tracks 3, 4 and 3.
    std::vector<CMPersistentTrackID> used;
    for (const Ref<VideoProvider>& overlay : timeline_->overlays) {
        for (int index = 0; index < overlay->numberOfVideoTracks(); ++index) {
            const auto free = std::ranges::find_if(used, [&](CMPersistentTrackID id) {
                const auto track = composition->track(id);
                return track && isFree(*track, overlay->timeRange());
            });
            // The number is copied out here, because push_back may make the iterator invalid.
            const CMPersistentTrackID id = free == used.end() ? ++increasementTrackID : *free;
            if (free == used.end()) used.push_back(id);
            if (const auto track = overlay->videoCompositionTrack(*composition, index, id))
                overlayTrackInfo.push_back({track, overlay});
        }
    }
    // Unlike overlays, each track of a sound gets a number of its own, and with it mix parameters
    // that no other sound touches.
    for (const Ref<AudioProvider>& audio : timeline_->audios) {
        for (int index = 0; index < audio->numberOfAudioTracks(); ++index) {
            if (const auto track = audio->audioCompositionTrack(*composition, index, ++increasementTrackID))
                audioTrackInfo.push_back({track, audio});
        }
    }
}

Ref<AVMutableVideoComposition> CompositionGenerator::buildVideoComposition() {
    if (videoComposition) return videoComposition;
    buildComposition();
    std::vector<Layer> layers;
    std::vector<CMPersistentTrackID> mainTrackIDs;
    for (const auto& clip : mainVideoTrackInfo) {
        Layer layer = layerOf(clip, timeline_->renderSize);
        // Only clips of the main channel have transitions; layerOf leaves overlays without one.
        layer.transition = clip.provider->videoTransition;
        // Keeps the clips sorted by start, and those that start together in the order they came.
        // This needs a list with nothing but main clips in it, so overlays are added after the
        // loop, behind all clips.
        const auto later = std::ranges::upper_bound(layers, layer.timeRange.start, {},
                                                    [](const Layer& each) { return each.timeRange.start; });
        layers.insert(later, std::move(layer));
        mainTrackIDs.push_back(clip.track->trackID());
    }
    for (const auto& overlay : overlayTrackInfo)
        layers.push_back(layerOf(overlay, timeline_->renderSize));

    videoComposition = make<AVMutableVideoComposition>();
    videoComposition->frameDuration = {1, compositionFrameRate};
    videoComposition->renderSize = timeline_->renderSize;
    videoComposition->customVideoCompositorClass = [] { return make<VideoCompositor>(); };
    const auto& last = timeline_->passingThroughVideoCompositionProvider;
    // One source that is read in order is enough to bind the whole film to that order.
    videoComposition->isMadeInOrder =
        (last && last->isReadInOrder()) ||
        std::ranges::any_of(layers, [](const Layer& each) { return each.videoCompositionProvider->isReadInOrder(); });

    std::vector<CMTimeRange> ranges;
    std::ranges::transform(layers, std::back_inserter(ranges), &Layer::timeRange);
    for (const CMTimeRange& slice : slices(ranges)) {
        const auto instruction = make<VideoCompositionInstruction>(slice);
        // A layer takes part only where its range covers the whole slice: with clips at 0–5 s and
        // 4–9 s, a slice of 4–5 s gets both and one of 5–9 s only the second. The copying keeps
        // the order of layers.
        std::ranges::copy_if(layers, std::back_inserter(instruction->layerInstructions),
                             [&](const Layer& layer) { return layer.timeRange.contains(slice); });
        // Each instruction gets the main tracks of the whole film, not just those of its slice. A
        // number appears more than once when clips share a track.
        instruction->mainTrackIDs = mainTrackIDs;
        instruction->backgroundColor = timeline_->backgroundColor;
        instruction->passingThroughVideoCompositionProvider = last;
        videoComposition->instructions.push_back(instruction);
    }
    return videoComposition;
}

Ref<AVMutableAudioMix> CompositionGenerator::buildAudioMix() {
    if (audioMix) return audioMix;
    buildComposition();
    const auto mix = make<AVMutableAudioMix>();
    const auto& channel = timeline_->audioChannel;
    for (const auto& [track, clip] : mainAudioTrackInfo) {
        AVMutableAudioMixInputParameters& parameters = parametersOf(*track, *mix);
        clip->configureAudioMix(parameters);
        // Always found, since the list was filled from this channel.
        const auto place = std::ranges::find(channel, clip);
        if (place != channel.begin()) {
            // A transition belongs to the earlier of two clips: this clip fades in by its
            // predecessor's and fades out by its own. The first clip has no fade in, and a
            // transition on the last is not used.
            if (const auto& incoming = place[-1]->audioTransition)
                incoming->applyIncoming(parameters, clip->timeRange());
        }
        if (place + 1 != channel.end() && clip->audioTransition)
            clip->audioTransition->applyOutgoing(parameters, clip->timeRange());
    }
    for (const auto& [track, audio] : audioTrackInfo)
        audio->configureAudioMix(parametersOf(*track, *mix));
    // Without any sound the result stays null, and the next call looks again.
    if (!mix->inputParameters.empty()) audioMix = mix;
    return audioMix;
}

// A new item for each call, but all of them share the kept parts until the timeline is set again.
Ref<AVPlayerItem> CompositionGenerator::buildPlayerItem() {
    const auto item = make<AVPlayerItem>(buildComposition());
    item->videoComposition = buildVideoComposition();
    item->audioMix = buildAudioMix();
    return item;
}

// Stills need no sound, so the audio mix is not built.
Ref<AVAssetImageGenerator> CompositionGenerator::buildImageGenerator() {
    const auto generator = make<AVAssetImageGenerator>(buildComposition());
    generator->videoComposition = buildVideoComposition();
    return generator;
}

Ref<AVAssetExportSession> CompositionGenerator::buildExportSession(AVAssetExportPreset preset) {
    const auto session = AVAssetExportSession::create(buildComposition(), preset);
    // No session for this preset means null for the caller, before the other two parts are built.
    if (!session) return nullptr;
    session->videoComposition = buildVideoComposition();
    session->audioMix = buildAudioMix();
    return session;
}
