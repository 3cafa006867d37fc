#pragma once

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/UndoManager.h"
#include "tests/media/Clips.h"

#include <initializer_list>
#include <random>

class SubtitleSegment;

using Times = std::pair<double, double>;

// A part of a film with 30 numbered pictures a second.
Ref<VideoItem> newClip(double seconds, bool isTall = false);
// The background becomes a film.
void setFirstClip(EditorModel& page, const Ref<VideoItem>& clip);

// A page with clips of these lengths.
class ClipPage {
public:
    explicit ClipPage(std::initializer_list<double> seconds);

    EditorModel* operator->() const { return page.get(); }
    EditorModel& operator*() const { return *page; }
    VideoItem& clip(int index) const { return *page->videoClips.at(std::size_t(index)); }

    Ref<EditorPreviewModel> addOverlay(double start, double end) const;
    Ref<SubtitleSegment> addSubtitle(double start, double end) const;
    // Of all elements but the subtitles, and of the segments, in their order.
    std::vector<Times> overlays() const;
    std::vector<Times> segments() const;
    double duration() const { return page->pageDuration().seconds(); }

    const Ref<EditorModel> page = make<EditorModel>();
};

Times timesOf(const EditorPreviewModel& model);
// Does something to the clips, or brings the first one, and says what.
QString editClips(EditorModel& page, std::mt19937& random);

// For fixtures: what was done so far cannot be taken back.
void forgetUndo(EditorModel& page);

inline CMTime at(double seconds) {
    return CMTime::fromSeconds(seconds, 1000);
}
