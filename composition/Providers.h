#pragma once

#include "platform/foundation/CMTime.h"
#include "platform/foundation/Object.h"
#include "platform/graphics/Geometry.h"
#include "platform/media/AVMediaType.h"

class AVMutableAudioMixInputParameters;
class AVMutableComposition;
class AVMutableCompositionTrack;
class AudioTransition;
class CIImage;
class VideoTransition;

// What stands on a Timeline, as the generator and the compositor see it. Whoever implements one of these is an Object.

class CompositionTimeRangeProvider {
public:
    virtual ~CompositionTimeRangeProvider() = default;

    CMTime startTime = CMTime::zero;
    virtual CMTime duration() const = 0;
    CMTimeRange timeRange() const { return {startTime, duration()}; }
};

// Puts its media into the track of that number, at its own time range, and adds the track where there is none yet.
// Nothing when that is not possible.
class VideoCompositionTrackProvider {
public:
    virtual ~VideoCompositionTrackProvider() = default;

    virtual int numberOfVideoTracks() const = 0;
    virtual Ref<AVMutableCompositionTrack> videoCompositionTrack(AVMutableComposition& composition, int index,
                                                                 CMPersistentTrackID preferredTrackID) = 0;
};

class AudioCompositionTrackProvider {
public:
    virtual ~AudioCompositionTrackProvider() = default;

    virtual int numberOfAudioTracks() const = 0;
    virtual Ref<AVMutableCompositionTrack> audioCompositionTrack(AVMutableComposition& composition, int index,
                                                                 CMPersistentTrackID preferredTrackID) = 0;
};

class AudioMixProvider {
public:
    virtual ~AudioMixProvider() = default;

    // Adds how loud its part of the track is.
    virtual void configureAudioMix(AVMutableAudioMixInputParameters& parameters) = 0;
};

// Several threads may ask for pictures at once.
class VideoCompositionProvider {
public:
    virtual ~VideoCompositionProvider() = default;

    // What is seen at a time of the film: made of the upright frame of its track, or of all that lies below.
    virtual Ref<CIImage> applyEffect(const Ref<CIImage>& source, CMTime time, CGSize renderSize) = 0;
    // How large a pixel of its track becomes: of a film that is shown small, fewer are read.
    virtual double sourceScale(CGSize /*renderSize*/) const { return 1; }
    // Whether it reads from films that play on, and wants to be asked by one thread, in order.
    virtual bool isReadInOrder() const { return false; }
};

class VideoProvider : public virtual CompositionTimeRangeProvider,
                      public VideoCompositionProvider,
                      public VideoCompositionTrackProvider {};

class AudioProvider : public virtual CompositionTimeRangeProvider,
                      public AudioCompositionTrackProvider,
                      public AudioMixProvider {};

// The transition leads to the next item of the channel; without one there is a cut.
class TransitionableVideoProvider : public VideoProvider {
public:
    Ref<VideoTransition> videoTransition;
};

class TransitionableAudioProvider : public AudioProvider {
public:
    Ref<AudioTransition> audioTransition;
};

class ImageCompositionProvider : public virtual CompositionTimeRangeProvider, public VideoCompositionProvider {};
