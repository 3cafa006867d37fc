#include "Vantile/subtitles/model/SubtitlesRow.h"

#include "platform/foundation/UUID.h"

SubtitlesRow::SubtitlesRow(std::vector<Ref<SubtitleSegment>> segments, double startTimestamp, double endTimestamp,
                           SubtitleSegmentBreakMode breakMode, bool supersize)
    : id(uuidString())
    , segments(std::move(segments))
    , startTimestamp(startTimestamp)
    , endTimestamp(endTimestamp)
    , breakMode(breakMode)
    , supersize(supersize) {}

SubtitlesPage::SubtitlesPage(std::vector<Ref<SubtitlesRow>> subtitleRows)
    : id(uuidString())
    , subtitleRows(std::move(subtitleRows)) {}

std::vector<Ref<SubtitlesPage>> makeSubtitlesPages(const std::vector<Ref<SubtitlesRow>>& rows, int maxRows) {
    std::vector<Ref<SubtitlesPage>> pages;
    std::vector<Ref<SubtitlesRow>> current;
    const auto finishPage = [&] { pages.push_back(make<SubtitlesPage>(std::exchange(current, {}))); };

    for (const auto& row : rows) {
        const bool beginsPage = row->breakMode == SubtitleSegmentBreakMode::breakPage && maxRows != unlimitedRows;
        if (!current.empty() && (beginsPage || std::cmp_greater_equal(current.size(), maxRows))) finishPage();
        current.push_back(row);
    }
    if (!current.empty()) finishPage();
    return pages;
}
