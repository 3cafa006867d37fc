#include "Vantile/subtitles/model/Transcription.h"

#include "Vantile/subtitles/model/Subtitles.h"
#include "platform/foundation/Coder.h"

#include <algorithm>

void SubtitlesAvailableApiResponse::fields(Coder& c) {
    c.optional("type", type);
    c.optional("remaining_today_use_seconds_count", remainingTodayUseSecondsCount);
    c.optional("remaining_total_use_count", remainingTotalUseCount);
}

void TranscriptionOpenAIWord::fields(Coder& c) {
    c.required("start", start);
    c.required("end", end);
    c.required("word", word);
}

void TranscriptionResponse::fields(Coder& c) {
    c.required("language", language);
    c.required("task", task);
    c.required("duration", duration);
    c.required("text", text);
    c.required("words", words);
}

void SubtitlesApiResponse::fields(Coder& c) {
    c.optional("response", response);
    c.required("type", type);
}

namespace {

// Words without a length get this one.
constexpr double shortestWord = 0.1;

Ref<SubtitleSegment> segment(const QString& text, double start, double end) {
    return make<SubtitleSegment>(text.trimmed(), start, end - start, SubtitleSegmentBreakMode::auto_);
}

Ref<Subtitles> finished(std::vector<Ref<SubtitleSegment>> segments, double videoDuration) {
    spreadOverlappingSegments(segments);
    auto subtitles = make<Subtitles>(std::move(segments), videoDuration);
    subtitles->resolveBreakModes();
    return subtitles;
}

} // namespace

Ref<Subtitles> makeSubtitles(const TranscriptionResponse& transcription, double videoDuration) {
    std::vector<Ref<SubtitleSegment>> segments;
    for (const TranscriptionOpenAIWord& word : transcription.words)
        segments.push_back(segment(word.word, word.end > word.start ? word.start : word.end - shortestWord, word.end));
    return finished(std::move(segments), videoDuration);
}

Ref<Subtitles> makeSubtitles(const std::vector<SpeechResult>& results, double videoDuration) {
    TranscriptionResponse heard;
    for (std::size_t i = 0; i < results.size(); ++i) {
        const SpeechResult& result = results[i];
        const double end = i + 1 < results.size() ? results[i + 1].start : videoDuration;
        const double each = (end - result.start) / double(std::max<std::size_t>(result.segments.size(), 1));
        double next = result.start;
        for (const SpeechResult::Segment& segment : result.segments) {
            const double start = result.isFinal ? result.start + segment.timestamp : next;
            heard.words.push_back({start, start + (result.isFinal ? segment.duration : each), segment.substring});
            next += each;
        }
    }
    auto subtitles = makeSubtitles(heard, videoDuration);
    subtitles->final = std::ranges::all_of(results, &SpeechResult::isFinal);
    return subtitles;
}

Ref<Subtitles> makeSubtitles(const std::vector<RecognizedText>& texts, double videoDuration) {
    std::vector<Ref<SubtitleSegment>> segments;
    double previousEnd = 0;
    for (const RecognizedText& text : texts) {
        const double latest = text.end - shortestWord;
        const bool isMoved = text.start >= text.end && latest > previousEnd;
        segments.push_back(segment(text.text, isMoved ? latest : text.start, text.end));
        previousEnd = text.end;
    }
    return finished(std::move(segments), videoDuration);
}
