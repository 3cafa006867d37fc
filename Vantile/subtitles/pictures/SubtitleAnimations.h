#pragma once

#include "Vantile/subtitles/pictures/SubtitleLayer.h"
#include "Vantile/subtitles/pictures/SubtitleRowLayer.h"

#include <map>

class EditorPreviewModel;
class Subtitles;

// How subtitles move, by the ids of pages, rows and words. All of it runs in the time of the film, from its beginning:
// so a layer looks right at any time at which it is drawn.
struct SubtitleAnimations {
    std::map<QString, Ref<CAAnimation>> pages;
    std::map<QString, SubtitleRowAnimation> rows;
    std::map<QString, SubtitleLayerAnimation> segments;
};

// In the effect and the colours of their style. The words of the element must be laid out.
SubtitleAnimations subtitleAnimations(EditorPreviewModel& element, const Subtitles& subtitles);
