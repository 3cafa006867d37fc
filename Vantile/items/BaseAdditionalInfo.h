#pragma once

#include "Vantile/items/AnimationEffect.h"
#include "gradients/Gradient.h"
#include "platform/foundation/CMTime.h"
#include "platform/foundation/Published.h"
#include "platform/graphics/Geometry.h"

#include <optional>
#include <vector>

class CAAnimationGroup;
class CAKeyframeAnimation;
class CALayer;
class Coder;
class Sticker;

// What has no picture to be measured by - depth, glass, drawings, the effects of folders - is measured by a page of
// this width, so that it looks the same in every window and in exports.
constexpr double usualPageWidth = 374;

// The settings that elements and groups have in common: opacity, shadow, corners, mask, the time during which they are
// seen, and how they move.
//
// Flags that end in "IsEnabled" follow the values that they are about, whoever writes those. Views may switch them,
// too.
class BaseAdditionalInfo : public ObservableObject {
public:
    Published<double> alpha = 1;

    Published<bool> shadowEnabled = false;
    Published<Gradient> shadowColor = Gradient(UIColor::clear());
    Published<double> shadowOpacity = 0.75;
    static constexpr CGSize usualShadowOffset{10, 10};
    static constexpr double usualShadowRadius = 5;
    Published<CGSize> shadowOffset = usualShadowOffset;
    Published<double> shadowRadius = usualShadowRadius;
    // Nobody has made one yet: its measures are those with which all elements begin, whatever they show.
    bool hasNewShadow() const;

    Published<bool> isRounded = false;
    Published<double> cornerRadius = 0; // in parts of the shorter side

    // A sticker in whose shape the element is seen.
    Published<Ref<Sticker>> mask;
    Published<CATransform3D> maskTransform;
    Published<bool> maskIsInverted = false;
    Published<bool> maskIsHidden = false;

    // When it is seen on the page; always, unless initialized.
    bool timeInitialized = false;
    Published<CMTime> startTime = CMTime::zero;
    Published<CMTime> endTime = CMTime::zero;
    // The start as it is seen. A page is at its first millisecond when it opens: what is added then is there from 0 on.
    CMTime shownFrom() const;
    // The second part of something that moves all the time, such as a GIF, goes on where the first one ends: so many
    // seconds have been played before its start.
    Published<std::optional<double>> playedBefore;
    // The second of the page at which the movement begins.
    double movesFrom() const { return startTime->seconds() - playedBefore.get().value_or(0); }

    // Durations are seconds.
    Published<AnimationEffect> animationIn = AnimationEffect::none;
    Published<double> animationInDuration = 0.5;
    Published<AnimationEffect> animationOut = AnimationEffect::none;
    Published<double> animationOutDuration = 0.5;
    Published<AnimationEffect> animationLoop = AnimationEffect::none;
    // In seconds: when it has come, when it begins to go, and the moment next to `time` at which it is in its place.
    double arrival() const;
    double departure() const;
    double restingTime(double time) const;

    Published<bool> maskIsEnabled = false;
    Published<bool> alphaIsEnabled = false;
    Published<bool> roundingIsEnabled = false;
    Published<bool> animationIsEnabled = false;

    // Takes over everything. Both then share one mask.
    void copySettings(const BaseAdditionalInfo& other);
    // Takes over the look: neither the mask nor the times.
    void copyStyle(const BaseAdditionalInfo& other);

    // The animations one after the other in five minutes that begin with the page. Gated, they hide the element before
    // its start and after its end.
    Ref<CAAnimationGroup> makeAnimationGroup(const std::vector<Ref<CAAnimation>>& animations, bool gated) const;
    // Without a time of its own the element gets an animation that changes nothing.
    Ref<CAKeyframeAnimation> startTimeOpacityAnimation() const;
    Ref<CAKeyframeAnimation> endTimeOpacityAnimation() const;

    // For the layers of a film, whose second 0 is that of the page. `frame` is that of the layer in itself.
    void addExportAnimations(CALayer& layer, const CGRect& frame) const;
    // Shows the layer from its start to its end only.
    void addExportOpacityGate(CALayer& layer) const;

    // For logs.
    virtual QString description() const;
    // Subclasses code their own members first, into the same object.
    virtual void fields(Coder& c);

    // While one lives, elements and their settings made on this thread are only there to be stored: their flags follow
    // nothing, which saves most of the work of making them.
    class OnlyStored {
    public:
        OnlyStored() { ++count; }
        ~OnlyStored() { --count; }
        OnlyStored(const OnlyStored&) = delete;
        static bool isSo() { return count > 0; }

    private:
        inline static thread_local int count = 0;
    };

protected:
    BaseAdditionalInfo();

private:
    void updateAnimationIsEnabled();
};
