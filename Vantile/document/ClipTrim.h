#pragma once

#include "Vantile/document/OverlayTimesSnapshot.h"

class EditorModel;
class VideoItem;

// An end of a clip in somebody's hand. The page follows at once, and all of it is one step of undo.
class ClipTrim final {
public:
    ClipTrim(const Ref<EditorModel>& page, int clip, bool isStart);
    ~ClipTrim();
    ClipTrim(const ClipTrim&) = delete;

    const int clip;
    const bool isStart;

    // How far the end has gone since the beginning, in seconds of the page: to the right is more. It stops where the
    // film ends, and leaves something to be seen.
    void moveTo(double way);
    // The clip is as long as it was, and there is nothing to take back.
    void cancel();
    // Undo may have taken the clip away meanwhile.
    bool isGone() const;

private:
    // Of the film, in seconds.
    bool isAt(double start, double duration) const;

    const Ref<EditorModel> page;
    const Ref<VideoItem> item;
    const OverlayTimesSnapshot before;
    // In seconds of the film.
    const double start, duration;
    // In which all of it is taken back.
    std::optional<int> step;
};
