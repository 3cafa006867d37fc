/*
 * Checks image filters by painting their results and comparing the pixels with the source, with
 * the canvas or with calculated values. A case names a filter and its parameters; with() turns it
 * into a filter, output() adds the picture and asks for the result, and painted() or pixel() make
 * that visible. The table in everyKind() feeds the tests that must hold for whatever the filter
 * does: painting in parts, absurd arguments and missing input. Most other tests build small
 * pictures whose result can be worked out by hand. Small tolerances allow for rounding to bytes,
 * and larger ones stand where a result is an approximation.
 */
#include "platform/filters/Blurs.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/Compositing.h"
#include "platform/filters/Recolored.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "tests/filters/Pictures.h"

#include <gtest/gtest.h>

#include <limits>
#include <numbers>
#include <thread>

namespace {

using Parameters = std::vector<CIFilter::Parameter>;

// Parameters that are not listed keep the values a new CIFilter has, which the tests of neutral
// settings rely on.
struct Case {
    const char* name;
    Parameters parameters;
};

// Made once and shared by the tests, so they must treat it as read-only.
const Ref<CIImage>& photoImage() {
    static const auto image = make<CIImage>(photo());
    return image;
}

CIFilter with(const Case& each) {
    CIFilter filter(each.name);
    for (const auto& parameter : each.parameters)
        filter.setValue(parameter.key, parameter.value);
    return filter;
}

// The picture is set after the parameters. The result is null when the filter is unknown or lacks
// something it cannot do without.
Ref<CIImage> output(const Case& each, const Ref<CIImage>& image) {
    CIFilter filter = with(each);
    filter.setValue("inputImage", image);
    return filter.outputImage();
}

// Paints a single pixel, also outside the extent. The numbers compared with it are premultiplied:
// 0x80808080 is white with an alpha of 128.
QRgb pixel(const Ref<CIImage>& image, int x, int y) {
    return painted(image, {double(x), double(y), 1, 1}).pixel(0, 0);
}

QImage softDisc() {
    QImage image(64, 64, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < 64; ++y) {
        for (int x = 0; x < 64; ++x) {
            // Opaque up to 5.6 pixels from the middle and clear from 33.6 on. The corners, 44.5
            // away, are clear, while the middle of each side still has an alpha of about 0.075.
            const double alpha = std::clamp(1.2 - std::hypot(x - 31.5, y - 31.5) / 28, 0.0, 1.0);
            image.setPixel(x, y, UIColor(0.9, 0.4 + x / 200.0, 0.1, alpha).premultipliedPixel());
        }
    }
    return image;
}

// One of each, as the app uses them.
const std::vector<Case>& everyKind() {
    // The middle of a 400 × 300 picture. The table below is built at the first call and then
    // shared, so a test that changes parameters has to copy the case.
    const CGPoint middle{200, 150};
    static const auto second = make<CIImage>(marked(UIColor(0.2, 0.4, 0.7), 400, 300));
    static const std::vector<Case> cases{
        {"CIGaussianBlur", {{"inputRadius", 3}}},
        {"CIGaussianBlur", {{"inputRadius", 45}}},
        {"CIBoxBlur", {{"inputRadius", 7.5}}},
        {"CIBoxBlur", {{"inputRadius", 70}}},
        {"CIBokehBlur", {{"inputRadius", 9}}},
        {"CIBokehBlur", {{"inputRadius", 90}}},
        {"CIMotionBlur", {{"inputRadius", 50}}},
        {"CIMorphologyMaximum", {{"inputRadius", 21}}},
        {"CIColorMatrix", {{"inputRVector", CIVector{0, 1, 0, 0}}, {"inputAVector", CIVector{0, 0, 0, 0.5}}}},
        {"CIExposureAdjust", {{"inputEV", 0.7}}},
        {"CIToneCurve", {{"inputPoint1", CGPoint{0.25, 0.4}}}},
        {"CIHighlightShadowAdjust", {{"inputShadowAmount", 0.6}, {"inputHighlightAmount", 0.65}}},
        {"CIVibrance", {{"inputAmount", 0.8}}},
        {"CISharpenLuminance", {{"inputSharpness", 1.2}}},
        {"CIUnsharpMask", {{"inputRadius", 5.4}, {"inputIntensity", 0.9}}},
        {"CINoiseReduction", {{"inputNoiseLevel", 0.1}}},
        {"CIVignette", {{"inputIntensity", 2}, {"inputRadius", 1.6}}},
        {"CIPhotoEffectNoir", {}},
        {"CISepiaTone", {}},
        {"CIBloom", {}},
        {"CIGloom", {}},
        {"CIEdges", {}},
        {"CIColorPosterize", {{"inputLevels", 4}}},
        {"CIPixellate", {{"inputCenter", middle}, {"inputScale", 11.7}}},
        {"CIHexagonalPixellate", {{"inputCenter", middle}, {"inputScale", 11.7}}},
        {"CICrystallize", {{"inputCenter", middle}, {"inputRadius", 11.7}}},
        {"CIDither", {{"inputIntensity", 0.5}}},
        {"CIDotScreen", {{"inputCenter", middle}, {"inputWidth", 24}}},
        {"CIMinimumComponent", {}},
        {"CIMaskToAlpha", {}},
        {"CIAffineTransform", {{"inputTransform", CGAffineTransform::rotation(0.3).scaledBy(0.37, 0.6)}}},
        {"CIAffineTransform", {{"inputTransform", CGAffineTransform::translation(-40.5, 9).scaledBy(1.9, 1.9)}}},
        {"CILanczosScaleTransform", {{"inputScale", 0.43}}},
        {"CIPerspectiveCorrection", {{"inputTopLeft", CGPoint{60, 20}}, {"inputBottomRight", CGPoint{390, 250}}}},
        {"CIDissolveTransition", {{"inputTargetImage", second}, {"inputTime", 0.3}}},
        {"CISwipeTransition", {{"inputTargetImage", second}, {"inputTime", 0.3}}},
        {"CIBarsSwipeTransition", {{"inputTargetImage", second}, {"inputTime", 0.3}, {"inputAngle", 1.57}}},
        {"CIFlashTransition", {{"inputTargetImage", second}, {"inputTime", 0.3}}},
        {"CIRippleTransition", {{"inputTargetImage", second}, {"inputTime", 0.4}, {"inputCenter", middle}}},
        {"CIPageCurlTransition", {{"inputTargetImage", second}, {"inputTime", 0.4}, {"inputAngle", 2.6}}},
        {"CIMultiplyBlendMode", {{"inputBackgroundImage", second}}},
    };
    return cases;
}

} // namespace

TEST(Images, untouchedPixelsComeBack) {
    const auto picture = photo();
    // Without a filter the bytes must come back exactly, with partly clear pixels too.
    EXPECT_EQ(difference(painted(make<CIImage>(picture)), picture->pixels()), 0);
    const auto disc = make<CGImage>(softDisc());
    EXPECT_EQ(difference(painted(make<CIImage>(disc)), disc->pixels()), 0);
    // Through light and back.
    EXPECT_LE(difference(painted(filters::exposureAdjust(make<CIImage>(disc), 0)), disc->pixels()), 1);
    // A quarter of the light kept in bytes would lose steps that the way back could not restore,
    // so values in between need finer numbers.
    const auto darker = filters::exposureAdjust(photoImage(), -2);
    EXPECT_LE(difference(painted(filters::exposureAdjust(darker, 2)), picture->pixels()), 1);
    // Eight times the light goes beyond white: 0.5 becomes 4 and has to return as 0.5. If it were
    // cut off at 1, it would come back as 0.125.
    const auto brighter = filters::exposureAdjust(photoImage(), 3);
    EXPECT_LE(difference(painted(filters::exposureAdjust(brighter, -3)), picture->pixels()), 1);
}

TEST(Images, extents) {
    const auto image = make<CIImage>(plain(UIColor(1, 0, 0), 40, 20));
    EXPECT_EQ(image->extent(), CGRect(0, 0, 40, 20));
    // This matrix maps x to 20 - y and y to x + 5, so 40 × 20 becomes 20 × 40, starting at 0, 5.
    EXPECT_EQ(image->transformed({0, 1, -1, 0, 20, 5})->extent(), CGRect(0, 5, 20, 40));
    // The crop is cut to the picture: 30 to 40 across and 0 to 5 down remain.
    EXPECT_EQ(image->cropped({30, -5, 100, 10})->extent(), CGRect(30, 0, 10, 5));
    EXPECT_TRUE(image->clampedToExtent()->extent().isInfinite());
    EXPECT_TRUE(image->cropped({50, 0, 5, 5})->extent().isEmpty());
    EXPECT_TRUE(make<CIImage>(UIColor::white())->extent().isInfinite());
    // Growth adds the radius on every side, fractions included: 40 + 25 and 20 + 25.
    EXPECT_EQ(filters::morphologyMaximum(image, 12.5)->extent(), CGRect(-12.5, -12.5, 65, 45));
    // A crop that takes nothing away gives the picture itself.
    EXPECT_EQ(image->cropped({0, 0, 100, 100}), image);
    // What lies around is clear.
    EXPECT_EQ(pixel(image, 39, 19), 0xffff0000);
    EXPECT_EQ(pixel(image, 40, 19), 0u);
    EXPECT_EQ(pixel(image->clampedToExtent(), 4000, -900), 0xffff0000);
}

TEST(Images, orientationsTurnAsViewsDo) {
    // Width and height differ, so a quarter turn that is missing or superfluous shows in the size
    // already.
    const auto picture = marked(UIColor::black(), 60, 90);
    for (int number = 0; number < 8; ++number) {
        const auto orientation = UIImageOrientation(number);
        const Ref<CGImage> shown = upright(make<UIImage>(picture, 1, orientation))->cgImage();
        EXPECT_LE(difference(painted(make<CIImage>(picture)->oriented(orientation)), shown->pixels()), 1) << number;
    }
}

TEST(Images, movedTwiceIsSampledOnce) {
    const auto there = photoImage()->transformed(CGAffineTransform::rotation(0.4).scaledBy(0.5, 0.5));
    // The second matrix undoes the first. Had the half-size copy been sampled in between, three
    // quarters of the pixels would be gone and the photo could not come back this closely; the
    // matrices have to be joined before sampling.
    const auto back = there->transformed(CGAffineTransform::rotation(0.4).scaledBy(0.5, 0.5).inverted());
    EXPECT_LE(difference(painted(back, photoImage()->extent()), photo()->pixels()), 2);
}

TEST(Images, filmsAreCutOutAndLaidOverEachOtherInBytes) {
    const Ref<CIImage> film = CIImage::ofFilm(photo());
    QImage soft(200, 150, QImage::Format_Grayscale8);
    for (int y = 0; y < soft.height(); ++y) {
        // A soft edge 85 pixels wide: 0 up to x = 50 and 255 from x = 135, as 3 × 85 is 255. The
        // shift below moves it to between 120 and 205.
        for (int x = 0; x < soft.width(); ++x)
            soft.scanLine(y)[x] = uchar(std::clamp(3 * (x - 50), 0, 255));
    }
    const auto mask = make<CIImage>(make<CGImage>(soft))->transformed(CGAffineTransform::translation(70, 30));
    const auto cut = filters::blendWithMask(film->transformed(CGAffineTransform::scale(0.7, 0.7)), nullptr, mask);
    // A film turned and scaled, one cut out by the mask, that one over an opaque picture, and a
    // half-clear picture over it, cropped.
    const Ref<CIImage> images[] = {
        film->transformed({0.6, 0.2, -0.2, 0.6, 90, 10}),
        cut,
        cut->composited(make<CIImage>(marked(UIColor(1, 0.5, 0)))),
        make<CIImage>(marked(UIColor(0, 0, 1, 0.5)))->composited(cut)->cropped({20, 20, 200, 200}),
    };
    const CGRect all(0, 0, 400, 300);
    for (const Ref<CIImage>& image : images) {
        // The two conditions make sure that different ways are compared. A maximum with no
        // background leaves the picture as it is but has no paint recipe, so it serves as the
        // measure for the one that has.
        ASSERT_TRUE(image->recipe().paint);
        const Ref<CIImage> inNumbers = filters::maximumCompositing(image, nullptr);
        ASSERT_FALSE(inNumbers->recipe().paint);
        EXPECT_LE(difference(painted(image, all), painted(inNumbers, all)), 2);
    }
}

TEST(Images, manyThreadsPaintTheSame) {
    const auto image = filters::gaussianBlur(filters::vibrance(photoImage(), 0.5), 12);
    // Painted on one thread first, as the measure for the others.
    const QImage expected = painted(image);
    std::vector<QImage> results(4);
    std::vector<std::thread> threads;
    // The vector has its final size already, so the references to its elements stay valid. Each
    // thread writes to its own element, and they all share the one image.
    for (QImage& result : results)
        threads.emplace_back([&] { result = painted(image); });
    // All threads must have ended before their results are read.
    for (auto& thread : threads)
        thread.join();
    for (const QImage& result : results)
        EXPECT_EQ(difference(result, expected), 0);
}

// A picture painted in parts shows no seams.
TEST(Filters, anyPartIsAPartOfTheWhole) {
    for (const Case& each : everyKind()) {
        const Ref<CIImage> image = output(each, photoImage());
        ASSERT_TRUE(image) << each.name;
        // Keeps infinite and grown extents finite: what is painted lies between -50 and 450 across
        // and between -50 and 350 down, a margin of 50 around a 400 × 300 picture.
        const CGRect all = image->extent().intersection({-50, -50, 500, 400});
        const QImage whole = painted(image, all);
        // Off the middle and away from the edges, so that a filter which takes its bearings from
        // the painted region instead of the picture is found out.
        const QRect part(whole.width() / 3, whole.height() / 4, whole.width() / 5, whole.height() / 3);
        // An extent can start between pixels. If it starts at -12.5, the whole picture begins with
        // pixel -13, and its column 100 is x = 87.
        const CGRect there(std::floor(all.minX()) + part.x(), std::floor(all.minY()) + part.y(), part.width(),
                           part.height());
        EXPECT_LE(difference(painted(image, there), whole.copy(part)), 1) << each.name;
    }
}

TEST(Filters, absurdArgumentsEndInAPicture) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    for (const double absurd : {std::nan(""), infinity, -infinity, 1e9, -3.0, 0.0}) {
        // A copy, because the parameters are overwritten and the table is shared.
        for (Case each : everyKind()) {
            // Each value is replaced by one of its own type, so at most one of the four conditions
            // holds for it. Pictures among the parameters stay as they are.
            for (auto& [key, value] : each.parameters) {
                if (std::get_if<double>(&value)) value = absurd;
                if (std::get_if<CGPoint>(&value)) value = CGPoint{absurd, 3};
                if (std::get_if<CIVector>(&value)) value = CIVector{absurd, 0, 0, absurd};
                if (std::get_if<CGAffineTransform>(&value)) value = CGAffineTransform{absurd, 0, 0, 1, absurd, 0};
            }
            const auto image = make<CIImage>(plain(UIColor(0.5, 0.4, 0.3), 30, 20));
            // Giving no result is a valid answer here; but a result, once given, must be
            // paintable, also a little beyond the 30 × 20 picture.
            if (const Ref<CIImage> result = output(each, image))
                EXPECT_FALSE(painted(result, {-4, -4, 40, 30}).isNull()) << each.name << " " << absurd;
        }
    }
    // A region without a finite size has no bitmap, so null comes back instead of an attempt to
    // reserve memory for it.
    EXPECT_FALSE(make<CIContext>()->createCGImage(photoImage(), CGRect::infinite()));
    EXPECT_FALSE(make<CIContext>()->createCGImage(photoImage(), {0, 0, infinity, 5}));
    EXPECT_FALSE(make<CIContext>()->createCGImage(photoImage(), {0, 0, std::nan(""), 5}));
}

TEST(Filters, withoutANameOrAPictureNothingComes) {
    EXPECT_FALSE(output({"CIMagic", {}}, photoImage()));
    // The table never sets the input picture, so each of its filters has to answer with null.
    for (const Case& each : everyKind())
        EXPECT_FALSE(with(each).outputImage()) << each.name;
    // A transition needs its target and a blend its mask. A missing background, however, is
    // allowed, as the test of the masks shows.
    EXPECT_FALSE(output({"CIDissolveTransition", {{"inputTime", 0.5}}}, photoImage()));
    EXPECT_FALSE(output({"CIBlendWithMask", {}}, photoImage()));
}

// The way of the element blurs: edges go on, the blur follows, the result is cut back.
TEST(Filters, blurredPlainPicturesHaveNoRim) {
    const auto picture = plain(UIColor(0.8, 0.5, 0.2), 90, 60);
    const auto image = make<CIImage>(picture);
    for (const char* name : {"CIGaussianBlur", "CIBoxBlur", "CIBokehBlur", "CIMotionBlur"}) {
        for (const double radius : {0.01, 0.7, 2.5, 11.0, 64.0, 190.0}) {
            // A negative inset grows the rectangle: with a radius of 2.5 the 90 × 60 picture
            // becomes 110 × 80. Without the continued edges the blur would mix in the clear
            // surroundings and leave a rim.
            const auto source = image->clampedToExtent()->cropped(image->extent().insetBy(-4 * radius, -4 * radius));
            const auto result = output({name, {{"inputRadius", radius}}}, source)->cropped(image->extent());
            EXPECT_LE(difference(painted(result), picture->pixels()), 1) << name << " " << radius;
        }
    }
}

// How a bright point spreads tells the shape of a blur.
TEST(Filters, blursSpreadAsTheyShould) {
    QImage point(201, 201, QImage::Format_RGB32);
    point.fill(Qt::black);
    // Five by five pixels around 100, 100, the point from which the offsets below are counted.
    for (int y = 98; y < 103; ++y) {
        for (int x = 98; x < 103; ++x)
            point.setPixel(x, y, 0xffffffff);
    }
    // Seven stops are 128 times the light, enough to stay visible when spread: over a square of 61
    // × 61 pixels the 25 bright ones leave 25 × 128 / 3721, about 0.86, for each.
    const auto image = filters::exposureAdjust(make<CIImage>(make<CGImage>(point)), 7);
    struct Spread {
        const char* name;
        double radius;
        std::vector<CGPoint> lit, dark;
    };
    // The slanting points tell a square from a disc. At 28, 28 a box of radius 30 is still lit,
    // while 26, 26 is 36.8 from the middle and dark in a disc; 20, 20 is 28.3 away and lit. The
    // motion blur must spread sideways and not downwards. Points right at the radius are left out,
    // as the edge may be soft.
    const Spread spreads[]{
        {"CIBoxBlur", 30, {{28, 0}, {0, 28}, {28, 28}, {-28, -28}}, {{36, 0}, {36, 36}}},
        {"CIBokehBlur", 30, {{28, 0}, {0, -28}, {20, 20}}, {{36, 0}, {26, 26}, {-26, 26}}},
        {"CIBokehBlur", 60, {{56, 0}, {0, -56}, {39, 39}}, {{70, 0}, {50, 50}}},
        {"CIMotionBlur", 30, {{28, 0}, {-28, 0}}, {{0, 6}, {36, 0}}},
    };
    for (const auto& [name, radius, lit, dark] : spreads) {
        const QImage result = painted(output({name, {{"inputRadius", radius}}}, image), {0, 0, 201, 201});
        for (const CGPoint p : lit)
            EXPECT_GT(qRed(result.pixel(100 + int(p.x), 100 + int(p.y))), 100) << name << " " << p.x << " " << p.y;
        for (const CGPoint p : dark)
            EXPECT_LT(qRed(result.pixel(100 + int(p.x), 100 + int(p.y))), 30) << name << " " << p.x << " " << p.y;
    }
    // A normal distribution: after one sigma 61 % of the light in the middle is left, after two 14 %. Also on the
    // reduced copies that large radii use.
    for (const double sigma : {4.0, 11.0, 25.0}) {
        // The peak of a normal distribution is its whole light divided by 2π sigma², and the whole
        // light is 25 × 128. Exposing by 0.8 times the inverse of that puts the middle at 0.8 for
        // each sigma, bright enough to measure and below the limit of a byte.
        const double spread = 2 * std::numbers::pi * sigma * sigma / (25 * 128);
        const auto soft = filters::gaussianBlur(filters::exposureAdjust(image, std::log2(0.8 * spread)), sigma);
        // Turns the byte back into linear light, since the ratios hold for light and not for
        // encoded values. The power formula of sRGB is enough, as the darkest value measured,
        // about 0.8 × 0.135, lies well above its linear part.
        const auto light = [&](int distance) {
            return std::pow((qRed(pixel(soft, 100 + distance, 100)) / 255.0 + 0.055) / 1.055, 2.4);
        };
        // Expected are exp(-1/2) = 0.607 and exp(-2) = 0.135.
        EXPECT_NEAR(light(int(sigma)) / light(0), 0.61, 0.04) << sigma;
        EXPECT_NEAR(light(int(2 * sigma)) / light(0), 0.135, 0.04) << sigma;
    }
}

TEST(Filters, shapesGrowRound) {
    const auto disc = make<CIImage>(plain(UIColor(0, 0.5, 0), 9, 9));
    for (const int radius : {1, 30, 77}) {
        const auto grown = filters::morphologyMaximum(disc, radius);
        // The share of a radius along each axis at 45 degrees. With 30 it is 21, so 29, 29 must be
        // filled and 31, 31 clear; growing as a square would fill up to 38, 38.
        const int slanting = int(radius * 0.7071);
        EXPECT_EQ(pixel(grown, 4, -radius), 0xff008000);
        EXPECT_EQ(pixel(grown, 8 + slanting, 8 + slanting), 0xff008000);
        EXPECT_EQ(pixel(grown, 4, -radius - 1), 0u);
        EXPECT_EQ(pixel(grown, 10 + slanting, 10 + slanting), 0u) << radius;
    }
}

TEST(Filters, dissolvesMixLight) {
    const auto red = make<CIImage>(plain(UIColor(1, 0, 0), 4, 4)), blue = make<CIImage>(plain(UIColor(0, 0, 1), 4, 4));
    const auto half = output({"CIDissolveTransition", {{"inputTargetImage", blue}, {"inputTime", 0.5}}}, red);
    // Half the light of each is 188 as a byte; mixing the encoded values would give 128.
    EXPECT_EQ(pixel(half, 1, 1), qRgb(188, 0, 188));
}

// A grey bitmap says how much, not how bright; a painted mask says it with its alpha or its colour.
TEST(Filters, masksKeepTheirSoftEdges) {
    QImage gray(1, 1, QImage::Format_Grayscale8);
    gray.fill(128);
    const auto mask = make<CIImage>(make<CGImage>(gray));
    // The grey value comes back unchanged, and both kinds of picture yield the same alpha from it.
    EXPECT_EQ(qRed(pixel(mask, 0, 0)), 128);
    const Ref<CIImage> picture = make<CIImage>(plain(UIColor::gray(128 / 255.0), 1, 1));
    EXPECT_EQ(pixel(output({"CIMaskToAlpha", {}}, mask), 0, 0), 0x80808080);
    EXPECT_EQ(pixel(output({"CIMaskToAlpha", {}}, picture), 0, 0), 0x80808080);

    const auto white = make<CIImage>(UIColor::white()), black = make<CIImage>(UIColor::black());
    // Lays white over black by the weights. The red byte shows the mix in light, so a weight of
    // 128/255 gives 188.
    const auto mixedBy = [&](const Ref<CIImage>& weights) {
        const Case blend{"CIBlendWithMask", {{"inputBackgroundImage", black}, {"inputMaskImage", weights}}};
        return qRed(pixel(output(blend, white), 0, 0));
    };
    EXPECT_EQ(mixedBy(mask), 188);
    // Here the weight is in the alpha of a white picture, and the result has to be the same as
    // with the grey bitmap.
    EXPECT_EQ(mixedBy(make<CIImage>(plain(UIColor::gray(1, 128 / 255.0), 1, 1))), 188);
    EXPECT_EQ(mixedBy(white), 255);
    // Where the mask has nothing, the weight is 0 and the black background remains.
    EXPECT_EQ(mixedBy(CIImage::empty()), 0);
    // Turned over, and the union of two.
    const auto painted = make<CIImage>(plain(UIColor::gray(1, 0.25), 1, 1)), none = make<CIImage>(plain({}, 1, 1));
    // The colour rows are zero and the bias is 1, so the colour is white throughout, and alpha
    // becomes 1 - alpha. From 0.25 comes 0.75, or 191, which is 0xbf in all four premultiplied
    // channels.
    const Case inverted{"CIColorMatrix",
                        {{"inputRVector", CIVector{}},
                         {"inputGVector", CIVector{}},
                         {"inputBVector", CIVector{}},
                         {"inputAVector", CIVector{0, 0, 0, -1}},
                         {"inputBiasVector", CIVector{1, 1, 1, 1}}}};
    EXPECT_EQ(pixel(output(inverted, painted), 0, 0), 0xbfbfbfbf);
    EXPECT_EQ(pixel(output(inverted, none), 0, 0), 0xffffffff);
    EXPECT_EQ(pixel(output(inverted, white), 0, 0), 0u);
    // The union takes the larger value: two masks of a quarter stay a quarter, 0x40, and do not
    // add up to a half.
    EXPECT_EQ(pixel(output({"CIMaximumCompositing", {{"inputBackgroundImage", painted}}}, painted), 0, 0), 0x40404040);

    // Without a background the rest is clear.
    EXPECT_EQ(pixel(output({"CIBlendWithMask", {{"inputMaskImage", mask}}}, white), 0, 0), 0x80808080);
}

TEST(Filters, blendModesMatchThoseOfTheCanvas) {
    // Pairs of filter and canvas mode. Some modes appear twice because two filters share them, as
    // darken and multiply do.
    const std::pair<const char*, CGBlendMode> modes[]{
        {"CIAdditionCompositing", CGBlendMode::plusLighter},  {"CIColorBlendMode", CGBlendMode::color},
        {"CIColorBurnBlendMode", CGBlendMode::colorBurn},     {"CIColorDodgeBlendMode", CGBlendMode::colorDodge},
        {"CIDarkenBlendMode", CGBlendMode::darken},           {"CIDifferenceBlendMode", CGBlendMode::difference},
        {"CIDivideBlendMode", CGBlendMode::divide},           {"CIExclusionBlendMode", CGBlendMode::exclusion},
        {"CIHardLightBlendMode", CGBlendMode::hardLight},     {"CIHueBlendMode", CGBlendMode::hue},
        {"CILightenBlendMode", CGBlendMode::lighten},         {"CILinearBurnBlendMode", CGBlendMode::linearBurn},
        {"CILinearDodgeBlendMode", CGBlendMode::linearDodge}, {"CILinearLightBlendMode", CGBlendMode::linearLight},
        {"CILuminosityBlendMode", CGBlendMode::luminosity},   {"CIMinimumCompositing", CGBlendMode::darken},
        {"CIMultiplyBlendMode", CGBlendMode::multiply},       {"CIMultiplyCompositing", CGBlendMode::multiply},
        {"CIOverlayBlendMode", CGBlendMode::overlay},         {"CIPinLightBlendMode", CGBlendMode::pinLight},
        {"CISaturationBlendMode", CGBlendMode::saturation},   {"CIScreenBlendMode", CGBlendMode::screen},
        {"CISoftLightBlendMode", CGBlendMode::softLight},     {"CISourceAtopCompositing", CGBlendMode::sourceAtop},
        {"CISourceInCompositing", CGBlendMode::sourceIn},     {"CISourceOutCompositing", CGBlendMode::sourceOut},
        {"CISourceOverCompositing", CGBlendMode::normal},     {"CISubtractBlendMode", CGBlendMode::subtract},
        {"CIVividLightBlendMode", CGBlendMode::vividLight},
    };
    const auto below = photo(), above = make<CGImage>(softDisc());
    for (const auto& [name, mode] : modes) {
        // A format with alpha, because modes such as sourceIn and sourceOut can make the
        // background clear.
        QImage expected = below->pixels().convertToFormat(QImage::Format_ARGB32_Premultiplied);
        {
            // The context ends with this block, so its drawing is finished before the picture is
            // compared.
            CGContext context(expected);
            context.setBlendMode(mode);
            context.draw(above, {100, 100, 64, 64});
        }
        const auto moved = make<CIImage>(above)->transformed(CGAffineTransform::translation(100, 100));
        const auto result = output({name, {{"inputBackgroundImage", photoImage()}}}, moved);
        // Compared where the disc was drawn, its clear corners included; beyond that rectangle the
        // canvas draws nothing.
        EXPECT_LE(difference(painted(result, {100, 100, 64, 64}), expected.copy(100, 100, 64, 64)), 1) << name;
    }
}

TEST(Filters, aFunctionForEachPixelIsAFilter) {
    const auto swapped = filters::recolored(photoImage(), filters::Form::color, [](filters::Color c) {
        return filters::Color{c.blue, c.green, c.red, c.alpha};
    });
    // Exchanging two channels loses nothing, so there is no allowance for rounding.
    EXPECT_LE(difference(painted(swapped), photo()->pixels().rgbSwapped()), 0);
}

// The photo editor's values at rest, and its way back from an adjusted region.
TEST(Filters, neutralAdjustmentsChangeNothing) {
    // Cases without parameters check that the filter's own defaults are neutral; the others are
    // brought to rest by a zero, or for the mosaic by cells far smaller than a pixel.
    const Case neutral[]{{"CIColorMatrix", {}},
                         {"CIToneCurve", {}},
                         {"CIHighlightShadowAdjust", {}},
                         {"CIVibrance", {}},
                         {"CIVignette", {}},
                         {"CISepiaTone", {{"inputIntensity", 0}}},
                         {"CIBloom", {{"inputIntensity", 0}}},
                         {"CIGloom", {{"inputIntensity", 0}}},
                         {"CISharpenLuminance", {{"inputSharpness", 0}}},
                         {"CINoiseReduction", {{"inputNoiseLevel", 0}}},
                         {"CIPixellate", {{"inputScale", 0.01}}},
                         {"CILanczosScaleTransform", {}}};
    for (const Case& each : neutral)
        EXPECT_LE(difference(painted(output(each, photoImage())), photo()->pixels()), 1) << each.name;

    // The amounts mirror each other around their neutral values: 0.3 and -0.3 around 0, 0.85 and
    // 1.15 around 1.
    const Parameters there{{"inputShadowAmount", 0.3}, {"inputHighlightAmount", 0.85}};
    const Parameters back{{"inputShadowAmount", -0.3}, {"inputHighlightAmount", 1.15}};
    const auto adjusted = output({"CIHighlightShadowAdjust", there}, photoImage());
    // Makes sure that the first step changed something, or the way back would prove nothing. It is
    // an approximation, hence the larger tolerance of 12.
    EXPECT_GT(difference(painted(adjusted), photo()->pixels()), 10);
    EXPECT_LE(difference(painted(output({"CIHighlightShadowAdjust", back}, adjusted)), photo()->pixels()), 12);
}

// A dull photo: greys only from a third to two thirds.
TEST(Filters, dullPhotosGetContrast) {
    const auto dull = filters::recolored(photoImage(), filters::Form::color, [](filters::Color c) {
        // Squeezes 0 to 1 into 0.35 to 0.65.
        const auto flat = [](float value) { return 0.35f + 0.3f * value; };
        return filters::Color{flat(c.red), flat(c.green), flat(c.blue), c.alpha};
    });
    // The distance between the darkest and the brightest grey, as a simple measure of contrast.
    const auto range = [](const Ref<CIImage>& image) {
        const QImage picture = painted(image);
        int darkest = 255, brightest = 0;
        for (int y = 0; y < picture.height(); ++y) {
            for (int x = 0; x < picture.width(); ++x) {
                darkest = std::min(darkest, qGray(picture.pixel(x, y)));
                brightest = std::max(brightest, qGray(picture.pixel(x, y)));
            }
        }
        return brightest - darkest;
    };
    Ref<CIImage> better = dull;
    std::vector<QString> names;
    // The filters are worked out once from the dull picture and then chained: each takes the
    // output of the one before it, in the order of the list.
    for (CIFilter filter : dull->autoAdjustmentFilters()) {
        names.push_back(filter.name());
        filter.setValue("inputImage", better);
        better = filter.outputImage();
    }
    EXPECT_EQ(names, std::vector<QString>({"CIVibrance", "CIHighlightShadowAdjust", "CIToneCurve"}));
    EXPECT_GT(range(better), range(dull) + 30);
    sheet("filters-automatic", 2, {{"dull", painted(dull)}, {"better", painted(better)}});

    const auto curve = photoImage()->autoAdjustmentFilters().back();
    // Checked before it is dereferenced below. The ends of the tone curve must stay at 0 and 1 in
    // height, so black and white remain the limits.
    ASSERT_TRUE(curve.value<CGPoint>("inputPoint0"));
    EXPECT_EQ(curve.value<CGPoint>("inputPoint0")->y, 0);
    EXPECT_EQ(curve.value<CGPoint>("inputPoint4")->y, 1);
    // A plain colour without bounds offers nothing to adjust.
    EXPECT_TRUE(make<CIImage>(UIColor::white())->autoAdjustmentFilters().empty());
}

// A board seen at a slant: each field is a straight square again.
TEST(Filters, perspectiveBecomesUpright) {
    constexpr int fields = 8, field = 40;
    QImage board(fields * field, fields * field, QImage::Format_RGB32);
    for (int y = 0; y < board.height(); ++y) {
        for (int x = 0; x < board.width(); ++x)
            board.setPixel(x, y, (x / field + y / field) % 2 ? 0xffffffff : 0xff000000);
    }
    // In the order top left, top right, bottom right, bottom left, on which both the transform and
    // point() depend.
    const QPolygonF corners({{60, 30}, {420, 70}, {380, 400}, {20, 330}});
    QTransform slant;
    ASSERT_TRUE(QTransform::quadToQuad(QPolygonF({{0, 0}, {320, 0}, {320, 320}, {0, 320}}), corners, slant));
    QImage scene(450, 420, QImage::Format_RGB32);
    for (int y = 0; y < scene.height(); ++y) {
        for (int x = 0; x < scene.width(); ++x) {
            // Goes backwards from the middle of each scene pixel to the board, so no pixel of the
            // scene stays unset.
            const QPointF place = slant.inverted().map(QPointF(x + 0.5, y + 0.5));
            // Rounded down, not towards zero: a place of -0.3 has to become -1 and fall outside
            // the board, not onto its first column.
            const QPoint at(int(std::floor(place.x())), int(std::floor(place.y())));
            scene.setPixel(x, y, board.rect().contains(at) ? board.pixel(at) : 0xff808080);
        }
    }
    const auto point = [&](int i) { return CGPoint{corners[i].x(), corners[i].y()}; };
    const QImage result = filtered(make<CGImage>(scene), "CIPerspectiveCorrection",
                                   {{"inputTopLeft", point(0)},
                                    {"inputTopRight", point(1)},
                                    {"inputBottomRight", point(2)},
                                    {"inputBottomLeft", point(3)}});
    sheet("filters-perspective", 2, {{"scene", scene}, {"corrected", result}});
    // The top edge is about 362 long and the right one about 332, so a field of the corrected
    // board measures roughly 45 × 42 pixels.
    const double width = std::hypot(360, 40), height = std::hypot(40, 330);
    for (int row = 0; row < fields; ++row) {
        for (int column = 0; column < fields; ++column) {
            // Two opposite corners of each field, about five pixels inside its edges: near enough
            // to notice a remaining slant, and far enough from the neighbour's colour.
            for (const double corner : {0.12, 0.88}) {
                const int x = int((column + corner) * width / fields), y = int((row + corner) * height / fields);
                EXPECT_NEAR(qRed(result.pixel(x, y)), (row + column) % 2 ? 255 : 0, 3) << column << " " << row;
            }
        }
    }
}

// No pixel is skipped, and the edges stay sharp and opaque.
TEST(Filters, smallCopiesAreAveraged) {
    // Stripes one pixel wide show skipping at once: taking every fourth column would meet a single
    // colour, whereas the average of the light is a half, or 188.
    QImage stripes(400, 400, QImage::Format_RGB32);
    for (int y = 0; y < 400; ++y) {
        for (int x = 0; x < 400; ++x)
            stripes.setPixel(x, y, x % 2 ? 0xffffffff : 0xff000000);
    }
    const auto image = make<CIImage>(make<CGImage>(stripes));
    for (const double scale : {0.1, 0.25, 0.4}) {
        const Case cases[]{{"CIAffineTransform", {{"inputTransform", CGAffineTransform::scale(scale, scale)}}},
                           {"CILanczosScaleTransform", {{"inputScale", scale}}}};
        for (const Case& each : cases) {
            const QImage result = painted(output(each, image));
            // Rounded, because a product such as 400 × 0.1 need not be exactly 40 in binary.
            ASSERT_EQ(result.width(), int(std::lround(400 * scale))) << each.name;
            // The first and the last column are included, where clear surroundings could be mixed
            // in. The tolerance is wide because at 0.4 a pixel covers two and a half stripes, so
            // black and white do not balance exactly.
            for (const int x : {0, result.width() / 2, result.width() - 1}) {
                EXPECT_NEAR(qRed(result.pixel(x, result.height() / 2)), 188, 18) << each.name << scale << " " << x;
                EXPECT_EQ(qAlpha(result.pixel(x, 0)), 255) << each.name << scale;
            }
        }
    }
}
