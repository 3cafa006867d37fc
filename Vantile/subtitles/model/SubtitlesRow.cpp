#include "Vantile/subtitles/model/SubtitlesRow.h"

#include "platform/foundation/UUID.h"

#include <algorithm>

SubtitlesRow::SubtitlesRow(std::vector<Ref<SubtitleSegment>> segments, double startTimestamp, double endTimestamp,
                           SubtitleSegmentBreakMode breakMode, bool supersize)
    : id(uuidString())
    , segments(std::move(segments))
    , startTimestamp(startTimestamp)
    , endTimestamp(endTimestamp)
    , breakMode(breakMode)
    , supersize(supersize) {}

std::vector<Ref<SubtitlesRow>> takingTurns(const std::vector<Ref<SubtitlesRow>>& rows) {
    constexpr double noticeable = 0.02, readable = 0.3;
    struct Time {
        double start, end, least;
    };
    std::vector<Time> times;
    for (const auto& row : rows) {
        const double start = row->startTimestamp, end = row->endTimestamp;
        times.push_back({start, end, std::min(end - start, readable)});
    }
    for (std::size_t next = 1; next < rows.size(); ++next) {
        if (times[next].start > times[next - 1].end - noticeable) continue;
        double limit = times[next].start = (times[next].start + times[next - 1].end) / 2;
        for (std::size_t i = next; i > 0 && times[i - 1].end > limit; --i) {
            Time& before = times[i - 1];
            before.end = limit;
            limit = before.start = std::min(before.start, before.end - before.least);
        }
    }
    double limit = 0;
    for (Time& time : times) {
        if (time.start < limit - noticeable) time.start = limit;
        limit = time.end = std::max(time.end, time.start + time.least);
    }
    std::vector<Ref<SubtitlesRow>> turns;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        const SubtitlesRow& row = *rows[i];
        const auto [start, end, least] = times[i];
        const bool isSame = start == row.startTimestamp && end == row.endTimestamp;
        turns.push_back(isSame ? rows[i] : make<SubtitlesRow>(row.segments, start, end, row.breakMode, row.supersize));
    }
    return turns;
}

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
