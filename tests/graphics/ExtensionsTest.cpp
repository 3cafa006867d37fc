/*
 * Checks helpers for rectangles, colours, images and outlines against values worked out by hand.
 * Most image tests start from picture, whose red top left quarter shows whether a result was
 * turned or mirrored, or from drawings with known alpha. Outlines are judged by how many contours
 * and corners they have and by single points inside or outside of them.
 */
#include "PellamFoundation/HexColors.h"
#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/RoundedRectUnion.h"
#include "PellamFoundation/shapeToCutOut.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

#include <numbers>

namespace {

TEST(Rects, FitFillAndRoundAsPagesExpect) {
    const CGRect box(7, 9, 100, 100);
    // The result lies in the box's own coordinates, so the origin 7, 9 does not appear in it.
    EXPECT_EQ(aspectFitRect(box, 2), CGRect(0, 25, 100, 50));
    EXPECT_EQ(aspectFillRect(box, 2), CGRect(-50, 0, 200, 100));
    // A ratio that is not a number gives an empty rectangle in the middle, not one with NaN in it.
    EXPECT_EQ(aspectFitRect(box, std::nan("")), CGRect(50, 50, 0, 0));
    EXPECT_EQ(centered(box, {0, 0}), CGRect(-50, -50, 100, 100));
    EXPECT_EQ(roundedInward({1.2, -1.2, 3.9, 3.9}), CGRect(2, -1, 3, 3));
    // An infinite side becomes 0, while the other side is still rounded down.
    EXPECT_EQ(roundedInward({0, 0, std::numeric_limits<double>::infinity(), 1.5}), CGRect(0, 0, 0, 1));
    EXPECT_EQ(distance(box, CGPoint{10, 6}), 3);
    EXPECT_EQ(distance(box, CGPoint{50, 50}), 0);
    // The box ends at 107 and 109, so the point is 3 and 4 away, which makes 5 along the diagonal.
    EXPECT_EQ(distance(box, CGPoint{110, 113}), 5);
}

TEST(Rects, ProjectWithoutPerspectiveSinceTheyLieInThePlane) {
    auto turned = CATransform3D::rotation(std::numbers::pi / 3, 0, 1, 0);
    // Would bring one side closer and change the width if it were used; only the turn may count,
    // 100 * cos(60°) = 50.
    turned.m34 = -0.002;
    const CGRect box = projectedBoundingRect(turned, {-50, -50, 100, 100});
    EXPECT_NEAR(box.width(), 50, 1e-9);
    EXPECT_NEAR(box.height(), 100, 1e-9);
}

TEST(Colors, ComeFromNumbers) {
    EXPECT_EQ(rgb(0xFF8000), UIColor(1, 128 / 255.0, 0));
    EXPECT_EQ(rgba(0xC4C4C420), UIColor::gray(0xC4 / 255.0, 0x20 / 255.0));
    EXPECT_TRUE(isDark(UIColor::gray(0.5)));
    EXPECT_FALSE(isDark(UIColor::gray(0.6)));
    // The same grey given as three channels counts as dark, while as a single grey value it does
    // not. The two kinds of colour are judged differently, so they cannot share one path.
    EXPECT_TRUE(isDark(UIColor(0.6, 0.6, 0.6)));
    EXPECT_FALSE(isDark(rgb(0xFFDE54)));
}

Ref<UIImage> picture(double width, double height) {
    return UIGraphicsImageRenderer({width, height}, 1).image([&](CGContext& context) {
        context.fill(CGRect(0, 0, width, height), UIColor(0, 0, 1));
        context.fill(CGRect(0, 0, width / 2, height / 2), UIColor(1, 0, 0));
    });
}

TEST(Images, ResizeWholeAndUpright) {
    const auto image = picture(400, 200);
    const auto quality = CGInterpolationQuality::medium;
    // Covering scales by the larger of 192 / 400 and 192 / 200 and cuts nothing off, so the width
    // goes past the box. Fitting inside takes the smaller.
    EXPECT_EQ(resizedImage(image, {192, 192}, ResizeMode::cover, quality)->size(), (CGSize{384, 192}));
    EXPECT_EQ(resizedImage(image, {192, 192}, ResizeMode::fitInside, quality)->size(), (CGSize{192, 96}));
    EXPECT_EQ(resizedImage(image, CGSize{50, 70}, quality)->size(), (CGSize{50, 70}));
    EXPECT_FALSE(resizedImage(image, CGSize{0, 70}, quality));
    EXPECT_FALSE(resizedImage(image, {0, 0}, ResizeMode::fitInside, quality));

    // Stored lying, seen standing: the red quarter belongs to the top right.
    const auto turned = make<UIImage>(image->cgImage(), 2, UIImageOrientation::right);
    EXPECT_EQ(aspectRatio(turned), 0.5);
    for (const auto& resized :
         {resizedImage(turned, CGSize{100, 200}, quality), resizedByDrawing(turned, {50, 200}), upright(turned)}) {
        const QImage& pixels = resized->cgImage()->pixels();
        // Twice as high as wide shows that the pixels themselves were turned, not only marked as
        // turned.
        EXPECT_EQ(pixels.width() * 2, pixels.height());
        EXPECT_EQ(pixels.pixel(pixels.width() * 3 / 4, pixels.height() / 4), 0xFFFF0000);
        EXPECT_EQ(pixels.pixel(pixels.width() / 4, pixels.height() / 4), 0xFF0000FF);
    }
    EXPECT_EQ(resizedByDrawing(turned, {50, 200})->scale(), 2);
}

TEST(Images, InvertTrimAndCleanByAlpha) {
    const auto image = UIGraphicsImageRenderer({20, 10}, 2).image([](CGContext& context) {
        context.fill(CGRect(2, 3, 10, 4), UIColor(1, 0, 0, 0.4));
        context.fill(CGRect(4, 4, 2, 1), UIColor(0, 1, 0));
    });
    const auto alpha = [](const Ref<UIImage>& image, int x, int y) {
        return qAlpha(image->cgImage()->pixels().pixel(x, y));
    };
    const auto inverted = invertingAlpha(image);
    EXPECT_EQ(inverted->size(), image->size());
    EXPECT_EQ(alpha(inverted, 0, 0), 255);
    // The faint red has alpha 0.4 * 255 = 102, and 255 - 102 = 153. At scale 2, pixel 5, 7 lies at
    // point 2.5, 3.5, inside the red but outside the green.
    EXPECT_EQ(alpha(inverted, 5, 7), 153);
    EXPECT_EQ(alpha(inverted, 9, 9), 0);

    const auto letters = [](const QColor& ink, const QColor& ground) {
        QImage pixels(40, 40, QImage::Format_ARGB32_Premultiplied);
        pixels.fill(ground);
        for (int i = 0; i < 400; ++i)
            pixels.setPixelColor(10 + i % 20, 10 + i / 20, ink);
        return make<UIImage>(make<CGImage>(pixels));
    };
    EXPECT_TRUE(isLostOnDark(letters("midnightblue", Qt::transparent)));
    EXPECT_FALSE(isLostOnDark(letters("gold", Qt::transparent)));
    EXPECT_FALSE(isLostOnDark(letters("midnightblue", "black"))) << "it has a ground of its own";

    const auto any = trimmingTransparentBorders(image, true), solid = trimmingTransparentBorders(image, false);
    // The crop is in pixels while the image's size is in points, hence 20 by 8 against 10 by 4.
    // Without faint pixels only the opaque green counts.
    EXPECT_EQ(any.crop, CGRect(4, 6, 20, 8));
    EXPECT_EQ(any.image->size(), (CGSize{10, 4}));
    EXPECT_EQ(solid.crop, CGRect(8, 8, 4, 2));
    // Inverting an opaque picture leaves it all clear, so there is nothing to trim to.
    EXPECT_FALSE(trimmingTransparentBorders(invertingAlpha(picture(5, 5)), true).image);

    const auto cleaned = edgeCleaned(image);
    // Faint alpha such as 102 goes to nothing and full alpha stays, while 153 is lowered to 40 and
    // not cut off.
    EXPECT_EQ(alpha(cleaned, 5, 7), 0);
    EXPECT_EQ(alpha(cleaned, 9, 9), 255);
    EXPECT_EQ(alpha(edgeCleaned(invertingAlpha(image)), 5, 7), 40);
}

TEST(Images, ASmallShapeCutsOutWithoutStepsAndKeepsThinLines) {
    // Stairs below, one step in seven pixels, and a hair above.
    QImage stairs(70, 60, QImage::Format_ARGB32_Premultiplied);
    stairs.fill(Qt::transparent);
    const auto edge = [](double x) { return 30 + x / 7; };
    for (int x = 0; x < stairs.width(); ++x) {
        stairs.setPixelColor(x, 10, Qt::black);
        // Rounds the slope to whole pixels: column 2 starts at row 30 and column 3 at row 31, as
        // 30 + 3.5 / 7 = 30.5 is rounded up.
        for (int y = int(std::lround(edge(x + 0.5))); y < stairs.height(); ++y)
            stairs.setPixelColor(x, y, Qt::black);
    }
    const auto shape = shapeToCutOut(make<UIImage>(make<CGImage>(stairs)));
    EXPECT_EQ(shape->size(), (CGSize{70, 60}));
    const QImage pixels = shape->cgImage()->pixels();
    const int times = pixels.width() / stairs.width();
    ASSERT_GT(times, 1);
    // Leaves out 10 columns at each side, where the slope has no neighbours to be judged by.
    for (int x = 10 * times; x < 60 * times; ++x) {
        double covered = 0;
        // Starts below the thin line at row 10, which would otherwise count as covered.
        for (int y = 20 * times; y < pixels.height(); ++y)
            covered += qAlpha(pixels.pixel(x, y)) / 255.0;
        // The summed alpha of a column, divided by the enlargement, gives the height of the edge
        // in the old pixels. The stairs are up to half a pixel off the slope, so 0.2 is met only
        // if they were smoothed.
        EXPECT_NEAR(stairs.height() - covered / times, edge((x + 0.5) / times), 0.2) << x;
        EXPECT_GT(qAlpha(pixels.pixel(x, 10 * times + times / 2)), 60);
    }
    const auto large = picture(1200, 800);
    EXPECT_EQ(shapeToCutOut(large), large);
}

std::pair<int, int> contoursAndCorners(const CGPath& path) {
    std::pair<int, int> count;
    for (const auto& element : path.elements()) {
        // Each contour begins with one move and each rounded corner is one curve; straight lines
        // are not counted.
        count.first += element.kind == CGPath::Element::move;
        count.second += element.kind == CGPath::Element::curve;
    }
    return count;
}

TEST(RoundedRectUnion, IsOneOutlineAroundWhatTouches) {
    using Counts = std::pair<int, int>;
    // The gap of 0.004 is meant to be bridged: the two must come out as one outline.
    const CGRect wide(0, 0, 100, 20), narrow(20, 20.004, 60, 20);
    const CGPath capsule = roundedRectUnionPath({wide}, 500);
    EXPECT_EQ(capsule.boundingBox(), wide);
    // A radius of 500 is cut to half the height, 10. The point is about 11.3 from the corner's
    // centre at 10, 10, so it lies outside.
    EXPECT_FALSE(capsule.contains({2, 2}));
    EXPECT_TRUE(capsule.contains({10, 1}));

    const CGPath lines = roundedRectUnionPath({wide, narrow}, 4);
    // Four corners at the top rectangle, two at the bottom of the narrow one and two inner ones
    // where they meet.
    EXPECT_EQ(contoursAndCorners(lines), Counts(1, 8));
    EXPECT_TRUE(lines.contains({19.5, 20.5})) << "the corner beside the step is filled";
    EXPECT_FALSE(lines.contains({15, 25}));

    EXPECT_EQ(contoursAndCorners(roundedRectUnionPath({wide, {0, 30, 100, 20}}, 4)), Counts(2, 8));
    // Left edges 0.005 apart count as one, otherwise small steps would add corners.
    EXPECT_EQ(contoursAndCorners(roundedRectUnionPath({wide, {0.005, 15, 100, 20}}, 4)), Counts(1, 4));
    EXPECT_EQ(contoursAndCorners(roundedRectUnionPath({{0, 0, 10, 10}, {10, 10, 10, 10}}, 2)), Counts(2, 8))
        << "touching corners";
    // Negative, null and zero-width rectangles are left out and do not disturb the outline.
    EXPECT_TRUE(roundedRectUnionPath({{0, 0, -5, 5}, CGRect::null(), {1, 1, 0, 9}}, 4).isEmpty());

    const CGPath ring = roundedRectUnionPath({{0, 0, 30, 10}, {0, 20, 30, 10}, {0, 0, 10, 30}, {20, 0, 10, 30}}, 2);
    // The hole is a contour of its own with four corners, and it must stay outside of the path.
    EXPECT_EQ(contoursAndCorners(ring), Counts(2, 8));
    EXPECT_FALSE(ring.contains({15, 15}));
    EXPECT_TRUE(ring.contains({15, 5}));
}

} // namespace
