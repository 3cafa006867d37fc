#pragma once

#include "composition/ClipTransitionType.h"
#include "platform/media/AVVideoComposition.h"

#include <optional>
#include <vector>

class CGImage;

// One stretch of a page's film: a clip alone, or the overlap of two.
class ClipTransitionInstruction final : public AVVideoCompositionInstruction {
public:
    struct Layer {
        CMPersistentTrackID trackID;
        // From the stored picture to the page.
        CGAffineTransform transform;
    };
    struct Transition {
        ClipTransitionType type;
        CMPersistentTrackID fromTrackID;
        CMPersistentTrackID toTrackID;
    };

    ClipTransitionInstruction(const CMTimeRange& timeRange, std::vector<Layer> layers,
                              std::optional<Transition> transition, Ref<CGImage> backgroundImage);

    // A transition takes this whole time.
    CMTimeRange timeRange() const override { return timeRange_; }
    // Without a transition, the first one with a picture is shown alone.
    const std::vector<Layer>& layers() const { return layers_; }
    const std::optional<Transition>& transition() const { return transition_; }
    // Fills the page behind the clips.
    const Ref<CGImage>& backgroundImage() const { return backgroundImage_; }

    std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override;

private:
    const CMTimeRange timeRange_;
    const std::vector<Layer> layers_;
    const std::optional<Transition> transition_;
    const Ref<CGImage> backgroundImage_;
};
