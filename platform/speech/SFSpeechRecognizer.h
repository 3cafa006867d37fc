#pragma once

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Object.h"
#include "platform/speech/SpeechEngine.h"

#include <QUrl>

#include <atomic>
#include <optional>
#include <vector>

struct SFSpeechRecognitionResult {
    SFTranscription bestTranscription;
    bool isFinal;
};

// One recording that is being listened to.
class SFSpeechRecognitionTask final : public Object {
public:
    // No result comes any more.
    void cancel() { isCancelled_ = true; }
    bool isCancelled() const { return isCancelled_; }

private:
    std::atomic<bool> isCancelled_ = false;
};

// Writes down what is said in a language, on this computer and without a network. One recording after the other, in the
// order in which they were asked for.
class SFSpeechRecognizer final : public Object {
public:
    // The languages in which this computer can listen now, sorted by their identifiers.
    static std::vector<Locale> supportedLocales();

    // None for a language that no computer understands with this program.
    static Ref<SFSpeechRecognizer> create(const Locale& locale);
    // Writes whole sentences, and wants all of a recording at once. None without its model, or for a language that it
    // doesn't know.
    static Ref<SFSpeechRecognizer> createAnalyzer(const Locale& locale);

    // Whether all that it needs is installed.
    bool isAvailable() const;

    // With a result or with what went wrong.
    using Handler =
        std::function<void(const std::optional<SFSpeechRecognitionResult>& result, const std::optional<Error>& error)>;
    // `handler` hears on another thread what was understood so far, about as often as the speaker pauses, and at last
    // the final result or an error.
    Ref<SFSpeechRecognitionTask> recognitionTask(const QUrl& soundFile, Handler handler);

private:
    template <class T, class... Arguments>
    friend Ref<T> make(Arguments&&... arguments);
    explicit SFSpeechRecognizer(std::unique_ptr<SpeechEngine> engine);

    const DispatchQueue queue{"Speech", QualityOfService::userInitiated};
    const std::unique_ptr<SpeechEngine> engine;
};
