/*
 * Stands in for a subtitle service: it checks the form of a request and answers with fixed text or
 * the contents of subtitles.json, without looking at the sound.
 */
#include "tools/backend/subtitles.h"

#include "tools/backend/Records.h"

using namespace Qt::StringLiterals;

HttpReply answerSubtitles(const HttpRequest& request, const Records& records) {
    // A parameter that is there but empty counts as missing.
    const auto has = [&](const QString& name) { return !request.query.queryItemValue(name).isEmpty(); };
    if (request.path == u"/subtitles_available" && request.method == "GET") {
        if (!has(u"audio_seconds"_s) || !has(u"audio_size"_s)) return {.status = 400, .body = "{}"};
        // There is no recogniser here: whoever asks has one.
        return {.body = R"({"type": "appleRecognizer", "remaining_today_use_seconds_count": 3600})"};
    }
    const bool isSound = request.headers["content-type"].startsWith("multipart/form-data; boundary=") &&
                         request.body.contains("name=\"audio\"; filename=\"audio.m4a\"");
    // Path and method are tested first, so an incomplete form gets 400 only at the right address.
    if (request.path != u"/subtitles" || request.method != "POST") return {.status = 404};
    if (!isSound || !has(u"language"_s)) return {.status = 400, .body = "{}"};
    // Without the file the reply is an empty object, still with status 200.
    return {.body = records.file(u"subtitles.json"_s).value_or("{}")};
}
