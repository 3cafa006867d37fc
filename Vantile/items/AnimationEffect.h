#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/RawValue.h"

class CAAnimation;
struct CGRect;

// How an element enters, leaves, or moves while it stays. The digits of a scale name the corner that stands still.
enum class AnimationEffect : unsigned char {
    none,
    fadeIn,
    fadeOut,
    slideLeftIn,
    slideLeftOut,
    slideRightIn,
    slideRightOut,
    slideDownIn,
    slideDownOut,
    slideUpIn,
    slideUpOut,
    scaleCenterUp,
    scaleCenterDown,
    scale00Up,
    scale00Down,
    scale01Up,
    scale01Down,
    scale10Up,
    scale10Down,
    scale11Up,
    scale11Down,
    rotateHorizontalIn,
    rotateHorizontalOut,
    rotateVerticalIn,
    rotateVerticalOut,
    rotateZIn,
    rotateZOut,
    fade,
    blink,
    beat,
    vibration,
    spin,
    ping,
    shake,
    heartbeat,
    bounce,
    glow,
    stretchs,
    neonGlow,
};
constexpr auto rawTexts(AnimationEffect) {
    return std::array{"none",
                      "fadeIn",
                      "fadeOut",
                      "slideLeftIn",
                      "slideLeftOut",
                      "slideRightIn",
                      "slideRightOut",
                      "slideDownIn",
                      "slideDownOut",
                      "slideUpIn",
                      "slideUpOut",
                      "scaleCenterUp",
                      "scaleCenterDown",
                      "scale00Up",
                      "scale00Down",
                      "scale01Up",
                      "scale01Down",
                      "scale10Up",
                      "scale10Down",
                      "scale11Up",
                      "scale11Down",
                      "rotateHorizontalIn",
                      "rotateHorizontalOut",
                      "rotateVerticalIn",
                      "rotateVerticalOut",
                      "rotateZIn",
                      "rotateZOut",
                      "fade",
                      "blink",
                      "beat",
                      "vibration",
                      "spin",
                      "ping",
                      "shake",
                      "heartbeat",
                      "bounce",
                      "glow",
                      "stretchs",
                      "neonGlow"};
}

// What a person can choose, in the order of the pickers.
inline constexpr std::array inEffects{
    AnimationEffect::none,
    AnimationEffect::fadeIn,
    AnimationEffect::slideLeftIn,
    AnimationEffect::slideRightIn,
    AnimationEffect::slideUpIn,
    AnimationEffect::slideDownIn,
    AnimationEffect::scaleCenterUp,
    AnimationEffect::scale00Up,
    AnimationEffect::scale01Up,
    AnimationEffect::scale10Up,
    AnimationEffect::scale11Up,
    AnimationEffect::rotateHorizontalIn,
    AnimationEffect::rotateVerticalIn,
    AnimationEffect::rotateZIn,
    AnimationEffect::rotateZOut,
};
inline constexpr std::array outEffects{
    AnimationEffect::none,
    AnimationEffect::fadeOut,
    AnimationEffect::slideLeftOut,
    AnimationEffect::slideRightOut,
    AnimationEffect::slideUpOut,
    AnimationEffect::slideDownOut,
    AnimationEffect::scaleCenterDown,
    AnimationEffect::scale00Down,
    AnimationEffect::scale01Down,
    AnimationEffect::scale10Down,
    AnimationEffect::scale11Down,
    AnimationEffect::rotateHorizontalOut,
    AnimationEffect::rotateVerticalOut,
    AnimationEffect::rotateZOut,
    AnimationEffect::rotateZIn,
};
inline constexpr std::array loopEffects{
    AnimationEffect::none,   AnimationEffect::blink, AnimationEffect::beat,     AnimationEffect::vibration,
    AnimationEffect::spin,   AnimationEffect::ping,  AnimationEffect::shake,    AnimationEffect::heartbeat,
    AnimationEffect::bounce, AnimationEffect::glow,  AnimationEffect::stretchs, AnimationEffect::neonGlow,
};

// One run of a second for a layer with these bounds: a CABasicAnimation, or for the loops a CAAnimationGroup whose
// parts repeat for ever. The caller sets when it begins and how long it takes.
Ref<CAAnimation> makeAnimation(AnimationEffect effect, const CGRect& bounds);

// Of what moves all the time, in seconds: how long a round takes, and when in it the thing is seen as it stands.
// Without a length it always is.
struct LoopRound {
    double length = 0;
    double calm = 0;
};
LoopRound loopRound(AnimationEffect loop);
