#pragma once

#include "Vantile/subtitles/model/SubtitleSegment.h"

#include <compare>
#include <limits>

// Segments that are shown side by side.
class SubtitlesRow : public Object {
public:
    SubtitlesRow(std::vector<Ref<SubtitleSegment>> segments, double startTimestamp, double endTimestamp,
                 SubtitleSegmentBreakMode breakMode = SubtitleSegmentBreakMode::auto_, bool supersize = false);

    const QString id;
    const std::vector<Ref<SubtitleSegment>> segments;
    const double startTimestamp;
    const double endTimestamp;
    const SubtitleSegmentBreakMode breakMode; // what began the row
    const bool supersize;
};

// While one clip goes and the next one comes, both may speak. What they say would be read on top of each other: so the
// next rows wait until halfway, and no row is there too short to be read.
std::vector<Ref<SubtitlesRow>> takingTurns(const std::vector<Ref<SubtitlesRow>>& rows);

// Rows that are shown together.
class SubtitlesPage : public Object {
public:
    explicit SubtitlesPage(std::vector<Ref<SubtitlesRow>> subtitleRows);

    const QString id;
    const std::vector<Ref<SubtitlesRow>> subtitleRows;
};

constexpr int unlimitedRows = std::numeric_limits<int>::max();

std::vector<Ref<SubtitlesPage>> makeSubtitlesPages(const std::vector<Ref<SubtitlesRow>>& rows, int maxRows);

// By what the picture of a word is found again.
struct SubtitlesTextCache {
    QString text;
    bool empasized = false;

    std::strong_ordering operator<=>(const SubtitlesTextCache&) const = default;
};
