#include "Vantile/document/EditorModel.h"
#include "Vantile/document/OverlayTimes.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/UndoManager.h"

bool EditorModel::Transition::operator==(const Transition& other) const {
    return type == other.type && (type == ClipTransitionType::none || duration == other.duration);
}

std::optional<EditorModel::Transition> EditorModel::transition(int afterClip) const {
    if (afterClip < 0 || afterClip + 1 >= int(videoClips.size())) return std::nullopt;
    const VideoItem& clip = *videoClips[std::size_t(afterClip)];
    return Transition{clip.transitionAfter, clip.transitionAfterDuration};
}

void EditorModel::setTransition(ClipTransitionType type, double duration, int afterClip) {
    if (afterClip < 0 || afterClip >= int(videoClips.size())) return;
    VideoItem& clip = *videoClips[std::size_t(afterClip)];
    if (Transition{type, duration} == Transition{clip.transitionAfter, clip.transitionAfterDuration}) return;
    if (transitionBaseline) restoreOverlayTimes(*transitionBaseline);
    const ClipBounds before = transitionBaseline ? transitionBaseline->bounds : clipBounds(*this);
    clip.transitionAfter = type;
    clip.transitionAfterDuration = duration;
    retimeOverlays(*this, before, clipBounds(*this));
    clipsDidChange();
}

void EditorModel::commitTransition(int afterClip, ClipTransitionType previousType, double previousDuration) {
    const std::optional<OverlayTimesSnapshot> baseline = std::exchange(transitionBaseline, std::nullopt);
    if (afterClip < 0 || afterClip >= int(videoClips.size())) return;
    const VideoItem& clip = *videoClips[std::size_t(afterClip)];
    const Transition now{clip.transitionAfter, clip.transitionAfterDuration};
    if (now == Transition{previousType, previousDuration}) return;
    if (undoManager) {
        undoManager->registerUndo(this,
                                  [=, times = baseline ? *baseline : makeOverlayTimesSnapshot()](EditorModel& page) {
                                      page.revertTransition(afterClip, previousType, times, previousDuration);
                                  });
    }
    isModified.send(true);
}

void EditorModel::revertTransition(int afterClip, ClipTransitionType type, const OverlayTimesSnapshot& snapshot,
                                   double duration) {
    if (afterClip < 0 || afterClip >= int(videoClips.size())) return;
    VideoItem& clip = *videoClips[std::size_t(afterClip)];
    if (undoManager) {
        undoManager->registerUndo(this, [afterClip, type = clip.transitionAfter, times = makeOverlayTimesSnapshot(),
                                         duration = clip.transitionAfterDuration](EditorModel& page) {
            page.revertTransition(afterClip, type, times, duration);
        });
    }
    clip.transitionAfter = type;
    clip.transitionAfterDuration = duration;
    restoreOverlayTimes(snapshot);
    reportClips();
}
