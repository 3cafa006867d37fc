#pragma once

#include "Vantile/subtitles/model/SubtitlesAnimationEffect.h"
#include "platform/graphics/Geometry.h"

#include <QString>

#include <vector>

class EditorPreviewModel;
class Subtitles;

// Pictures and places of the words of an element, which stay in its `subtitlesData`. All places are in a box of this
// size, whatever the size of the element; those of rows are in their page, those of words in their row.
constexpr CGSize subtitlesBox{375, 12500.0 / 111};
// Free on all sides.
constexpr double subtitlesMargin = 15.625;

// To be called after each change of the font or its case: both give the words other pictures.
void clearSubtitleCaches(EditorPreviewModel& element);

// Makes the pictures that are missing. Returns the ids of the segments that say something new.
std::vector<QString> prepareSubtitleImages(EditorPreviewModel& element, const Subtitles& subtitles);
// Puts the words into the rows and pages in which the effect shows them.
void breakSubtitles(EditorPreviewModel& element, const Subtitles& subtitles);
// Gives pages, rows and words their frames, and the element its `rowHeight`.
void layoutSubtitles(EditorPreviewModel& element, SubtitlesAnimationEffect effect);
// Of the layers of pages and words, by the alignment of the text.
CGPoint subtitlesAnchor(const EditorPreviewModel& element, const Subtitles& subtitles);
