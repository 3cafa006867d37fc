/*
 * Draws into small bitmaps and checks single pixels whose values can be worked out by hand. The
 * tests go through transforms, clips, blend modes, patterns, scaling, gradients and shadows, and
 * then through images as raw bytes, stretched frames and packed pixels. The helper pixel takes a
 * new snapshot on each call, so it can be used between drawing steps. Edges mostly fall on whole
 * pixels, so that exact colours can be expected; tolerances stand where coverage or rounding comes
 * in.
 */
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

#include <QPainter>

#include <numbers>

namespace {

QRgb pixel(const CGContext& context, int x, int y) {
    // The conversion turns premultiplied pixels into straight colours, so half-clear red reads as
    // full red with half alpha. Untouched pixels read as 0.
    return context.makeImage()->pixels().convertToFormat(QImage::Format_ARGB32).pixel(x, y);
}

Ref<CGImage> checkerboard(int size) {
    QImage image(size, size, QImage::Format_RGB32);
    // Gives a checkerboard for even sizes only: then i has the parity of the column and i / size
    // adds the row. With an odd size the rows would cancel out and leave stripes. The top left
    // pixel is black.
    for (int i = 0; i < size * size; ++i)
        image.setPixel(i % size, i / size, (i + i / size) % 2 ? 0xFFFFFFFF : 0xFF000000);
    return make<CGImage>(image);
}

TEST(Context, PutsEachNewStepBeforeTheOthers) {
    CGContext context(20, 20);
    context.translateBy(10, 0);
    context.scaleBy(2, 2);
    // A point p lands at 2p + 10 across, so 1 to 3 becomes 12 to 16. Were the scale applied last,
    // the square would start at 22, outside of the bitmap.
    context.fill(CGRect(1, 1, 2, 2), UIColor(1, 0, 0));
    EXPECT_EQ(pixel(context, 12, 2), 0xFFFF0000);
    EXPECT_EQ(pixel(context, 15, 5), 0xFFFF0000);
    EXPECT_EQ(pixel(context, 11, 2), 0u);
    EXPECT_EQ(pixel(context, 16, 2), 0u);
    EXPECT_EQ(context.ctm(), (CGAffineTransform{2, 0, 0, 2, 10, 0}));
}

TEST(Context, BlendsOnlyInsideTheClipAlsoWithItsOwnModes) {
    for (const auto mode : {CGBlendMode::normal, CGBlendMode::multiply, CGBlendMode::luminosity}) {
        CGContext context(20, 20);
        context.fill(CGRect(0, 0, 20, 20), UIColor(0, 1, 0));
        context.saveGState();
        context.clip(CGPath::oval({5, 5, 10, 10}));
        context.setBlendMode(mode);
        context.fill(CGRect(0, 0, 20, 20), UIColor(0.5, 0, 0));
        context.restoreGState();
        // This corner lies within the oval's bounding box but outside of the oval, so clipping to
        // the box alone would fail.
        EXPECT_EQ(pixel(context, 5, 5), 0xFF00FF00) << int(mode);
        EXPECT_NE(pixel(context, 10, 10), 0xFF00FF00) << int(mode);
        context.fill(CGRect(0, 0, 2, 2), UIColor(0, 0, 1));
        // Shows that both clip and mode were restored: the clip would keep blue out of this
        // corner, and multiply would turn it black on green.
        EXPECT_EQ(pixel(context, 0, 0), 0xFF0000FF) << "the state came back";
    }
}

TEST(Context, SoftensEdgesUnlessToldOtherwise) {
    for (const bool isSoft : {true, false}) {
        CGContext context(4, 4);
        context.setShouldAntialias(isSoft);
        context.fill(CGPath::rect({0, 0, 2.4, 4}), UIColor::black());
        EXPECT_EQ(qAlpha(pixel(context, 1, 1)), 255);
        // The edge at 2.4 covers 0.4 of this column, and 0.4 * 255 = 102. Without softening the
        // pixel's centre at 2.5 decides, and it lies outside.
        EXPECT_NEAR(qAlpha(pixel(context, 2, 1)), isSoft ? 102 : 0, 2);
    }
}

TEST(Context, TilesPatternsFromTheCornerOfTheBitmapWhateverTheTransform) {
    const auto tile = UIGraphicsImageRenderer({4, 4}, 1).image([](CGContext& context) {
        context.fill(CGRect(0, 0, 4, 4), UIColor(0, 0, 1));
        context.fill(CGRect(0, 0, 1, 4), UIColor(1, 0, 0));
    });
    const auto striped = UIColor::pattern(tile);
    for (const double angle : {0.0, std::numbers::pi / 2}) {
        CGContext context(40, 40);
        context.translateBy(20.0, 20.0);
        context.rotate(angle);
        context.scaleBy(1.5, 1.5);
        context.fill(CGRect(-13, -13, 26, 26), striped);
        // The square reaches 19.5 pixels to each side of the centre, so this row is covered at
        // both angles. Stripes that turned or grew with the transform would not repeat every 4
        // pixels across.
        for (int x = 4; x < 36; ++x)
            EXPECT_EQ(pixel(context, x, 17), x % 4 ? 0xFF0000FF : 0xFFFF0000) << x;
    }
}

TEST(Context, ShrinksByAveragingAllPixels) {
    const auto board = checkerboard(64);
    for (const double size : {32.0, 16.0, 5.0}) {
        CGContext context(32, 32);
        context.draw(board, {0, 0, size, size});
        // Half of the pixels are white, so the mean is 127.5 at each size. Picking only a few of
        // them would give something near black or white at some size.
        EXPECT_NEAR(qRed(pixel(context, 2, 2)), 128, 2) << size;
    }
    CGContext sharp(128, 128);
    sharp.setInterpolationQuality(CGInterpolationQuality::none);
    sharp.draw(board, {0, 0, 128, 128});
    // Each square of the board becomes 2 by 2 pixels, so the border falls between 1 and 2 and
    // nothing is mixed.
    EXPECT_EQ(pixel(sharp, 1, 1), 0xFF000000);
    EXPECT_EQ(pixel(sharp, 2, 1), 0xFFFFFFFF);
}

TEST(Context, KeepsItsColorUpToTheEdgesOfWhatItShrinks) {
    QImage disc(200, 200, QImage::Format_ARGB32_Premultiplied);
    disc.fill(Qt::transparent);
    const QColor color(230, 180, 120);
    {
        // The painter has to end with this block, before the image is handed on. It draws without
        // antialiasing, so the disc is either full or clear.
        QPainter painter(&disc);
        painter.setPen(Qt::NoPen);
        painter.setBrush(color);
        painter.drawEllipse(10, 10, 180, 180);
    }
    for (const double size : {130.0, 80.0, 33.0}) {
        CGContext context(130, 130);
        context.draw(make<CGImage>(disc), {0, 0, size, size});
        const QImage pixels = context.makeImage()->pixels().convertToFormat(QImage::Format_ARGB32);
        int brightest = 0, darkest = 255;
        for (int i = 0; i < 130 * 130; ++i) {
            const QRgb seen = pixels.pixel(i % 130, i / 130);
            // Only full pixels count. Their colour must not be darkened by the clear surroundings,
            // nor brightened by a filter that overshoots at the edge.
            if (qAlpha(seen) < 255) continue;
            brightest = std::max(brightest, qGreen(seen));
            darkest = std::min(darkest, qGreen(seen));
        }
        EXPECT_NEAR(brightest, color.green(), 2) << size;
        EXPECT_NEAR(darkest, color.green(), 2) << size;
    }
}

TEST(Context, PaintsGradientsBetweenTheirEndsOnlyWithHardEdges) {
    CGContext context(40, 10);
    const UIColor red(1, 0, 0), blue(0, 0, 1);
    // Two stops at 0.5 make the change sudden, in the middle between 10 and 30. Before the start
    // and from the end on nothing is painted.
    context.drawLinearGradient({{red, red, blue, blue}, {0, 0.5, 0.5, 1}}, {10, 0}, {30, 0});
    EXPECT_EQ(pixel(context, 9, 5), 0u);
    EXPECT_EQ(pixel(context, 10, 5), 0xFFFF0000);
    EXPECT_EQ(pixel(context, 19, 5), 0xFFFF0000);
    EXPECT_EQ(pixel(context, 20, 5), 0xFF0000FF);
    EXPECT_EQ(pixel(context, 30, 5), 0u);

    CGContext ring(40, 40);
    ring.drawRadialGradient({{red, blue}}, {20, 20}, 5, 15);
    EXPECT_EQ(pixel(ring, 20, 20), 0u);
    // The pixel's centre is about 6.5 from the middle, so it lies 0.15 of the way from radius 5 to
    // 15 and is still mostly red. Inside of radius 5 the ring stays clear.
    EXPECT_GT(qRed(pixel(ring, 26, 20)), 200);
    EXPECT_GT(qBlue(pixel(ring, 33, 20)), 200);
    EXPECT_EQ(pixel(ring, 37, 20), 0u);
}

TEST(Context, ThrowsShadowsInItsOwnPointsAlsoFromOutsideOfTheClip) {
    QImage pixels(80, 80, QImage::Format_ARGB32_Premultiplied);
    pixels.fill(Qt::white);
    CGContext context(pixels, 2);
    context.clip(CGRect(0, 20, 40, 20));
    context.rotate(std::numbers::pi / 2);
    context.scaleBy(3, 3);
    // The offset is in points of the bitmap: neither the rotation nor the threefold scale applies
    // to it, but the 2 pixels per point do.
    context.setShadow({0, 20}, 0, UIColor(1, 0, 0));
    // Seen upright: from (10, 0) to (20, 10), above the clip.
    context.fill(CGRect(0, -20.0 / 3, 10.0 / 3, 10.0 / 3), UIColor(0, 0, 1));
    EXPECT_EQ(pixel(context, 30, 10), 0xFFFFFFFF);
    // The shape covers rows 0 to 20 and is clipped away, as the clip starts at row 40. Its shadow
    // falls 40 pixels lower, on rows 40 to 60, and has to be drawn although its caster is not
    // seen.
    EXPECT_EQ(pixel(context, 30, 50), 0xFFFF0000);
    EXPECT_EQ(pixel(context, 30, 70), 0xFFFFFFFF);
    EXPECT_EQ(pixel(context, 10, 50), 0xFFFFFFFF);

    context.setShadow({0, 0}, 8, UIColor::black());
    context.setBlendMode(CGBlendMode::multiply);
    context.fill(CGRect(10, -10.0 / 3, 2, 2), UIColor(0, 1, 1));
    // The shape covers pixels 8 to 20 across and 60 to 72 down. Multiplied with white it stays
    // pure cyan; a black shadow below it would darken that.
    EXPECT_EQ(pixel(context, 14, 66), 0xFF00FFFF) << "the shadow does not show through";
    EXPECT_LT(qRed(pixel(context, 14, 58)), 250) << "but around it";
}

TEST(Context, PaintsOnTheMemoryOfOthers) {
    // Rows are 24 bytes apart but hold only 16, and the last one needs no padding: 3 * 24 + 16 =
    // 88.
    std::vector<uchar> rgba(4 * 4 * 4 + 8 * 3), gray(16);
    {
        CGContext(rgba.data(), 4, 4, 24, CGBitmapInfo::rgba()).fill(CGRect(1, 1, 1, 1), UIColor(1, 0.2, 0, 0.5));
        CGContext(gray.data(), 4, 4, 4, CGBitmapInfo::gray()).fill(CGRect(1, 1, 1, 1), UIColor::gray(0.6));
    }
    // Row 1, column 1 starts at byte 24 + 4. The bytes are premultiplied: red 1 * 0.5 gives 128,
    // green 0.2 * 0.5 gives 26.
    EXPECT_NEAR(rgba[24 + 4], 128, 1);
    EXPECT_NEAR(rgba[24 + 5], 26, 1);
    EXPECT_EQ(rgba[24 + 6], 0);
    EXPECT_NEAR(rgba[24 + 7], 128, 1);
    EXPECT_EQ(gray[5], 153);
    EXPECT_EQ(gray[6], 0);
    // The 16 bytes would be enough for this size, so it is the layout that is refused.
    EXPECT_THROW(CGContext(gray.data(), 2, 2, 8, {CGBitmapInfo::Alpha::first, CGBitmapInfo::ByteOrder::little}),
                 std::invalid_argument);
    EXPECT_THROW(CGContext(0, 5), std::invalid_argument);
}

TEST(Image, GivesAndTakesRawPixelsInEveryLayout) {
    const QRgb halfRed = qRgba(128, 0, 64, 128);
    QImage pixels(1, 1, QImage::Format_ARGB32_Premultiplied);
    *reinterpret_cast<QRgb*>(pixels.bits()) = halfRed;
    const auto image = make<CGImage>(pixels);
    using Alpha = CGBitmapInfo::Alpha;
    using Order = CGBitmapInfo::ByteOrder;
    // Little order reverses the four bytes of a pixel. The straight layouts divide by alpha: 128 /
    // 128 becomes ff and 64 / 128 becomes 7f.
    const std::pair<CGBitmapInfo, const char*> layouts[] = {{{Alpha::premultipliedLast, Order::big}, "80004080"},
                                                            {{Alpha::premultipliedLast, Order::little}, "80400080"},
                                                            {{Alpha::premultipliedFirst, Order::big}, "80800040"},
                                                            {{Alpha::premultipliedFirst, Order::little}, "40008080"},
                                                            {{Alpha::last, Order::big}, "ff007f80"},
                                                            {{Alpha::first, Order::big}, "80ff007f"}};
    for (const auto& [info, hex] : layouts) {
        const QByteArray bytes = image->bytes(info);
        EXPECT_EQ(bytes.toHex(), hex);
        // A row of 6 bytes holds a pixel of 4, so the additional bytes must be skipped and not
        // read as colour.
        const auto back = CGImage::fromBytes(bytes + "rest", 1, 1, 6, info);
        ASSERT_TRUE(back);
        EXPECT_EQ(*reinterpret_cast<const QRgb*>(back->pixels().constBits()), halfRed) << hex;
    }
    // Two rows of 4 bytes need 8, and there are 7.
    EXPECT_FALSE(CGImage::fromBytes("1234567", 1, 2, 4, CGBitmapInfo::rgba()));
    EXPECT_FALSE(image->cropping({1, 0, 4, 4}));
}

TEST(Image, KeepsItsBordersWhenItStretches) {
    const auto frame = UIGraphicsImageRenderer({9, 9}, 1).image([](CGContext& context) {
        context.fill(CGRect(0, 0, 9, 9), UIColor(1, 0, 0));
        context.fill(CGRect(3, 3, 3, 3), UIColor(0, 0, 1));
    });
    CGContext context(30, 30);
    frame->resizableImage({3, 3, 3, 3})->draw(context, {0, 0, 30, 30});
    // The borders stay 3 pixels wide and only the middle grows, to 3 until 27. Plain scaling would
    // make them 10 wide.
    EXPECT_EQ(pixel(context, 2, 15), 0xFFFF0000);
    EXPECT_EQ(pixel(context, 3, 15), 0xFF0000FF);
    EXPECT_EQ(pixel(context, 26, 26), 0xFF0000FF);
    EXPECT_EQ(pixel(context, 27, 26), 0xFFFF0000);
}

} // namespace

TEST(Image, IsTheSameWhenItIsPacked) {
    QImage letters(300, 101, QImage::Format_ARGB32_Premultiplied);
    letters.fill(Qt::transparent);
    QPainter painter(&letters);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setBrush(QColor(200, 90, 30));
    painter.drawEllipse(QRectF(20.3, 10, 90, 70));
    painter.end();
    // Not const, since the packed pixels are moved out of it below.
    auto packed = PackedPixels::of(letters);
    ASSERT_TRUE(packed);
    const auto whole = make<CGImage>(letters), image = make<CGImage>(std::move(*packed));
    EXPECT_EQ(image->pixels(), letters);
    EXPECT_NE(image->key(), whole->key());
    // Whatever was asked for before.
    const std::vector<std::pair<int, int>> sizes{{0, 0}, {2, 2}, {5, 4}, {1, 0}, {7, 7}};
    for (const auto& [across, down] : sizes)
        whole->reduced(across, down);
    // Asks in the opposite order from the loop before, so a result that depended on earlier
    // requests would differ between the two images.
    for (auto size = sizes.rbegin(); size != sizes.rend(); ++size) {
        const auto [across, down] = *size;
        const auto expected = whole->reduced(across, down), reduced = image->reduced(across, down);
        EXPECT_EQ(reduced.pixels, expected.pixels) << across;
        EXPECT_EQ(reduced.across, expected.across) << across;
    }

    QImage photo(300, 100, QImage::Format_RGB32);
    // Neighbouring pixels differ all over the photo, so packing has nothing to gain and gives no
    // result.
    for (int i = 0; i < 30'000; ++i)
        photo.setPixel(i % 300, i / 300, QRgb(i * 7919));
    EXPECT_FALSE(PackedPixels::of(photo)) << "it would take no less";
}
