#pragma once

#include <QString>

#include <functional>
#include <vector>

struct SFTranscriptionSegment {
    QString substring;
    double timestamp; // in seconds
    double duration;

    bool operator==(const SFTranscriptionSegment&) const = default;
};

struct SFTranscription {
    std::vector<SFTranscriptionSegment> segments;
};

// Turns sound into words. For one thread at a time.
class SpeechEngine {
public:
    virtual ~SpeechEngine() = default;

    using Progress = std::function<void(const SFTranscription& soFar)>;
    // `sound` has 16,000 samples a second. Ends early, with whatever there is, once `isCancelled` says so; throws when
    // it cannot listen at all.
    virtual SFTranscription listen(const std::vector<float>& sound, const Progress& progress,
                                   const std::function<bool()>& isCancelled) = 0;
};
