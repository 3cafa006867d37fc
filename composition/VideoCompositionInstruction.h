#pragma once

#include "composition/Providers.h"
#include "platform/graphics/UIColor.h"
#include "platform/media/AVVideoComposition.h"

// One provider of pictures on its track.
struct VideoCompositionLayerInstruction {
    CMPersistentTrackID trackID;
    Ref<VideoCompositionProvider> videoCompositionProvider;
    CMTimeRange timeRange;
    // To the next clip of the main channel.
    Ref<VideoTransition> transition;
    // From the stored picture to the upright one.
    CGAffineTransform prefferdTransform;
    // How large a pixel of the track becomes.
    double sourceScale = 1;

    Ref<CIImage> apply(const Ref<CIImage>& sourceImage, CMTime time, CGSize renderSize) const;
};

// A stretch of time during which the same providers are seen.
class VideoCompositionInstruction final : public AVVideoCompositionInstruction {
public:
    using Layer = VideoCompositionLayerInstruction;

    explicit VideoCompositionInstruction(const CMTimeRange& timeRange)
        : timeRange_(timeRange) {}

    // From back to front.
    std::vector<Layer> layerInstructions;
    // Two layers on these at once are a transition.
    std::vector<CMPersistentTrackID> mainTrackIDs;
    Ref<VideoCompositionProvider> passingThroughVideoCompositionProvider;
    UIColor backgroundColor = UIColor::black();

    CMTimeRange timeRange() const override { return timeRange_; }
    std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override;

    // What is seen before the background. Nothing when no track has a picture.
    Ref<CIImage> apply(const AVAsynchronousVideoCompositionRequest& request) const;

private:
    const CMTimeRange timeRange_;
};
