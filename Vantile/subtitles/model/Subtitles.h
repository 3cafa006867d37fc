#pragma once

#include "Vantile/subtitles/model/SubtitleSegment.h"
#include "platform/foundation/NSRange.h"
#include "platform/graphics/Geometry.h"

#include <optional>

class SubtitlesRow;
class SubtitleStyleInfo;

// What is spoken in a page's video: timed words in their order, and the style in which they are shown.
class Subtitles : public ObservableObject {
public:
    Subtitles() = default; // to be read into
    // In the first of the person's styles.
    Subtitles(std::vector<Ref<SubtitleSegment>> segments, double videoDuration);
    // Other words for the same video, in a copy of its style.
    Subtitles(std::vector<Ref<SubtitleSegment>> segments, const Subtitles& copying);

    Ref<Subtitles> copy() const;
    void fields(Coder& c);

    // Works out where rows and pages begin. To be called after every change of texts, times, choices of breaks, sizes
    // and emphasis.
    void resolveBreakModes();
    // For words with the marks of a written text: a sentence begins a page, and a part of it may begin a row.
    void breakBySense();
    // A sentence that was written in one go becomes rows that follow each other. False if it is short enough.
    bool breakIntoRows(const Ref<SubtitleSegment>& sentence);
    // Of a word that was heard wrongly, the line stays together, and what it began begins with the next one.
    void remove(const SubtitleSegment& word);

    std::vector<Ref<SubtitlesRow>> rows() const;
    std::vector<Ref<SubtitlesRow>> rowsPerSegment() const;
    std::vector<Ref<SubtitlesRow>> singleRow() const;

    // Places in the text that all segments make, with one character between each two.
    struct Place {
        Ref<SubtitleSegment> segment;
        NSRange range;
    };
    std::optional<Place> segmentAtUTF16Offset(qsizetype offset) const;
    std::optional<NSRange> utf16Range(const SubtitleSegment& segment) const;

    // The one that is being spoken, or was last; none before the first and during the last.
    Ref<SubtitleSegment> segmentBefore(double time) const;

    // Two rows of the largest letters take so much of their element's height.
    static constexpr double heightOfRows = 0.72;
    // `alignment`: 0 left, 1 centre, 2 right.
    CGPoint rowAnchorPoint(int alignment) const;

    bool final = true; // whether the recogniser was done with every word
    std::vector<Ref<SubtitleSegment>> segments;
    double videoDuration = 0;
    Published<Ref<SubtitleStyleInfo>> style;
};
