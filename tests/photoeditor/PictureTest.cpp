/*
 * Sends pictures out of memory and back, once as PNG bytes and once as a RestingPicture, and
 * compares the pixels. Both round trips run over the same small set of pictures. The disk tests
 * watch the storage from outside: they search /proc/self/fd for open files with "/photo-" in their
 * link target, so they depend on that folder and on what the process holds open.
 */
#include "PhotoEditorKit/BasePicture.h"
#include "PhotoEditorKit/RestingPicture.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "tests/filters/Pictures.h"
#include "tests/support/FullDisk.h"
#include "tests/support/TestClock.h"

#include <QDir>

#include <gtest/gtest.h>
#include <sys/stat.h>

using namespace Qt::StringLiterals;

namespace {

QImage translucent() {
    QImage image(300, 517, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixelColor(x, y, QColor(x % 256, y % 256, 90, (x + y) % 256));
    // Alpha runs through all values from 0 to 255: at (299, 1) it is 300 % 256 = 44.
    return image;
}

std::vector<QImage> pictures() {
    const QImage opaque = photo(400, 300)->pixels();
    return {opaque, translucent(), opaque.convertToFormat(QImage::Format_Grayscale8), opaque.copy(0, 0, 1, 1)};
}

} // namespace

TEST(PngData, isAnOrdinaryFile) {
    for (const QImage& picture : pictures()) {
        const QByteArray file = pngData(make<CGImage>(picture), PngSize::largeButSoon);
        const Ref<UIImage> read = UIImage::fromData(file);
        ASSERT_TRUE(read) << picture.width();
        // Faint colours lose a little when they are multiplied by their alpha.
        EXPECT_LE(difference(read->cgImage()->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied),
                             picture.convertToFormat(QImage::Format_ARGB32_Premultiplied)),
                  picture.hasAlphaChannel() ? 1 : 0);
    }
}

TEST(RestingPicture, comesBackAsItWas) {
    for (const QImage& picture : pictures()) {
        const auto resting = RestingPicture::of(make<CGImage>(picture));
        ASSERT_TRUE(resting);
        EXPECT_EQ(resting->picture()->pixels(), picture);
    }
}

// Or else the program itself would keep the disk full.
TEST(RestingPicture, takesNoRoomWhereItDoesNotFit) {
    // Reads the open file through its descriptor, which works without a name in any folder. If
    // none is found, the zeroed struct is returned, and the check for a size above 0 stops the
    // test.
    const auto state = [] {
        struct stat file{};
        for (const QString& name : QDir("/proc/self/fd").entryList(QDir::Files | QDir::System)) {
            const QByteArray link = "/proc/self/fd/" + name.toLatin1();
            if (QFile::symLinkTarget(link).contains("/photo-")) ::stat(link, &file);
        }
        return file;
    };
    QImage picture(1000, 128, QImage::Format_RGB32);
    picture.fill(Qt::red);
    ASSERT_TRUE(RestingPicture::of(make<CGImage>(picture)));
    const auto before = state();
    ASSERT_GT(before.st_size, 0);
    picture.fill(Qt::green);
    // Must follow the first measurement, as the limit builds on it. The raw pixels take 1000 * 128
    // * 4 = 512,000 bytes, more than the 200,000 added here.
    const FullDisk disk(rlim_t(before.st_size) + 200'000);
    // st_blocks counts units of 512 bytes, so the 16 allowed below are 8 KiB.
    EXPECT_FALSE(RestingPicture::of(make<CGImage>(picture)));
    // Only whole blocks of the disk are given back.
    EXPECT_LE(state().st_blocks, before.st_blocks + 16);
}

// The file has no name, but the process still knows it.
TEST(RestingPicture, aDiskThatGivesNothingBackIsTold) {
    const auto picture = make<BasePicture>(photo(400, 300));
    EXPECT_FALSE(picture->isLost());
    picture->rest();
    // The file is cut only once the picture rests.
    EXPECT_TRUE(runUntil([&] { return picture->isResting(); }));
    for (const QFileInfo& open : QDir(u"/proc/self/fd"_s).entryInfoList(QDir::Files | QDir::System)) {
        if (QFile::symLinkTarget(open.filePath()).contains(u"/photo-"_s)) QFile::resize(open.filePath(), 0);
    }
    EXPECT_TRUE(picture->isLost());
    EXPECT_EQ(picture->pixels()->width(), 400) << "the program goes on";
}
