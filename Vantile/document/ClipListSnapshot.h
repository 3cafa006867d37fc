#pragma once

#include "Vantile/document/OverlayTimesSnapshot.h"
#include "Vantile/video/model/SpeedCurvePoint.h"
#include "platform/graphics/Geometry.h"

class VideoItem;
enum class ClipTransitionType;

// What an edit can change of a clip.
struct ClipEditState {
    explicit ClipEditState(const Ref<VideoItem>& clip);
    void restore() const;

    Ref<VideoItem> clip;
    std::optional<double> trimStartSeconds;
    std::optional<double> trimDurationSeconds;
    ClipTransitionType transitionAfter;
    double transitionAfterDuration;
    std::optional<CGRect> placementNormFrame;
    std::optional<CATransform3D> placementTransform;
    double speed;
    bool keepPitch;
    std::optional<std::vector<SpeedCurvePoint>> speedCurve;
    std::optional<QString> speedCurvePresetID;
};

// The clips of a page, the times of all that lies over them, and the shape that the page had from its film.
struct ClipListSnapshot {
    std::vector<ClipEditState> clips;
    OverlayTimesSnapshot times;
    double originalRatio = 1;
};
