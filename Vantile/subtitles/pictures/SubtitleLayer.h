#pragma once

#include "gradients/Gradient.h"
#include "platform/layers/CAGradientLayer.h"

#include <optional>

class GlassinessInfo;
class UIBackdropView;
class UIImage;

struct SubtitleLayerAnimation {
    Ref<CAAnimation> baseAnimation;
    Ref<CAAnimation> backgroundAnimation;
    Ref<CAAnimation> contentAnimation;
    Ref<CAAnimation> overlayAnimation;
    Ref<CAAnimation> shadowAnimation;
};

// A word of subtitles: its picture, coloured by a gradient that runs over it while the word is spoken.
//
//     background
//     shadow
//         content   the picture, or glass in its shape
//             overlay
class SubtitleLayer final : public CALayer {
public:
    explicit SubtitleLayer(const Ref<UIImage>& image, bool isRightToLeft = false);
    ~SubtitleLayer() override;

    void setFrame(const CGRect& frame) override;
    // How the colours of the overlay mix with the picture.
    void setTint(const std::optional<Gradient>& tint);
    void setGlassiness(const Ref<GlassinessInfo>& info);
    // In place of all that ran before. What is missing stands still.
    void apply(const SubtitleLayerAnimation& animation);

    const Ref<UIImage> image;
    const Ref<CALayer> backgroundLayer = make<CALayer>();
    const Ref<CALayer> shadowLayer = make<CALayer>();
    const Ref<CAGradientLayer> segmentOverlayLayer = make<CAGradientLayer>();
    const Ref<UIBackdropView> backdropView;
    const Ref<CALayer> segmentLayerContent; // its layer

private:
    const Ref<CALayer> segmentLayerMask = make<CALayer>();
    std::optional<Gradient> tintColor;
    bool blurEnabled = false;
};
