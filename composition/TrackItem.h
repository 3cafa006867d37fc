#pragma once

#include "composition/AudioConfiguration.h"
#include "composition/Providers.h"
#include "composition/Resource.h"
#include "composition/VideoConfiguration.h"

#include <QString>

using namespace Qt::StringLiterals;

class AVAssetImageGenerator;
class AVPlayerItem;

// A film, a sound or a picture on a Timeline: where it comes from, when it plays, how it looks and sounds.
class TrackItem : public Object, public TransitionableVideoProvider, public TransitionableAudioProvider {
public:
    explicit TrackItem(const Ref<Resource>& resource);

    QString identifier;
    Ref<Resource> resource;
    Ref<VideoConfiguration> videoConfiguration = make<VideoConfiguration>();
    Ref<AudioConfiguration> audioConfiguration = make<AudioConfiguration>();
    // For whoever looks for it. Copies have none.
    QString tag = u"nil"_s;

    // The duration of the resource, which plays faster or slower when it is set.
    CMTime duration() const override { return resource->scaledDuration(); }
    void setDuration(CMTime duration) { resource->setScaledDuration(duration); }

    virtual Ref<TrackItem> copy() const { return withOwnParts(make<TrackItem>(*this)); }
    QString description() const;

    int numberOfVideoTracks() const override;
    Ref<AVMutableCompositionTrack> videoCompositionTrack(AVMutableComposition& composition, int index,
                                                         CMPersistentTrackID preferredTrackID) override;
    Ref<CIImage> applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) override;
    double sourceScale(CGSize renderSize) const override;
    bool isReadInOrder() const override { return resource->isReadInOrder(); }

    int numberOfAudioTracks() const override;
    Ref<AVMutableCompositionTrack> audioCompositionTrack(AVMutableComposition& composition, int index,
                                                         CMPersistentTrackID preferredTrackID) override;
    void configureAudioMix(AVMutableAudioMixInputParameters& parameters) override;

    // The pieces of the film, one after the other, and how long each plays.
    struct Pace {
        CMTime length, scaled;
    };
    virtual std::vector<Pace> paces(AVMediaType type) const;

protected:
    // For copies, which share resource and configurations at first.
    static Ref<TrackItem> withOwnParts(const Ref<TrackItem>& copy);
};

// Begins slowly and gets faster. The factors say how much longer its pictures are seen.
class SlowMotionRampTrackItem final : public TrackItem {
public:
    using TrackItem::TrackItem;

    double startSpeedFactor = 2;
    double endSpeedFactor = 0.5;

    Ref<TrackItem> copy() const override;
    CMTime duration() const override;
    std::vector<Pace> paces(AVMediaType type) const override;
};

// How the pictures of each clip on a track lie, by the time at which it plays.
QString positionKey(const CMTimeRange& timeRange);
