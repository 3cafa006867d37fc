#pragma once

#include "Vantile/subtitles/model/Transcription.h"
#include "Vantile/subtitles/tool/SubtitlesClient.h"
#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

class AVAsset;
struct AudioChunk;
class SFSpeechRecognizer;

// Hears on the main loop how far the listening has come.
class SubtitlesRecognizerDelegate {
public:
    // All that has been understood so far, in the order in which it was said.
    virtual void showPartialTranscriptions(const std::vector<SpeechResult>& results) = 0;
    // Once, at the end.
    virtual void didRecognizeSubtitles(const Ref<Subtitles>& subtitles) = 0;
    // Instead of that: why there will be no subtitles.
    virtual void recognitionDidFail(const QString& reason) = 0;

protected:
    ~SubtitlesRecognizerDelegate() = default;
};

// Turns the speech of a film into subtitles, on this computer or by the service.
class SubtitlesRecognizer final : public Object {
public:
    explicit SubtitlesRecognizer(const SubtitlesClient& client = {});

    Weak<SubtitlesRecognizerDelegate> delegate;
    // All clips of the page, as they are seen.
    Ref<AVAsset> assetForTranscription;
    // Longer sound is listened to in parts, in seconds.
    double maxTrackDuration = 60;

    // What the service says about the film.
    Task<SubtitlesAvailableApiResponse> checkAvailability() const;

    // Where the service fails, this computer goes on.
    void startServerTranscription();
    // The larger engine of this computer hears all of the film at once. Where it fails, the usual one goes on.
    void startAnalyzerTranscription();
    void startSpeechRecognition();
    void cancelRecognition();

private:
    void start(Task<> (*work)(Ref<SubtitlesRecognizer>));
    // Where a way brings no captions, this computer's own recogniser listens.
    static Task<> orListenHere(Ref<SubtitlesRecognizer> self, Task<bool> (*way)(Ref<SubtitlesRecognizer>));
    static Task<bool> listenThere(Ref<SubtitlesRecognizer> self);
    static Task<bool> analyze(Ref<SubtitlesRecognizer> self);
    static Task<> listenHere(Ref<SubtitlesRecognizer> self);
    Task<SpeechResult> recognize(Ref<SFSpeechRecognizer> recognizer, AudioChunk chunk);
    double duration() const;
    void deliver(const Ref<Subtitles>& subtitles) const;
    void fail(const QString& event, const QString& reason) const;

    const SubtitlesClient client;
    std::vector<SpeechResult> transcriptions;
    TaskHandle run;
};
