#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <optional>
#include <vector>

class Coder;
class Subtitles;

// What the transcription service and recognisers on this computer hear, and how it becomes subtitles: a segment for
// each word. All times are in seconds.

// Whether the service is there for this person, and how much is left.
struct SubtitlesAvailableApiResponse {
    std::optional<QString> type;
    std::optional<qint64> remainingTodayUseSecondsCount;
    std::optional<qint64> remainingTotalUseCount;

    void fields(Coder& c);
};

struct TranscriptionOpenAIWord {
    double start = 0;
    double end = 0;
    QString word;

    void fields(Coder& c);
    bool operator==(const TranscriptionOpenAIWord&) const = default;
};

struct TranscriptionResponse {
    QString language;
    QString task;
    double duration = 0;
    QString text;
    std::vector<TranscriptionOpenAIWord> words;

    void fields(Coder& c);
};

struct SubtitlesApiResponse {
    std::optional<TranscriptionResponse> response;
    QString type;

    void fields(Coder& c);
};

// A part of the film, as a recogniser has understood it so far. The times of its words count from its start.
struct SpeechResult {
    struct Segment {
        QString substring;
        double timestamp = 0;
        double duration = 0;
    };

    std::vector<Segment> segments;
    double start = 0;
    // Until then only the words are known, not their times.
    bool isFinal = false;
};

struct RecognizedText {
    QString text;
    double start = 0;
    double end = 0;
};

// In the first of the person's styles. Only the words count.
Ref<Subtitles> makeSubtitles(const TranscriptionResponse& transcription, double videoDuration);
Ref<Subtitles> makeSubtitles(const std::vector<SpeechResult>& results, double videoDuration);
Ref<Subtitles> makeSubtitles(const std::vector<RecognizedText>& texts, double videoDuration);
