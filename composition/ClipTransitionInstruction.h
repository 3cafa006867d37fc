#pragma once

#include "composition/ClipTransitionType.h"
#include "platform/graphics/CGPath.h"
#include "platform/media/AVVideoComposition.h"

#include <functional>
#include <optional>
#include <vector>

class CGImage;
class CIImage;

// One stretch of a page's film: a clip alone, or the overlap of two.
class ClipTransitionInstruction final : public AVVideoCompositionInstruction {
public:
    struct Layer {
        CMPersistentTrackID trackID;
        // From the stored picture to the page.
        CGAffineTransform transform;
        // The stored picture, and what turns it upright.
        CGSize size = {};
        CGAffineTransform upright = {};

        // On the page.
        CGPath shape() const;
    };
    // What filters make of the upright picture of a clip. Any thread.
    using Look = std::function<Ref<CIImage>(const Ref<CIImage>& picture)>;
    struct Transition {
        ClipTransitionType type;
        CMPersistentTrackID fromTrackID;
        CMPersistentTrackID toTrackID;
    };

    ClipTransitionInstruction(const CMTimeRange& timeRange, std::vector<Layer> layers,
                              std::optional<Transition> transition, Ref<CGImage> backgroundImage, Look look = {});

    // A transition takes this whole time.
    CMTimeRange timeRange() const override { return timeRange_; }
    // Without a transition, the first one with a picture is shown alone.
    const std::vector<Layer>& layers() const { return layers_; }
    const std::optional<Transition>& transition() const { return transition_; }
    // Fills the page behind the clips.
    const Ref<CGImage>& backgroundImage() const { return backgroundImage_; }
    // Clips are seen as they are without one.
    const Look& look() const { return look_; }

    std::vector<CMPersistentTrackID> requiredSourceTrackIDs() const override;

private:
    const CMTimeRange timeRange_;
    const std::vector<Layer> layers_;
    const std::optional<Transition> transition_;
    const Ref<CGImage> backgroundImage_;
    const Look look_;
};
