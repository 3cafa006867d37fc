/*
 * Follows one end of a clip while it is dragged. The constructor keeps the first start, length and
 * overlay times, and moveTo reckons from these instead of from the last position. The first real
 * change opens a long undo step; the destructor ends it, or has it abandoned if the clip is back
 * where it began.
 */
#include "Vantile/document/ClipTrim.h"

#include "PellamFoundation/media/Assets.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/OverlayTimes.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/model/ClipTiming.h"
#include "platform/foundation/UndoManager.h"
#include "platform/media/AVAsset.h"

#include <algorithm>
#include <cmath>
#include <utility>

ClipTrim::ClipTrim(const Ref<EditorModel>& page, int clip, bool isStart)
    : clip(clip)
    , isStart(isStart)
    , page(page)
    , item(page->videoClips.at(std::size_t(clip)))
    , before(page->makeOverlayTimesSnapshot())
    , start(trimStart(*item).seconds())
    , duration(item->trimmedDuration().seconds()) {}

ClipTrim::~ClipTrim() {
    // Whoever has put the end back has changed nothing.
    if (isAt(start, duration)) cancel();
    if (step && page->undoManager) page->undoManager->endLongStep();
}

void ClipTrim::cancel() {
    if (std::exchange(step, std::nullopt) && page->undoManager) page->undoManager->abandonLongStep();
}

bool ClipTrim::isGone() const {
    return clip >= int(page->videoClips.size()) || page->videoClips[std::size_t(clip)] != item;
}

bool ClipTrim::isAt(double nextStart, double next) const {
    constexpr double noticeable = 0.001;
    return std::abs(next - item->trimmedDuration().seconds()) < noticeable &&
           std::abs(nextStart - trimStart(*item).seconds()) < noticeable;
}

void ClipTrim::moveTo(double way) {
    if (isGone()) return;
    constexpr double shortest = 0.1, longest = 300;
    // Seconds of the page become seconds of the film: with a factor of 0.5, dragging by 2 takes 4
    // from the film.
    const double factor = clipTimeFactor(*item), taken = way / factor;
    const double whole = item->asset() ? videoDuration(*item->asset()).seconds() : start + duration;
    const double least = std::min(shortest / factor, duration);
    double nextStart = start, next = duration + taken;
    if (isStart) {
        // A photo looks the same everywhere: only its length counts.
        const double first = item->isPhoto ? start + duration - whole : 0;
        nextStart = std::clamp(start + taken, std::max(first, start + duration - longest), start + duration - least);
        next = start + duration - nextStart;
        // With start 0, duration 3, whole 10 and factor 1, dragging the left end by -5 gives a
        // nextStart of -5 and a length of 8. The length is kept and the start goes back to 0.
        if (item->isPhoto) nextStart = start;
    }
    // The outer max keeps the upper bound from falling below the lower one, which std::clamp does
    // not allow.
    next = std::clamp(next, least, std::max(std::min(whole - nextStart, longest), least));
    if (isAt(nextStart, next)) return;
    if (const auto& undo = page->undoManager; undo && step != undo->currentStep()) {
        undo->beginLongStep();
        step = undo->currentStep();
        // Has to come before the clip is changed, so that undo leads back to the former values.
        page->registerClipsUndo();
    }
    // The overlays go back to their first times before each retiming; otherwise the shifts of many
    // small moves would add up.
    page->restoreOverlayTimes(before);
    item->trimStartSeconds = nextStart;
    item->trimDurationSeconds = next;
    retimeOverlays(*page, before.bounds, clipBounds(*page));
    page->clipsDidChange();
}
