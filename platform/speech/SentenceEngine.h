#pragma once

#include "platform/foundation/Locale.h"
#include "platform/speech/SpeechEngine.h"

#include <optional>

// A program of its own (`tools/speech` builds it) with a model of its own, which a person has fetched. It knows many
// languages and writes down whole sentences.
class SentenceEngine final : public SpeechEngine {
public:
    // Whether the program is there; then only the model may be missing.
    static bool hasProgram();
    static QUrl modelFile();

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
