/*
 * Builds a silent film of the wanted length, lays the recordings into one audio track at their
 * times and exports the result to the target. Everything is put together in a composition first,
 * and the export writes it out at the end.
 */
#include "tests/speech/spokenFilm.h"

#include "platform/media/AVMutableComposition.h"
#include "tests/media/Clips.h"

#include <gtest/gtest.h>

void makeSpokenFilm(const QUrl& target, double seconds, const std::vector<Spoken>& voices) {
    constexpr int perSecond = 10;
    const Clips clips;
    // Whole frames only: 2.55 s gives 25 frames, so 2.5 s of pictures.
    const auto pictures = make<AVURLAsset>(clips.film("pictures.mov", int(seconds * perSecond), perSecond, {180, 320}));
    const auto film = make<AVMutableComposition>();
    const Ref<AVAssetTrack> video = videoTrack(*pictures);
    film->addMutableTrack(AVMediaType::video)->insertTimeRange(video->timeRange(), *video, CMTime::zero);
    const auto sound = film->addMutableTrack(AVMediaType::audio);
    for (const Spoken& voice : voices) {
        const auto recording = make<AVURLAsset>(voice.sound);
        const Ref<AVAssetTrack> track = audioTrack(*recording);
        // Starts are kept to the millisecond: 1.5 s becomes 1500/1000.
        sound->insertTimeRange(track->timeRange(), *track, CMTime::fromSeconds(voice.start, 1000));
    }
    const auto session = AVAssetExportSession::create(film, AVAssetExportPreset::highestQuality);
    session->outputURL = target;
    EXPECT_EQ(run(session), AVAssetExportSessionStatus::completed);
}
