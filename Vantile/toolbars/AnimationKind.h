#pragma once

#include "Vantile/items/AnimationEffect.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/toolbars/AnimationPreview.h"

#include <span>

class PreviewView;
class UIImage;

// Entrances, exits, and what an element does in between.
struct AnimationKind {
    const char* title; // and the name of its icon
    std::span<const AnimationEffect> effects;
    Published<AnimationEffect> BaseAdditionalInfo::* effect;
    Published<double> BaseAdditionalInfo::* duration; // loops have none
    AnimationPreview::Part part;
};
// Captions are there as long as the film: nobody would see them come or go.
std::span<const AnimationKind> animationKinds(const PreviewView& view);

inline constexpr double longestAnimation = 3;

// In the person's language.
QString title(AnimationEffect effect);
// What moves in samples. What has no picture of its own, such as a group, is a star.
Ref<UIImage> animationSample(const PreviewView& view);
