/*
 * Checks how films and sounds are opened, measured, read and exported, on files that Clips
 * provides. Asking an asset for its tracks loads it on the spot, and a file that cannot be used
 * shows as no tracks and a failed status. MediaFile::at() throws an Error instead. Stills, sound
 * parts and loadValuesAsynchronously() answer through a callback, which the tests wait for with
 * runUntil() before they look at the result.
 */
#include "PellamFoundation/media/Assets.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetExportSession.h"
#include "platform/media/AVAssetImageGenerator.h"
#include "platform/media/MediaFile.h"
#include "tests/media/Clips.h"
#include "tests/support/TestClock.h"

#include <atomic>
#include <cmath>
#include <numbers>
#include <random>
#include <thread>

namespace {

QByteArray bytes(const QUrl& url) {
    return FileManager::read(url);
}

} // namespace

// Films come from strangers: none may make the program look elsewhere, or bring it down.
TEST(Asset, WhatIsNoFilmHasNoTracks) {
    const Clips clips;
    const QUrl film = clips.film("film.mov", 30);
    QByteArray wide = bytes(film);
    // The search begins at stsd because avc1 may also stand among the brands at the head of a
    // file.
    const auto description = wide.indexOf("avc1", wide.indexOf("stsd"));
    // Past the four letters, 24 bytes of the sample entry come before width and height, two bytes
    // each. Both become 60000; the length stays the same, so the sizes and offsets elsewhere in
    // the file still hold.
    wide.replace(description + 4 + 24, 4, QByteArray::fromHex("ea60ea60"));
    const QByteArray playlist = "#EXTM3U\n#EXT-X-TARGETDURATION:10\n#EXTINF:10,\n";

    // The local playlist and the list of files name a film that can be read. A reader that
    // followed them would find tracks, and the test would fail.
    const std::pair<const char*, QUrl> cases[] = {
        {"missing", clips.url("none.mov")},
        {"empty", clips.file("empty.mov", {})},
        {"a folder", clips.url(".")},
        {"playlist of a file", clips.file("local.mov", playlist + film.toEncoded() + "\n#EXT-X-ENDLIST\n")},
        {"playlist of the network", clips.file("net.mov", playlist + "http://127.0.0.1:9/a.ts\n#EXT-X-ENDLIST\n")},
        {"list of files", clips.file("concat.mov", "ffconcat version 1.0\nfile film.mov\n")},
        {"cut off", clips.file("half.mov", bytes(film).first(bytes(film).size() / 2))},
        {"not on this computer", QUrl("http://127.0.0.1:9/film.mov")},
    };
    for (const auto& [what, url] : cases) {
        const auto asset = make<AVURLAsset>(url);
        // This call does the loading, so the status and the error below are settled without
        // waiting.
        EXPECT_TRUE(asset->tracks().empty()) << what;
        EXPECT_EQ(asset->duration(), CMTime::zero) << what;
        EXPECT_EQ(asset->loadingStatus(), AVKeyValueStatus::failed) << what;
        EXPECT_TRUE(asset->loadingError()) << what;
    }
    // The header lies; the pictures know better, or there are none.
    const auto lying = make<AVURLAsset>(clips.file("wide.mov", wide));
    for (const Ref<AVAssetTrack>& track : lying->tracks())
        EXPECT_LE(track->naturalSize().width, 16384);
}

// Whatever the numbers in a header say, reading ends and does no harm.
TEST(Asset, DamagedFilmsDoNoHarm) {
    const Clips clips;
    const QByteArray whole = bytes(clips.film("film.mov", 12));
    const auto header = whole.indexOf("moov");
    // A fixed seed gives the same damage on each run, so a failing round can be repeated.
    std::mt19937 random(7);
    int readable = 0;
    for (int round = 0; round < 60; ++round) {
        QByteArray damaged = whole;
        // The damage grows from one byte in rounds 0 to 5 to as many as ten in rounds 54 to 59. It
        // falls at or after moov, so what lies before it stays whole.
        for (int i = 0; i < 1 + round / 6; ++i)
            damaged[header + qsizetype(random() % std::size_t(whole.size() - header))] = char(random());
        const auto film = make<AVURLAsset>(clips.file(QString("%1.mov").arg(round), damaged));
        for (const Ref<AVAssetTrack>& track : film->tracks(AVMediaType::video)) {
            EXPECT_LE(track->naturalSize().width, 16384);
            const auto generator = make<AVAssetImageGenerator>(film);
            generator->maximumSize = {64, 64};
            try {
                // A fifth of a second, well inside the twelve pictures.
                generator->copyCGImage({1, 5});
                ++readable;
            } catch (const Error&) {
                // Nothing to see is fine.
            }
        }
    }
    // Without this the test would also pass if every damaged film were simply turned away.
    EXPECT_GT(readable, 5);
}

TEST(Asset, TellsWhatIsInTheFile) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 50, 25, {160, 120}));
    const Ref<AVAssetTrack> track = videoTrack(*film);
    EXPECT_EQ(track->naturalSize(), (CGSize{160, 120}));
    // 50 pictures at 25 a second last 2 seconds.
    EXPECT_EQ(track->timeRange(), (CMTimeRange{CMTime::zero, {2, 1}}));
    EXPECT_DOUBLE_EQ(track->nominalFrameRate(), 25);
    EXPECT_TRUE(track->preferredTransform().isIdentity());

    const auto sound = make<AVURLAsset>(clips.sound("tone.wav", 1.5, [](double) { return 0; }));
    EXPECT_EQ(audioTrack(*sound)->sampleRate(), 48000);
    EXPECT_EQ(audioTrack(*sound)->channels(), 1);
    EXPECT_EQ(sound->duration(), CMTime(3, 2));
    EXPECT_EQ(videoDuration(*sound), CMTime::zero);
    EXPECT_EQ(videoSize(*sound), (CGSize{100, 100}));
}

TEST(Asset, AFilmIsAsLongAsItsPictures) {
    const Clips clips;
    // An export stores its pictures out of order.
    const auto session =
        AVAssetExportSession::create(make<AVURLAsset>(clips.film("film.mov", 60)), AVAssetExportPreset::highestQuality);
    session->outputURL = clips.url("exported.mov");
    // The copies below are made from this output, so there is no point in going on without it.
    ASSERT_EQ(run(session), AVAssetExportSessionStatus::completed);
    for (const int clock : {0, 3600}) {
        const auto asset = make<AVURLAsset>(clips.late(session->outputURL, QString("%1.mkv").arg(clock), clock));
        // The length is that of 60 pictures, 2 seconds, also with 3600 passed to late(). A start
        // time counted in would give 3602.
        EXPECT_NEAR(asset->duration().seconds(), 2, 0.01) << clock;
        EXPECT_EQ(numbers(asset->url()).size(), 60u) << clock;
    }
}

TEST(Asset, ManyThreadsOpenAFileOnce) {
    const Clips clips;
    const auto film = make<AVURLAsset>(clips.film("film.mov", 10));
    std::vector<std::thread> threads;
    // Sized before the threads start: each writes only its own element and the vector never grows,
    // so no lock is needed. The join below comes before the first read.
    std::vector<Ref<AVAssetTrack>> tracks(8);
    for (Ref<AVAssetTrack>& track : tracks)
        threads.emplace_back([&] { track = videoTrack(*film); });
    for (std::thread& thread : threads)
        thread.join();
    for (const Ref<AVAssetTrack>& track : tracks)
        EXPECT_EQ(track, tracks[0]);

    std::atomic<bool> isLoaded = false;
    // The tracks are loaded by now, and the callback must come all the same.
    film->loadValuesAsynchronously([&] { isLoaded = true; });
    EXPECT_TRUE(runUntil([&] { return isLoaded.load(); }));
    EXPECT_EQ(film->loadingStatus(), AVKeyValueStatus::loaded);
}

TEST(Asset, ReadsSoundToTheSample) {
    const Clips clips;
    const auto sound = make<AVURLAsset>(clips.sound(
        "sound.wav", 2, [](double time) { return time < 1 ? std::sin(2 * std::numbers::pi * 100 * time) : 0; }));
    const std::vector<double> all = samples(audioTrack(*sound));
    // Two seconds of one channel at 48000 samples a second.
    ASSERT_EQ(all.size(), 96000u);
    EXPECT_NEAR(loudness(all, 0, 1), 1, 0.001);
    EXPECT_EQ(loudness(all, 1, 2), 0);

    // A third of a second has no exact decimal but is exactly 16000 samples, and the half second
    // after it 24000. A start rounded to another sample would break the comparison below.
    const CMTimeRange range{{1000, 3000}, {1, 2}};
    const std::vector<double> part = samples(audioTrack(*sound), &range);
    ASSERT_EQ(part.size(), 24000u);
    EXPECT_TRUE(std::equal(part.begin(), part.end(), all.begin() + 16000));
}

TEST(Asset, AStillIsUprightAndNoLargerThanAsked) {
    const Clips clips;
    // The matrix is a quarter turn, taking x, y to -y, x, so width and height change places and
    // the still must come out taller than wide.
    const QUrl film = clips.turned(clips.film("film.mov", 5), "turned.mov", {0, 1, -1, 0, 0, 0});
    // Two layers of emptiness: no value means that the callback has not come yet, a null image
    // that there is nothing to show.
    std::optional<Ref<UIImage>> still;
    generateStillFrame(make<AVURLAsset>(film), {60, 60}, [&](const Ref<UIImage>& image) { still = image; });
    ASSERT_TRUE(runUntil([&] { return still.has_value(); }));
    ASSERT_TRUE(*still);
    EXPECT_EQ((*still)->size(), (CGSize{68, 120}));

    // Without the reset the wait below would end at once on the first still.
    still.reset();
    generateStillFrame(make<AVURLAsset>(clips.url("none.mov")), {60, 60}, [&](const auto& image) { still = image; });
    ASSERT_TRUE(runUntil([&] { return still.has_value(); }));
    EXPECT_FALSE(*still);
}

TEST(Asset, SoundIsExportedInPartsOfWholeSeconds) {
    const Clips clips;
    const auto sound = make<AVURLAsset>(clips.sound("sound.wav", 13, [](double) { return 0.5; }));
    std::optional<std::vector<AudioChunk>> chunks;
    exportAudioChunks(sound, 6, [&](std::vector<AudioChunk> made, std::optional<Error> error) {
        EXPECT_FALSE(error);
        chunks = std::move(made);
    });
    ASSERT_TRUE(runUntil([&] { return chunks.has_value(); }));
    // With 6 passed in, 13 seconds come in parts starting at 0, 5 and 10, the last one 3 seconds
    // long.
    ASSERT_EQ(chunks->size(), 3u);
    for (std::size_t i = 0; i < 3; ++i) {
        EXPECT_EQ((*chunks)[i].start, double(i) * 5);
        EXPECT_NEAR(make<AVURLAsset>((*chunks)[i].url)->duration().seconds(), i < 2 ? 5 : 3, 0.03);
    }

    // Nothing to hear is an answer, too.
    chunks.reset();
    // A film without sound gives an empty list. The optional tells that from a callback that has
    // not come.
    exportAudioChunks(make<AVURLAsset>(clips.film("silent.mov", 10)), 60,
                      [&](std::vector<AudioChunk> made, std::optional<Error>) { chunks = std::move(made); });
    ASSERT_TRUE(runUntil([&] { return chunks.has_value(); }));
    EXPECT_TRUE(chunks->empty());
}

TEST(Asset, AFileIsGoneThroughOnceWhereverItLies) {
    const Clips clips;
    const QUrl film = clips.film("film.mov", 3), moved = clips.url("moved.mov");
    // The parameters of the first stream serve as the mark of one reading: equal after the move,
    // different once another film lies there.
    const auto parametersAt = [](const QUrl& url) { return MediaFile::at(url)->streams().front().parameters; };
    const auto first = parametersAt(film);
    FileManager::moveItem(film, moved);
    EXPECT_EQ(parametersAt(moved), first);
    // What was read is kept, but the address must be the one just asked for.
    EXPECT_EQ(MediaFile::at(moved)->url(), moved);
    // The old place is empty now and must not be answered from memory.
    EXPECT_THROW(MediaFile::at(film), Error);

    // Another one in its place.
    FileManager::removeItem(moved);
    // Same address, other film: going by the address alone would bring back the parameters of the
    // first.
    FileManager::moveItem(clips.film("other.mov", 4), moved);
    EXPECT_NE(parametersAt(moved), first);
}
