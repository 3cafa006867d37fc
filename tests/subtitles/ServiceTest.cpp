/*
 * Runs the subtitles recognizer against a backend process and on this computer, with a film made
 * of recorded speech. The fixture puts one passage into the film twice, at 1 s and at 4.5 s, and
 * connects client, recognizer and listener. Results come back through the delegate calls of the
 * Listener, and a test waits there until subtitles or a reason for failure arrive. Requests to
 * /trouble make the backend misbehave on purpose.
 */
#include "Vantile/subtitles/model/Subtitles.h"
#include "Vantile/subtitles/tool/SubtitlesRecognizer.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"
#include "platform/media/AVMutableComposition.h"
#include "tests/media/Clips.h"
#include "tests/speech/Reader.h"
#include "tests/speech/spokenFilm.h"
#include "tests/support/BackendProcess.h"
#include "tests/support/TemporaryHome.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

// Waits for the outcome as the tool does.
struct Listener final : Object, SubtitlesRecognizerDelegate {
    void showPartialTranscriptions(const std::vector<SpeechResult>& results) override { partial = results; }
    void didRecognizeSubtitles(const Ref<Subtitles>& heard) override { subtitles = heard; }
    void recognitionDidFail(const QString& why) override { reason = why; }

    bool waitForEnd() {
        // Nothing here resets the two, so a test that runs the recognizer again has to clear the
        // old outcome first. The reason is optional so that even an empty text counts as an end.
        return runUntil([&] { return subtitles || reason; });
    }
    // Reads the subtitles without a check, so they must have arrived before.
    QStringList words() const {
        QStringList all;
        for (const auto& segment : subtitles->segments)
            all.append(segment->substring);
        return all;
    }

    std::vector<SpeechResult> partial;
    Ref<Subtitles> subtitles;
    std::optional<QString> reason;
};

struct Service : testing::Test {
    Service() {
        const auto passages = readPassages();
        makeSpokenFilm(film, 8, {{passages[4].sound, 1}, {passages[4].sound, 4.5}});
        recognizer->delegate = listener;
        recognizer->assetForTranscription = make<AVURLAsset>(film);
    }

    void trouble(const QString& query) {
        // Waits for the reply, so the trouble is in place before the next request goes out.
        waitFor(URLSession::shared()->data(URLRequest(QUrl(address + u"/trouble?"_s + query))));
    }

    // Members are made in this order and need it: the film takes its place from the clips, the
    // address comes from the running backend, the client needs the address and the recognizer the
    // client.
    const TemporaryHome home;
    const Clips clips;
    const QUrl film = clips.url(u"story.mov"_s);
    const BackendProcess backend;
    const QString address = backend.setting(u"VANTILE_PRIMARY_HOST"_s);
    // Both hosts are the same backend, so the fallback meets the same trouble and cannot hide it.
    const SubtitlesClient client{URLSession::shared(), {.primaryHost = address, .fallbackHost = address}};
    const Ref<Listener> listener = make<Listener>();
    const Ref<SubtitlesRecognizer> recognizer = make<SubtitlesRecognizer>(client);
};

TEST_F(Service, GivesEachWordItsTimeAndLeavesTheRestToThisComputer) {
    EXPECT_EQ(waitFor(recognizer->checkAvailability()).type, u"appleRecognizer"_s);
    recognizer->startServerTranscription();
    ASSERT_TRUE(listener->waitForEnd());
    ASSERT_TRUE(listener->subtitles);
    EXPECT_EQ(listener->words().mid(0, 2), (QStringList{u"Good"_s, u"morning"_s}));
    // The voice in the film starts only at 1 s, so a word at 0.5 shows that the times are those of
    // the backend's answer.
    EXPECT_EQ(listener->subtitles->segments[1]->timestamp, 0.5);

    for (const char* kind : {"fail", "refuse", "cut", "empty", "html"}) {
        trouble(QString::fromLatin1(kind) + u"=subtitles"_s);
        EXPECT_ANY_THROW(waitFor(client.uploadAudioForSubtitles(film))) << kind;
    }
    // Without this the next wait would end at once with the earlier subtitles. The last trouble,
    // "html", has to last into this run, so that the words come from the speech in the film.
    listener->subtitles = nullptr;
    recognizer->startServerTranscription();
    ASSERT_TRUE(listener->waitForEnd());
    ASSERT_TRUE(listener->subtitles) << listener->reason.value_or(QString()).toStdString();
    EXPECT_TRUE(listener->words().contains(u"himself"_s)) << listener->words().join(u' ').toStdString();
    EXPECT_FALSE(listener->partial.empty());
}

TEST_F(Service, ASlowOneCanBeLeft) {
    trouble(u"stall=subtitles"_s);
    recognizer->startServerTranscription();
    // Nothing may arrive while the backend stalls, neither subtitles nor a failure; otherwise the
    // cancelling below would test nothing.
    EXPECT_FALSE(runUntil([&] { return listener->subtitles || listener->reason; }, 1));
    recognizer->cancelRecognition();
    recognizer->startSpeechRecognition();
    ASSERT_TRUE(listener->waitForEnd());
    EXPECT_TRUE(listener->subtitles);
}

// Words belong to the film as it is seen, with its cuts.
TEST_F(Service, WordsFollowTheClips) {
    const auto whole = make<AVURLAsset>(film);
    const auto edited = make<AVMutableComposition>();
    for (const AVMediaType type : {AVMediaType::video, AVMediaType::audio}) {
        const auto source = whole->tracks(type).front();
        const auto track = edited->addMutableTrack(type);
        // The second voice alone, after a second of the silence before the first.
        track->insertTimeRange({CMTime::zero, CMTime(1, 1)}, *source, CMTime::zero);
        // Takes 3.5 s of the film from 4.5 s on and puts them at 1 s, so the edited film lasts 4.5
        // s. Picture and sound are cut alike.
        track->insertTimeRange({CMTime(45, 10), CMTime(35, 10)}, *source, CMTime(1, 1));
    }
    recognizer->assetForTranscription = edited;
    recognizer->startSpeechRecognition();
    ASSERT_TRUE(listener->waitForEnd());
    ASSERT_TRUE(listener->subtitles && !listener->subtitles->segments.empty());
    // The second voice now starts at 1 s, so its first word may lie between 1.0 and 1.4. By the
    // time of the uncut film it would be after 4.5.
    EXPECT_NEAR(listener->subtitles->segments.front()->timestamp, 1.2, 0.2);
    EXPECT_LT(listener->subtitles->segments.back()->endTimestamp, 4.5);
}

} // namespace
