/*
 * Checks how a photo becomes a video that stands still: the size chosen for it, the pictures in
 * the written file, and the error when the file can't be written. Photos are drawn in memory,
 * rendered opaque, written, and read back as pictures.
 */
#include "Vantile/video/StillImageVideo.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/media/Clips.h"
#include "tests/support/WaitFor.h"

#include <QColor>

namespace {

// The upper half is transparent and the lower half reddish. The half is rounded down, so a photo
// one pixel high has no transparent row.
Ref<UIImage> photo(int width, int height, double scale = 1) {
    QImage pixels(width, height, QImage::Format_ARGB32_Premultiplied);
    pixels.fill(QColor(200, 60, 30));
    for (int y = 0; y < height / 2; ++y)
        for (int x = 0; x < width; ++x)
            pixels.setPixel(x, y, 0);
    return make<UIImage>(make<CGImage>(pixels), scale);
}

} // namespace

TEST(StillImageVideo, HasEvenSidesWithinTheLimit) {
    struct Case {
        Ref<UIImage> photo;
        QSize size;
    };
    // In turn: the long side shrinks to 1080; odd sides go up to the next even number; pixels
    // count, not points, at scale 2; and a side that would shrink to about half a pixel still gets
    // 2.
    for (const auto& [photo, size] : {Case{photo(3000, 2000), {1080, 720}}, Case{photo(999, 501), {1000, 502}},
                                      Case{photo(600, 300, 2), {600, 300}}, Case{photo(2000, 1), {1080, 2}}})
        EXPECT_EQ(evenPixelSize(*photo, 1080), size);
}

TEST(StillImageVideo, ShowsThePhotoOnBlackAllTheTime) {
    const Clips clips;
    const QUrl target = clips.file("photo.mov", "what was here before");
    const auto image = renderOpaqueImage(photo(200, 100), {160, 80});
    waitFor(writeStillImageVideoAsync(image, 1.5, 30, target));
    const std::vector<Picture> shown = pictures(target);
    // 1.5 seconds at 30 pictures a second make 45. The text that stood in the file before must be
    // gone, or it couldn't be read as a video.
    ASSERT_EQ(shown.size(), 45u);
    for (const Picture& picture : {shown.front(), shown.back()}) {
        ASSERT_EQ(picture.image.size(), QSize(160, 80));
        // Row 15 lies in the transparent half of the 80 rows and row 65 in the painted one. The
        // limits leave room for what video compression changes.
        EXPECT_LT(qGray(picture.image.pixel(80, 15)), 12);
        const QColor color = picture.image.pixelColor(80, 65);
        EXPECT_NEAR(color.red(), 200, 8);
        EXPECT_NEAR(color.green(), 60, 8);
    }

    waitFor(writeStillImageVideoAsync(image, 0.01, 30, target));
    EXPECT_EQ(pictures(target).size(), 3u) << "a tenth of a second at least";
}

TEST(StillImageVideo, TellsThatItCannotBeWritten) {
    const Clips clips;
    const auto image = renderOpaqueImage(photo(64, 64), {64, 64});
    EXPECT_THROW(waitFor(writeStillImageVideoAsync(image, 1, 30, clips.url("no/folder.mov"))), Error);
    EXPECT_TRUE(clips.names().isEmpty());
}
