#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/OverlayTimes.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/UndoManager.h"

std::optional<EditorModel::Transition> EditorModel::transition(int afterClip) const {
    if (afterClip < 0 || afterClip + 1 >= int(videoClips.size())) return std::nullopt;
    const VideoItem& clip = *videoClips[std::size_t(afterClip)];
    return Transition{clip.transitionAfter, clip.transitionAfterDuration};
}

void EditorModel::setTransition(ClipTransitionType type, double duration, int afterClip) {
    if (afterClip < 0 || afterClip >= int(videoClips.size())) return;
    VideoItem& clip = *videoClips[std::size_t(afterClip)];
    if (type == clip.transitionAfter && duration == clip.transitionAfterDuration) return;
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
    if (clip.transitionAfter == previousType && clip.transitionAfterDuration == previousDuration) return;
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

OverlayTimesSnapshot EditorModel::makeOverlayTimesSnapshot() const {
    OverlayTimesSnapshot snapshot;
    const auto add = [&](const Ref<EditorPreviewModel>& model) {
        const ItemAdditionalInfo& info = *model->additionalInfo.get();
        snapshot.overlay.push_back({model->id, info.startTime, info.endTime, info.timeInitialized});
    };
    for (const Ref<EditorPreviewModel>& model : previewModels.get())
        add(model);
    for (const Ref<EditorPreviewModel>& layer : {backdropModel.get(), backgroundModel.get()}) {
        if (layer) add(layer);
    }
    if (const Ref<EditorPreviewModel> model = subtitlesModel()) {
        const Subtitles& subtitles = *model->additionalInfo->subtitles.get();
        for (const Ref<SubtitleSegment>& segment : subtitles.segments)
            snapshot.segments.push_back(segment->copy());
        snapshot.videoDuration = subtitles.videoDuration;
    }
    snapshot.bounds = clipBounds(*this);
    return snapshot;
}

void EditorModel::restoreOverlayTimes(const OverlayTimesSnapshot& snapshot) {
    std::vector<Ref<EditorPreviewModel>> models = previewModels;
    for (const Ref<EditorPreviewModel>& layer : {backdropModel.get(), backgroundModel.get()}) {
        if (layer) models.push_back(layer);
    }
    for (const OverlayTimesSnapshot::Overlay& times : snapshot.overlay) {
        const auto model =
            std::find_if(models.begin(), models.end(), [&](const auto& each) { return each->id == times.id; });
        if (model == models.end()) continue;
        (*model)->changeUnrecorded([&] {
            ItemAdditionalInfo& info = *(*model)->additionalInfo.get();
            info.timeInitialized = times.timeInitialized;
            info.startTime = times.start;
            info.endTime = times.end;
        });
    }
    const Ref<EditorPreviewModel> model = subtitlesModel();
    if (!model || !snapshot.videoDuration) return;
    const Ref<Subtitles> subtitles = model->additionalInfo->subtitles;
    subtitles->segments.clear();
    for (const Ref<SubtitleSegment>& segment : snapshot.segments)
        subtitles->segments.push_back(segment->copy());
    subtitles->videoDuration = *snapshot.videoDuration;
    subtitles->resolveBreakModes();
    model->changeUnrecorded([&] { model->additionalInfo->subtitles = subtitles; });
}
