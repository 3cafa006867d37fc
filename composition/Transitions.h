#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"

#include <QString>

using namespace Qt::StringLiterals;

class AVMutableAudioMixInputParameters;
class CIImage;

// How a clip gives way to the next. The two overlap by the duration.
class VideoTransition : public Object {
public:
    explicit VideoTransition(CMTime duration)
        : duration(duration) {}

    QString identifier() const { return u"OrvaneComposition."_s + className(); }
    CMTime duration;

    // The foreground is the clip that begins, the background the one that ends. `tween` goes from 0 to 1.
    virtual Ref<CIImage> renderImage(const Ref<CIImage>& foreground, const Ref<CIImage>& background, double tween,
                                     CGSize renderSize) const = 0;
};

// The new clip hides the old one at once.
struct NoneTransition : VideoTransition {
    using VideoTransition::VideoTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>&, const Ref<CIImage>&, double, CGSize) const override;
};

struct CrossDissolveTransition final : NoneTransition {
    using NoneTransition::NoneTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>&, const Ref<CIImage>&, double, CGSize) const override;
};

// Behind a soft edge as wide as the picture.
struct SwipeTransition final : NoneTransition {
    using NoneTransition::NoneTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>&, const Ref<CIImage>&, double, CGSize) const override;
};

// To the right.
struct PushTransition final : NoneTransition {
    using NoneTransition::NoneTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>&, const Ref<CIImage>&, double, CGSize) const override;
};

// Upwards; the new clip swells on its way.
struct BoundingUpTransition final : NoneTransition {
    using NoneTransition::NoneTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>&, const Ref<CIImage>&, double, CGSize) const override;
};

// By way of the background.
struct FadeTransition final : NoneTransition {
    using NoneTransition::NoneTransition;
    Ref<CIImage> renderImage(const Ref<CIImage>&, const Ref<CIImage>&, double, CGSize) const override;
};

class AudioTransition : public Object {
public:
    explicit AudioTransition(CMTime duration)
        : duration(duration) {}

    QString identifier() const { return u"OrvaneComposition."_s + className(); }
    CMTime duration;

    // To the track of the clip that ends or begins, which is heard during the time range.
    virtual void applyOutgoing(AVMutableAudioMixInputParameters& parameters, const CMTimeRange& timeRange) const = 0;
    virtual void applyIncoming(AVMutableAudioMixInputParameters& parameters, const CMTimeRange& timeRange) const = 0;
};

struct FadeInOutAudioTransition final : AudioTransition {
    using AudioTransition::AudioTransition;
    void applyOutgoing(AVMutableAudioMixInputParameters& parameters, const CMTimeRange& timeRange) const override;
    void applyIncoming(AVMutableAudioMixInputParameters& parameters, const CMTimeRange& timeRange) const override;
};
