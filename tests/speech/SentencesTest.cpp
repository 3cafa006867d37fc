/*
 * Tests the sentence engine against small shell scripts that stand in for its programs, so each
 * test decides what is heard. The fixture sets up a temporary home with a model file and the
 * scripts; answer() writes the listener, and listen() runs the engine on samples and returns the
 * words with their times. The last test uses the real listener with a made-up model, if it has
 * been built.
 */
#include "platform/foundation/FileManager.h"
#include "platform/speech/SFSpeechRecognizer.h"
#include "platform/speech/SentenceEngine.h"
#include "tests/speech/Reader.h"
#include "tests/speech/madeUpModel.h"
#include "tests/support/TemporaryHome.h"

#include <QCoreApplication>
#include <QFile>

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// The file must be executable as well as written, or it could not be started as a program.
void install(const QUrl& program, const QByteArray& script) {
    FileManager::write("#!/bin/sh\n" + script, program);
    QFile::setPermissions(program.toLocalFile(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

// Put before each answer, so that a question for the languages ends here and never reaches the
// answer itself.
constexpr auto languages = "if [ $1 = --languages ]; then echo en; echo de; echo no; echo th; exit; fi\n";

// The larger engine with answers that are written here.
struct Sentences : testing::Test {
    // The eight lines of phonetic signs match the eight words of the sentence in
    // EachWordIsFoundWhereItIsSaid.
    Sentences() {
        FileManager::createDirectory(folder);
        FileManager::write("model", appendingPathComponent(folder, u"model.bin"_s));
        // It reads a short text aloud, in the signs of phonetics.
        install(appendingPathComponent(folder, u"espeak-ng"_s),
                "printf 'hˈiː\\nwˈʌz\\nnˈɑːt\\nˈæn\\nˈɪl\\ndɪspˈoʊzd\\njˈʌŋ\\nmˈæn\\n'\n");
        // The folder goes in front, so its espeak-ng is found before an installed one.
        qputenv("PATH", folder.toLocalFile().toUtf8() + ':' + path);
    }
    // The environment outlives the fixture, so later tests would otherwise search a folder that
    // was meant for this one.
    ~Sentences() override { qputenv("PATH", path); }

    void answer(const QByteArray& script) {
        install(appendingPathComponent(folder, u"vantile-listener"_s), languages + script);
    }
    SFTranscription listen(const QString& language, const std::vector<float>& sound, bool isCancelled = false) {
        const auto engine = SentenceEngine::create(Locale(language));
        return engine->listen(sound, [this](const auto&) { ++partials; }, [=] { return isCancelled; });
    }

    // Members are initialised in this order: the home has to exist before folder asks for the
    // document directory.
    const TemporaryHome home;
    const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), u"speech"_s);
    const QByteArray path = qgetenv("PATH");
    int partials = 0;
};

} // namespace

TEST_F(Sentences, TheListOffersItsLanguages) {
    const auto offers = [](const QString& language) {
        const auto offered = SFSpeechRecognizer::supportedLocales();
        return std::ranges::find(offered, Locale(language)) != offered.end();
    };
    EXPECT_FALSE(offers(u"de_DE"_s));
    // Only the list of languages matters here, so the answer itself is empty. nb_NO is offered
    // although the program calls it "no", and de_AT works because the region does not count.
    answer("");
    for (const QString& language : {u"de_DE"_s, u"en_US"_s, u"en_GB"_s, u"nb_NO"_s, u"th_TH"_s})
        EXPECT_TRUE(offers(language)) << language.toStdString();
    EXPECT_FALSE(offers(u"ru_RU"_s));
    EXPECT_TRUE(SFSpeechRecognizer::create(Locale(u"de_AT"_s))->isAvailable());
    // A program without its model offers nothing.
    FileManager::removeItem(appendingPathComponent(folder, u"model.bin"_s));
    EXPECT_FALSE(offers(u"de_DE"_s));
}

TEST_F(Sentences, EachWordIsFoundWhereItIsSaid) {
    const Passage passage = readPassages()[1];
    const std::vector<float> voice = readSamples(passage.sound);
    // After two seconds of silence, of which the engine knows nothing.
    std::vector<float> sound(32000);
    sound.insert(sound.end(), voice.begin(), voice.end());
    // The sentence is said to begin at 1.50, yet the voice starts after 32000 samples, at 2.0. The
    // first word belongs at 2.22, so times taken from the answer alone would be wrong.
    answer("sleep 0.3; echo '1.50 5.00 He was not an ill disposed young man.'");
    const auto words = listen(u"en_US"_s, sound).segments;
    ASSERT_EQ(words.size(), 8);
    EXPECT_EQ(words.back().substring, u"man."_s);
    // As heard in the recording.
    const double starts[] = {0.22, 0.34, 0.55, 1.16, 1.29, 1.48, 2.08, 2.33};
    for (std::size_t i = 0; i < words.size(); ++i)
        EXPECT_NEAR(words[i].timestamp, 2 + starts[i], 0.1) << words[i].substring.toStdString();
}

TEST_F(Sentences, WhatCannotBeFoundIsSpreadOverItsSentence) {
    // The line "noise" carries no times and must not become a word. The sound is five seconds of
    // silence, so there is nothing to find the words by.
    answer("echo '0.00 4.00 ไปไหนมา'; echo noise; echo '4.00 5.00 ครับ'");
    const auto words = listen(u"th_TH"_s, std::vector<float>(80000)).segments;
    ASSERT_GE(words.size(), 3) << "a language without spaces has words all the same";
    EXPECT_EQ(words.back().substring, u"ครับ"_s);
    // The last word starts with its own sentence, at 4, so spreading stays within each sentence.
    EXPECT_NEAR(words.back().timestamp, 4, 0.01);
    for (std::size_t i = 1; i < words.size(); ++i)
        EXPECT_NEAR(words[i].timestamp, words[i - 1].timestamp + words[i - 1].duration, 0.01);
}

TEST_F(Sentences, AnEngineThatFailsOrIsStoppedLeavesNobodyWaiting) {
    // Half an answer arrives before the failure. It must still end in an error, with the text from
    // the error output in it.
    answer("echo '0.00 1.00 Half'; echo 'no speech model' >&2; exit 1");
    try {
        listen(u"de_DE"_s, std::vector<float>(16000));
        ADD_FAILURE() << "It failed";
    } catch (const Error& error) {
        EXPECT_TRUE(error.localizedDescription().contains(u"no speech model"_s));
    }
    // exec replaces the shell with sleep, so stopping the program stops the sleep too and leaves
    // no child behind. The call is cancelled from the start and has to return long before the 100
    // seconds are over.
    answer("echo '0.00 1.00 Hallo'; exec sleep 100");
    listen(u"de_DE"_s, std::vector<float>(16000), true);
}

TEST_F(Sentences, TheRealEngineWritesWhatItsModelHears) {
    const QString program = QCoreApplication::applicationDirPath() + u"/../../listener/vantile-listener"_s;
    if (!QFile::exists(program)) GTEST_SKIP() << "The engine is not built: tools/speech does it.";
    ASSERT_TRUE(QFile::link(program, appendingPathComponent(folder, u"vantile-listener"_s).toLocalFile()));
    // The model is made to say these two words, so they do not depend on the sound, a plain tone
    // of about 283 Hz.
    FileManager::write(madeUpModel({u"Hello"_s, u"there."_s}, 1.8), SentenceEngine::modelFile());
    std::vector<float> sound(32000);
    for (std::size_t i = 0; i < sound.size(); ++i)
        sound[i] = float(std::sin(double(i) / 9) / 4);
    const auto words = listen(u"en_US"_s, sound).segments;
    ASSERT_EQ(words.size(), 2u);
    EXPECT_EQ(words.front().substring, u"Hello"_s);
    EXPECT_EQ(words.back().substring, u"there."_s);
    // The sound lasts 2 seconds; the last word may end at most 0.9 after it.
    EXPECT_LE(words.back().timestamp + words.back().duration, 2.9);
}
