/*
 * Copies the editable values of a clip when it is made, and writes them back into the same clip on
 * restore.
 */
#include "Vantile/document/ClipListSnapshot.h"

#include "Vantile/items/VideoItem.h"

// A value that an edit can change has to stand in the struct, here and in restore alike, or it
// would stay as the edit left it.
ClipEditState::ClipEditState(const Ref<VideoItem>& clip)
    : clip(clip)
    , trimStartSeconds(clip->trimStartSeconds)
    , trimDurationSeconds(clip->trimDurationSeconds)
    , transitionAfter(clip->transitionAfter)
    , transitionAfterDuration(clip->transitionAfterDuration)
    , placementNormFrame(clip->placementNormFrame)
    , placementTransform(clip->placementTransform)
    , speed(clip->speed)
    , keepPitch(clip->keepPitch)
    , speedCurve(clip->speedCurve)
    , speedCurvePresetID(clip->speedCurvePresetID) {}

// Changes the clip and not this state, which can therefore be put back more than once.
void ClipEditState::restore() const {
    clip->trimStartSeconds = trimStartSeconds;
    clip->trimDurationSeconds = trimDurationSeconds;
    clip->transitionAfter = transitionAfter;
    clip->transitionAfterDuration = transitionAfterDuration;
    clip->placementNormFrame = placementNormFrame;
    clip->placementTransform = placementTransform;
    clip->speed = speed;
    clip->keepPitch = keepPitch;
    clip->speedCurve = speedCurve;
    clip->speedCurvePresetID = speedCurvePresetID;
}
