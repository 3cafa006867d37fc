/*
 * Plays sounds at changed speeds through SoundRenderer and checks pitch, timing and smooth joints.
 * inPieces() cuts a generated sound into a composition of scaled pieces, and heard() renders that
 * to plain samples at 48000 a second. The tests then measure the strength of a tone with toneIn,
 * or compare neighbouring samples: a sine has a steepest slope, and a larger step is a click.
 */
#include "platform/media/AVAsset.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/SoundRenderer.h"
#include "tests/media/Clips.h"

#include <QFile>

#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

// The amplitude is 0.5, which is the strength the tests expect toneIn to find and the factor in
// their steepest slopes.
double wave(double frequency, double time) {
    return 0.5 * std::sin(2 * std::numbers::pi * frequency * time);
}

// Pieces of a file, one after the other, each of the same length there. They lie on so many tracks in turn, and each
// opens the file by itself, as the clips of a page do.
Ref<AVMutableComposition> inPieces(const QUrl& sound, double length, const std::vector<double>& speeds,
                                   std::size_t trackCount = 1, std::optional<std::size_t> varispeed = std::nullopt) {
    // The sound must last at least as long as all pieces together, for piece i is taken from i *
    // length on. At least one track is needed.
    const auto composition = make<AVMutableComposition>();
    std::vector<Ref<AVMutableCompositionTrack>> tracks;
    while (tracks.size() < trackCount)
        tracks.push_back(composition->addMutableTrack(AVMediaType::audio));
    const CMTime piece = CMTime::fromSeconds(length, 48000);
    CMTime cursor = CMTime::zero;
    for (std::size_t i = 0; i < speeds.size(); ++i) {
        const auto& track = tracks[i % trackCount];
        const auto asset = make<AVURLAsset>(sound);
        track->insertTimeRange({piece * double(i), piece}, *audioTrack(*asset), cursor);
        // A piece of 0.25 s at speed 2 takes 0.125 s. The next one starts at the scaled end, so
        // the pieces follow each other without gaps even when they lie on different tracks.
        const CMTime duration = CMTime::fromSeconds(length / speeds[i], 48000);
        // The range to scale is where the piece has just been inserted, still at its old length. A
        // piece at speed 1 is left unscaled. Without a chosen piece the comparison with the empty
        // optional is false for every i.
        if (speeds[i] != 1) track->scaleTimeRange({cursor, piece}, duration, i == varispeed);
        cursor = cursor + duration;
    }
    return composition;
}

std::vector<double> heard(const Ref<AVMutableComposition>& composition, AVAudioTimePitchAlgorithm pitch) {
    SoundRenderer renderer(composition->tracks(), nullptr, {}, pitch);
    std::vector<double> samples;
    const auto count = qint64(composition->duration().seconds() * 48000);
    // The blocks are read in order and without gaps, 960 frames or 20 ms at a time. The samples of
    // two channels alternate, and only the first channel is kept.
    for (qint64 first = 0; first < count; first += 960) {
        const float* block = renderer.read(first, 960);
        for (int i = 0; i < 960; ++i)
            samples.push_back(block[2 * i]);
    }
    // The last block may reach beyond the end of the composition; the surplus is cut off.
    samples.resize(std::size_t(count));
    return samples;
}

} // namespace

TEST(Pitch, StaysOrFollowsTheSpeed) {
    const Clips clips;
    const QUrl tone = clips.sound("tone.wav", 4, [](double time) { return wave(440, time); });
    for (const double speed : {0.5, 2.0}) {
        const auto composition = inPieces(tone, 4, {speed});
        // The 4 s last 4 / speed, so this is the middle: 4 s at half speed, 1 s at double speed.
        // Measuring there keeps clear of the start and the end.
        const double middle = 2 / speed;
        const auto varispeed = heard(composition, AVAudioTimePitchAlgorithm::varispeed);
        EXPECT_NEAR(toneIn(varispeed, 440 * speed, middle - 0.2, middle + 0.2), 0.5, 0.03) << speed;
        // The tone must stay at 440 and also be gone from where varispeed would put it, 880 at
        // double speed and 220 at half.
        const auto spectral = heard(composition, AVAudioTimePitchAlgorithm::spectral);
        EXPECT_NEAR(toneIn(spectral, 440, middle - 0.2, middle + 0.2), 0.5, 0.06) << speed;
        EXPECT_LT(toneIn(spectral, 440 * speed, middle - 0.2, middle + 0.2), 0.02) << speed;
    }
    // Nothing touches what plays at its own speed.
    const auto plain = heard(inPieces(tone, 4, {1}), AVAudioTimePitchAlgorithm::spectral);
    // A step of 997 is 37 more than a block, so the samples looked at wander through the blocks
    // instead of sitting at one place in each.
    for (std::size_t i = 0; i < plain.size(); i += 997)
        ASSERT_NEAR(plain[i], wave(440, double(i) / 48000), 1e-4);
}

TEST(Pitch, ACurveHasNoJointsAndKeepsTime) {
    const Clips clips;
    const std::vector<double> speeds = {1, 1.2, 1.5, 1.9, 2.4, 3, 2.4, 1.9, 1.5, 1.2, 1, 0.8, 0.6, 0.5, 0.6, 0.8};
    const QUrl tone = clips.sound("tone.wav", 4, [](double time) { return wave(300, time); });
    const auto samples = heard(inPieces(tone, 0.25, speeds), AVAudioTimePitchAlgorithm::spectral);
    // The steepest place of the wave.
    const double steepest = 0.5 * 2 * std::numbers::pi * 300 / 48000;
    // The first and last 10 ms are left out, so only the joints and the inside of the pieces
    // count.
    for (std::size_t i = 480; i + 480 < samples.size(); ++i)
        ASSERT_LT(std::abs(samples[i] - samples[i - 1]), 1.5 * steepest) << double(i) / 48000;

    // A beep in each piece is heard where the piece says.
    const QUrl beeps = clips.sound("beeps.wav", 4, [](double time) {
        return std::fmod(time, 0.25) >= 0.125 && std::fmod(time, 0.25) < 0.175 ? wave(1000, time) : 0;
    });
    const auto rhythm = heard(inPieces(beeps, 0.25, speeds), AVAudioTimePitchAlgorithm::spectral);
    double start = 0;
    for (const double speed : speeds) {
        const double expected = start + 0.125 / speed;
        // The search starts a little inside the piece, so that a remainder of the piece before
        // isn't taken for the beep. At speed 0.5 it starts 0.06 s in and should stop near 0.25 s.
        auto place = std::size_t((start + 0.03 / speed) * 48000);
        while (place < rhythm.size() && std::abs(rhythm[place]) < 0.2)
            ++place;
        EXPECT_NEAR(double(place) / 48000, expected, 0.02) << speed;
        start += 0.25 / speed;
    }
}

TEST(Pitch, OnePieceFollowsItsSpeedAndTheOthersDoNot) {
    const Clips clips;
    const QUrl tone = clips.sound("tone.wav", 6, [](double time) { return wave(440, time); });
    // The steepest slope is that of the higher tone, 880, since one of the pieces is heard there.
    const double steepest = 0.5 * 2 * std::numbers::pi * 880 / 48000;
    for (const std::size_t tracks : {1u, 2u}) {
        for (const std::size_t varispeed : {0u, 1u, 2u}) {
            const auto samples =
                heard(inPieces(tone, 2, {2, 2, 2}, tracks, varispeed), AVAudioTimePitchAlgorithm::spectral);
            for (std::size_t i = 0; i < 3; ++i) {
                // Each piece of 2 s takes 1 s at double speed, so piece i has its middle at i +
                // 0.5. As 440 + 880 is 1320, the difference below gives the tone that must not be
                // heard.
                const double frequency = i == varispeed ? 880 : 440, middle = double(i) + 0.5;
                EXPECT_NEAR(toneIn(samples, frequency, middle - 0.2, middle + 0.2), 0.5, 0.06) << varispeed << i;
                EXPECT_LT(toneIn(samples, 1320 - frequency, middle - 0.2, middle + 0.2), 0.02) << varispeed << i;
            }
            for (std::size_t i = 480; i + 480 < samples.size(); ++i)
                ASSERT_LT(std::abs(samples[i] - samples[i - 1]), 1.2 * steepest) << "a click at " << double(i) / 48000;
        }
    }
}

// The clips of a page lie on two tracks, so that they can overlap.
TEST(Pitch, ACutIsNotHeard) {
    const Clips clips;
    const QUrl picked = clips.sound("picked.wav", 4, [](double time) { return wave(440, time); });
    // Films are looked at before the project takes them.
    ASSERT_FALSE(make<AVURLAsset>(picked)->tracks(AVMediaType::audio).empty());
    // The file gets another name after it has been opened once, so the pieces must be read from
    // the new place. The name is resolved against the old address and so stays in the same folder.
    const QUrl tone = picked.resolved(QUrl(u"tone.wav"_s));
    ASSERT_TRUE(QFile::rename(picked.toLocalFile(), tone.toLocalFile()));
    const double steepest = 0.5 * 2 * std::numbers::pi * 440 / 48000;
    // Pieces of 1.3 s hold 572 whole waves of 440, so every cut falls between two waves, and a
    // step above the limit comes from the joining. The cuts cover equal speeds, changing speeds
    // and plain speed beside double.
    const std::vector<std::vector<double>> cuts = {{2, 2, 2}, {0.5, 0.5}, {2, 1.5, 2}, {1, 2, 1}};
    for (const std::vector<double>& speeds : cuts) {
        const auto samples = heard(inPieces(tone, 1.3, speeds, 2), AVAudioTimePitchAlgorithm::spectral);
        for (std::size_t i = 480; i + 480 < samples.size(); ++i)
            ASSERT_LT(std::abs(samples[i] - samples[i - 1]), 1.2 * steepest)
                << speeds[0] << ", " << speeds[1] << " at " << double(i) / 48000;
    }
}
