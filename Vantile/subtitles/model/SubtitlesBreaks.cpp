#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Text.h"
#include "platform/foundation/UUID.h"

#include <algorithm>
#include <ranges>
#include <utility>

using enum SubtitleSegmentBreakMode;

namespace {

// Seconds without words, after which a new page or a new row begins. The hair makes up for rounded sums: words break
// alike wherever in the film they are said.
constexpr double hair = 5e-4, longPause = 1 + hair, shortPause = 0.05 + hair;
// In characters, with those between the words. The longest row makes the letters of all captions smaller.
constexpr qsizetype rowLength = 20, longestRow = 30;

bool endsWithOneOf(const QString& word, QStringView marks) {
    const auto last = std::ranges::find_if(std::views::reverse(word),
                                           [](QChar each) { return !QStringView(u"\"'”’»)").contains(each); });
    return last != std::views::reverse(word).end() && marks.contains(*last);
}

} // namespace

void Subtitles::breakBySense() {
    qsizetype length = 0;
    for (std::size_t i = 0; i + 1 < segments.size(); ++i) {
        const QString& word = segments[i]->substring;
        length += characterCount(word) + 1;
        const bool endsSentence = endsWithOneOf(word, u".!?…。！？؟।");
        if (!endsSentence && (length < rowLength / 2 || !endsWithOneOf(word, u",;:、，،"))) continue;
        segments[i + 1]->customBreakMode = endsSentence ? breakPage : breakLine;
        length = 0;
    }
    resolveBreakModes();
}

bool Subtitles::breakIntoRows(const Ref<SubtitleSegment>& sentence) {
    const auto place = std::ranges::find(segments, sentence);
    const qsizetype length = characterCount(sentence->substring);
    if (place == segments.end() || length <= longestRow) return false;
    // As even as the words allow. Each lasts as long as it takes to be read.
    QStringList rows((length + rowLength - 1) / rowLength);
    qsizetype read = 0;
    for (const QString& word : sentence->substring->split(u' ', Qt::SkipEmptyParts)) {
        const qsizetype own = characterCount(word), middle = std::min(read + own / 2, length - 1);
        QString& row = rows[middle * rows.size() / length];
        row += row.isEmpty() ? word : u' ' + word;
        read += own + 1;
    }
    rows.removeAll(QString());
    if (rows.size() < 2) return false;
    const double start = sentence->timestamp, all = double(rows.join(u' ').size() + 1);
    const double each = (sentence->endTimestamp - start) / all;
    qsizetype before = 0;
    std::vector<Ref<SubtitleSegment>> further;
    for (const QString& row : std::as_const(rows)) {
        const Ref<SubtitleSegment> segment = before == 0 ? sentence : sentence->copy();
        segment->substring = row;
        segment->timestamp = start + each * double(before);
        before += row.size() + 1;
        segment->endTimestamp = start + each * double(before);
        if (segment == sentence) continue;
        segment->id = uuidString();
        segment->customBreakMode = breakLine;
        further.push_back(segment);
    }
    segments.insert(place + 1, further.begin(), further.end());
    return true;
}

void Subtitles::remove(const SubtitleSegment& word) {
    const auto place = std::ranges::find(segments, word.id, &SubtitleSegment::id);
    if (place == segments.end()) return;
    if (place != segments.begin() && place + 1 != segments.end()) {
        SubtitleSegment& next = *place[1];
        const SubtitleSegmentBreakMode own = word.breakMode, following = next.breakMode;
        const bool leavesPause = next.timestamp > place[-1]->endTimestamp + longPause;
        if ((following == noBreak || following < own) && (own == breakPage || !leavesPause)) next.customBreakMode = own;
    }
    segments.erase(place);
    resolveBreakModes();
}

void Subtitles::resolveBreakModes() {
    qsizetype length = 0;
    const SubtitleSegment* previous = segments.empty() ? nullptr : segments.front().get();
    for (const auto& segment : segments) {
        const qsizetype own = characterCount(segment->substring);
        const SubtitleSegmentBreakMode chosen = segment->customBreakMode;
        const auto decide = [&](SubtitleSegmentBreakMode mode, qsizetype newLength) {
            segment->breakMode = mode;
            length = newLength;
        };
        if (segment->supersize) {
            decide(breakPage, length);
        } else if (previous->supersize) {
            decide(breakPage, own);
        } else if (chosen == breakLine || chosen == breakPage) {
            decide(chosen, own);
        } else if (chosen == noBreak) {
            decide(noBreak, length + own);
        } else if (segment->timestamp > previous->endTimestamp + longPause) {
            decide(breakPage, 0);
        } else if (segment->timestamp > previous->endTimestamp + shortPause) {
            decide(breakLine, 0);
        } else if (length == 0) {
            decide(noBreak, own);
        } else if (length + own + 1 > rowLength) {
            decide(breakLine, own);
        } else {
            decide(noBreak, length + own + 1);
        }
        previous = segment.get();
    }
}
