#include "PhotoEditorKit/BasePicture.h"
#include "PhotoEditorKit/RestingPicture.h"
#include "animated-image/stripedPng.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/filters/Pictures.h"
#include "tests/support/TestClock.h"

#include <QDir>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

QImage translucent() {
    QImage image(300, 517, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            image.setPixelColor(x, y, QColor(x % 256, y % 256, 90, (x + y) % 256));
    return image;
}

std::vector<QImage> pictures() {
    const QImage opaque = photo(400, 300)->pixels();
    return {opaque, translucent(), opaque.convertToFormat(QImage::Format_Grayscale8), opaque.copy(0, 0, 1, 1)};
}

} // namespace

TEST(StripedPng, isAnOrdinaryFile) {
    for (const QImage& picture : pictures()) {
        const QByteArray file = stripedPng(make<CGImage>(picture));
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

// The file has no name, but the process still knows it.
TEST(RestingPicture, aDiskThatGivesNothingBackIsTold) {
    const auto picture = make<BasePicture>(photo(400, 300));
    EXPECT_FALSE(picture->isLost());
    picture->rest();
    EXPECT_TRUE(runUntil([&] { return picture->isResting(); }));
    for (const QFileInfo& open : QDir(u"/proc/self/fd"_s).entryInfoList(QDir::Files | QDir::System)) {
        if (QFile::symLinkTarget(open.filePath()).contains(u"/photo-"_s)) QFile::resize(open.filePath(), 0);
    }
    EXPECT_TRUE(picture->isLost());
    EXPECT_EQ(picture->pixels()->width(), 400) << "the program goes on";
}
