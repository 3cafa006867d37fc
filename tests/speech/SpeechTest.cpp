/*
 * Plays recordings to the speech recognizer and holds its answers against passages whose words are
 * known. A helper turns the callbacks of one task into a single value: it starts the task, waits
 * for the final words or an error, and returns a copy. The tests then judge words, times, pauses,
 * refusals and cancelling by such values.
 */
#include "platform/foundation/Bundle.h"
#include "platform/speech/SFSpeechRecognizer.h"
#include "tests/media/Clips.h"
#include "tests/speech/Reader.h"
#include "tests/support/TestClock.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

struct Heard {
    int partials = 0;
    std::optional<SFTranscription> words;
    std::optional<Error> error;
};

Heard listen(const Ref<SFSpeechRecognizer>& recognizer, const QUrl& sound) {
    // The callback shares ownership, so an answer that comes after `listen` has returned still
    // finds its place.
    const auto heard = std::make_shared<Heard>();
    recognizer->recognitionTask(sound, [heard](const auto& result, const std::optional<Error>& error) {
        // All changes to `heard` happen on the main queue, whichever thread the recognizer answers
        // on, so the waiting below needs no lock.
        DispatchQueue::main().async([=] {
            EXPECT_FALSE(heard->words || heard->error) << "An answer after the last one";
            if (error) {
                heard->error = error;
            } else if (result->isFinal) {
                heard->words = result->bestTranscription;
            } else {
                ++heard->partials;
            }
        });
    });
    EXPECT_TRUE(runUntil([&] { return heard->words || heard->error; }));
    return *heard;
}

Ref<SFSpeechRecognizer> english() {
    return SFSpeechRecognizer::create(Locale(u"en_US"_s));
}

TEST(Speech, TwoWordsOfThreeAreRightAndEachHasItsTime) {
    const auto recognizer = english();
    ASSERT_TRUE(recognizer && recognizer->isAvailable());
    int said = 0, understood = 0;
    for (const Passage& passage : readPassages()) {
        const Heard heard = listen(recognizer, passage.sound);
        ASSERT_TRUE(heard.words) << passage.words.join(u' ').toStdString();
        QStringList words;
        // Below zero, so that a first word at exactly 0 s still passes the strict comparison.
        double last = -1;
        for (const SFTranscriptionSegment& word : heard.words->segments) {
            words.append(word.substring);
            EXPECT_GT(word.timestamp, last);
            EXPECT_GT(word.duration, 0);
            last = word.timestamp;
        }
        said += int(passage.words.size());
        understood += wordsInCommon(passage.words, words);
    }
    // Two thirds without division: 10 understood of 15 said gives 30 >= 30 and passes, 9 gives 27
    // and fails.
    EXPECT_GE(understood * 3, said * 2) << understood << " of " << said;
}

TEST(Speech, PausesDoNotMoveTheWordsAfterThem) {
    const Clips clips;
    const Passage passage = readPassages().back();
    const std::vector<float> voice = readSamples(passage.sound);
    constexpr double first = 2, second = 9;
    const QUrl sound = clips.sound(u"twice.m4a"_s, 13, [&](double time) {
        // The voice is heard twice, from 2 s and from 9 s. At 1 s `since` is -1, so it is silent;
        // at 9.5 s it is 0.5, which is sample 8000 of the voice.
        const double since = time < second ? time - first : time - second;
        // A negative number must not be turned into an unsigned one, so it is raised to 0 first;
        // `since >= 0` below then keeps that time silent.
        const auto sample = std::size_t(std::max(since, 0.0) * 16000);
        return since >= 0 && sample < voice.size() ? double(voice[sample]) : 0;
    });
    const Heard alone = listen(english(), passage.sound), twice = listen(english(), sound);
    ASSERT_TRUE(alone.words && !alone.words->segments.empty());
    ASSERT_TRUE(twice.words && !twice.words->segments.empty());
    EXPECT_GE(twice.partials, 2);
    const auto& words = twice.words->segments;
    const double start = alone.words->segments.front().timestamp;
    EXPECT_NEAR(words.front().timestamp, first + start, 0.1);
    // One second of slack finds the first word of the second playing even when it is timed a
    // little early; the narrower check of 0.1 s follows.
    const auto next = std::ranges::find_if(words, [&](const auto& word) { return word.timestamp > second - 1; });
    ASSERT_NE(next, words.end());
    EXPECT_NEAR(next->timestamp, second + start, 0.1);
}

TEST(Speech, MusicIsNoSpeechAndPicturesAreSilent) {
    const Clips clips;
    const Heard music = listen(english(), *Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s));
    ASSERT_TRUE(music.words);
    EXPECT_TRUE(music.words->segments.empty());
    EXPECT_TRUE(listen(english(), clips.film(u"mute.mov"_s, 10)).error);
    EXPECT_TRUE(listen(english(), clips.url(u"nothing.mov"_s)).error);
    EXPECT_FALSE(SFSpeechRecognizer::create(Locale(u"ru_RU"_s)));
}

TEST(Speech, WhoeverCancelsHearsNothingMore) {
    const auto recognizer = english();
    // Atomic, because here the callback counts directly instead of going through the main queue.
    std::atomic<int> answers = 0;
    recognizer->recognitionTask(readPassages().front().sound, [&](const auto&, const auto&) { ++answers; })->cancel();
    // One recording after the other: when this one has been heard, the first is over.
    EXPECT_TRUE(listen(recognizer, readPassages().back().sound).words);
    EXPECT_EQ(answers, 0);
}

} // namespace
