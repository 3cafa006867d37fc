#include "platform/media/AVAsset.h"
#include "platform/media/AVAudioMix.h"
#include "platform/media/AVMutableComposition.h"
#include "platform/media/AVVideoComposition.h"
#include "tests/media/Clips.h"

TEST(Export, WritesEveryPictureOnce) {
    const Clips clips;
    const QUrl film = clips.film("film.mov", 90);
    const auto asset = make<AVURLAsset>(film);
    ASSERT_EQ(asset->tracks().size(), 1u);
    EXPECT_EQ(asset->duration(), CMTime(3, 1));
    const std::vector<int> all = numbers(film);
    ASSERT_EQ(all.size(), 90u);
    for (int i = 0; i < 90; ++i)
        EXPECT_EQ(all[std::size_t(i)], i);

    const auto session = AVAssetExportSession::create(asset, AVAssetExportPreset::highestQuality);
    session->outputURL = clips.url("out.mov");
    EXPECT_EQ(run(session), AVAssetExportSessionStatus::completed)
        << (session->error() ? session->error()->what() : "");
    EXPECT_EQ(numbers(clips.url("out.mov")), all);
}
