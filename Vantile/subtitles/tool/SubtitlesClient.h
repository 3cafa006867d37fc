#pragma once

#include "Vantile/backend/BackendAddresses.h"
#include "Vantile/subtitles/model/Transcription.h"
#include "platform/foundation/Task.h"

class URLSession;
struct URLRequest;

// Talks to the service that writes down what is said in a sound file. What goes wrong is an Error.
class SubtitlesClient {
public:
    SubtitlesClient();
    SubtitlesClient(Ref<URLSession> session, BackendAddresses addresses);

    // Whether the settings name a service.
    static bool isSet();

    // Whether it would take the file, and which engine it chooses for it.
    Task<SubtitlesAvailableApiResponse> checkSubtitlesAvailability(QUrl audio, std::optional<double> seconds) const;
    Task<SubtitlesApiResponse> uploadAudioForSubtitles(QUrl audio) const;

private:
    URLRequest request(const QString& path, const QUrlQuery& query) const;

    const Ref<URLSession> session;
    const BackendAddresses addresses;
};
