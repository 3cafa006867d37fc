#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Text.h"

#include <algorithm>
#include <ranges>

using enum SubtitleSegmentBreakMode;

namespace {

// Seconds without words, after which a new page or a new row begins.
constexpr double longPause = 1, shortPause = 0.05;
constexpr qsizetype rowLength = 20; // in characters, with those between the words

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
