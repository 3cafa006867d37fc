/*
 * Looks up symbols, colours and pictures by name and checks that unknown names give nothing. The
 * helper ink adds up the alpha of an image, which makes stroke weights comparable as numbers.
 */
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

namespace {

double ink(const Ref<UIImage>& image) {
    const QImage& pixels = image->cgImage()->pixels();
    double sum = 0;
    for (int y = 0; y < pixels.height(); ++y) {
        for (int x = 0; x < pixels.width(); ++x)
            sum += qAlpha(pixels.pixel(x, y));
    }
    return sum;
}

TEST(Symbols, ComeInEveryWeightAndSize) {
    double last = 0;
    for (int weight = 1; weight <= 9; ++weight) {
        const auto star = UIImage::system("star", {.pointSize = 40, .weight = UIImageSymbolWeight(weight)});
        ASSERT_TRUE(star);
        // Each weight must cover strictly more than the one before at the same point size, so two
        // weights that share a drawing fail.
        EXPECT_GT(ink(star), last);
        last = ink(star);
    }
    const auto arrow = UIImage::system("arrow.right", {.pointSize = 100});
    EXPECT_GT(arrow->size().width, arrow->size().height);
    EXPECT_TRUE(arrow->isTemplate());
    EXPECT_FALSE(arrow->withTintColor(UIColor::white(), UIImageRenderingMode::alwaysOriginal)->isTemplate());
    // The requested pixel size counts here, far above the symbol's 100 points.
    EXPECT_EQ(arrow->cgImage({1536, 1000}, 1)->width(), 1536);
    // Beginnings and extensions of "star" must not match it.
    for (const char* unknown : {"", "sta", "starr", "1", "zzz"})
        EXPECT_FALSE(UIImage::system(unknown)) << unknown;
}

TEST(Catalogue, GivesColoursAndPicturesByName) {
    EXPECT_EQ(UIColor::named("premium_subtitles"), UIColor(1, 0xDE / 255.0, 0x54 / 255.0));
    EXPECT_EQ(UIColor::named("separator"), UIColor::gray(1, 0x14 / 255.0));
    EXPECT_FALSE(UIImage::named("noSuchPicture"));
    EXPECT_FALSE(UIImage::named("../symbols"));
}

} // namespace
