#pragma once

#include "Vantile/subtitles/pictures/SubtitleLayer.h"

#include <map>

class EditorPreviewModel;
class Subtitles;

// The subtitles of an element, in a box of the size `subtitlesBox`: a layer for each page, in it one for each row, and
// in these one for each word. It lives in the time of the page of the film, whatever that of the element around it.
class SubtitlesContent final : public CALayer {
public:
    SubtitlesContent();

    // Shows the element as it is now. Words that stayed the same keep their layers.
    void rebuild(EditorPreviewModel& element);
    // Call when only colours or places have changed, not words or rows.
    void relayout(EditorPreviewModel& element);

    // Until the next rebuild, which takes both from the style.
    void setTint(const Gradient& tint);
    void setGlassiness(const Ref<GlassinessInfo>& info);

private:
    void updateWords(EditorPreviewModel& element, const Subtitles& subtitles);

    // By the ids of their segments.
    std::map<QString, Ref<SubtitleLayer>> subtitleLayers;
};
