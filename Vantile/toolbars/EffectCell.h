#pragma once

#include "platform/ui/UIView.h"

class UIBackdropView;
class UIImage;
class UIImageView;
class ZqAnimatedImageView;
enum class AnimationEffect : unsigned char;

// A sample of an effect in a row of them.
class EffectCell final : public UIView {
public:
    EffectCell();

    // Called by a tap.
    std::function<void()> itemPressed;
    // A picture fills the cell, a sign stands in its middle.
    void setImage(const Ref<UIImage>& image, bool isSign);
    // The picture moves so, again and again.
    void play(AnimationEffect effect, const Ref<UIImage>& image);
    // Plays over the picture.
    void setMovingImage(const Ref<UIImage>& image);
    void layoutSubviews() override;

    // Over the picture, for materials.
    const Ref<UIBackdropView> backdropView;

private:
    // Dark letters stand on a light one.
    void setGround(const Ref<UIImage>& image, bool isSign);

    const Ref<UIImageView> picture;
    Ref<ZqAnimatedImageView> effectImageView;
    std::optional<AnimationEffect> moves;
    CGRect movesIn;
};
