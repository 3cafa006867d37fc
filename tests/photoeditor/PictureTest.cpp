#include "PhotoEditorKit/BasePicture.h"
#include "PhotoEditorKit/RestingPicture.h"
#include "animated-image/stripedPng.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/filters/Pictures.h"

#include <gtest/gtest.h>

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
