#include "platform/foundation/Semaphore.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVAssetWriter.h"
#include "platform/media/CVPixelBuffer.h"
#include "tests/media/Clips.h"

#include <thread>

TEST(Writer, AStillBecomesAFilm) {
    const Clips clips;
    const auto writer = make<AVAssetWriter>(clips.url("still.mov"), QSize(320, 180));
    ASSERT_TRUE(writer->startWriting());
    const auto still = make<CVPixelBuffer>(numberedPicture(5, {320, 180}));
    for (int i = 0; i < 150; ++i) {
        while (!writer->isReadyForMoreMediaData())
            std::this_thread::yield();
        ASSERT_TRUE(writer->append(still, {i, 30}));
    }
    writer->endSession({150, 30});
    Semaphore isDone(0);
    writer->finishWriting([&] { isDone.signal(); });
    isDone.wait();
    EXPECT_EQ(writer->status(), AVAssetWriterStatus::completed);
    EXPECT_EQ(numbers(clips.url("still.mov")), std::vector<int>(150, 5));
    EXPECT_EQ(make<AVURLAsset>(clips.url("still.mov"))->duration(), CMTime(5, 1));
    EXPECT_FALSE(writer->append(still, {6, 1}));
}

// Whoever records draws on the same buffer again.
TEST(Writer, KeepsWhatWasAppended) {
    const Clips clips;
    const auto writer = make<AVAssetWriter>(clips.url("film.mov"), QSize(320, 180));
    ASSERT_TRUE(writer->startWriting());
    const auto buffer = make<CVPixelBuffer>(CGSize{320, 180});
    for (int i = 0; i < 8; ++i) {
        const QImage picture = numberedPicture(i, {320, 180});
        std::copy_n(picture.constBits(), picture.sizeInBytes(), buffer->baseAddress());
        writer->append(buffer, {i * i, 30});
    }
    writer->endSession({64, 30});
    Semaphore isDone(0);
    writer->finishWriting([&] { isDone.signal(); });
    isDone.wait();
    const std::vector<Picture> shown = pictures(clips.url("film.mov"));
    ASSERT_EQ(shown.size(), 8u);
    for (int i = 0; i < 8; ++i) {
        EXPECT_EQ(numberOn(shown[std::size_t(i)].image), i);
        EXPECT_NEAR(shown[std::size_t(i)].time, i * i / 30.0, 1e-4);
    }
    EXPECT_NEAR(make<AVURLAsset>(clips.url("film.mov"))->duration().seconds(), 64 / 30.0, 1e-3);
}

TEST(Writer, ACancelledFilmIsGone) {
    const Clips clips;
    {
        const auto writer = make<AVAssetWriter>(clips.url("film.mov"), QSize(320, 180));
        ASSERT_TRUE(writer->startWriting());
        writer->append(make<CVPixelBuffer>(CGSize{320, 180}), CMTime::zero);
        writer->cancelWriting();
        while (writer->status() != AVAssetWriterStatus::cancelled)
            std::this_thread::yield();
    }
    EXPECT_TRUE(clips.names().isEmpty());
    EXPECT_FALSE(make<AVAssetWriter>(clips.url("no/folder.mov"), QSize(320, 180))->startWriting());
}
