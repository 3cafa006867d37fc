#pragma once

#include "platform/foundation/Locale.h"
#include "platform/speech/SpeechEngine.h"

#include <optional>

// A program of its own with a model of its own, for who has installed both (`tools/speech`). It knows many languages
// and writes down whole sentences.
class SentenceEngine final : public SpeechEngine {
public:
    // The languages that it knows; none when it is not installed.
    static std::vector<Locale> languages();
    // None for a language that it does not know.
    static std::unique_ptr<SentenceEngine> create(const Locale& locale);

    SFTranscription listen(const std::vector<float>& sound, const Progress& progress,
                           const std::function<bool()>& isCancelled) override;

private:
    explicit SentenceEngine(const QString& language)
        : language(language) {}

    const QString language; // its own name for it
};
