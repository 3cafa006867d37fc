/*
 * Renders filters, transitions and generators through the helpers of Pictures.h, collects the
 * results as Named pictures and hands each collection to sheet under its own name. Besides the
 * sheets for looking at, the tests check what can be told from pixels: that a result exists or has
 * the right size, and that a transition starts with the one picture and ends with the other. The
 * transition tests sample fixed times from 0 to 1 and compare with the untouched marked pictures
 * by difference.
 */
#include "platform/graphics/CGImage.h"
#include "tests/filters/Pictures.h"

#include <gtest/gtest.h>

#include <functional>
#include <numbers>

using namespace Qt::StringLiterals;

using Parameters = std::vector<CIFilter::Parameter>;

// One photo goes through each filter, with the original first for comparison. The check is only
// that a picture came out; how it looks is left to the sheet.
TEST(Sheets, colorFilters) {
    const auto picture = photo();
    std::vector<Named> all{{"original", picture->pixels()}};
    const auto add = [&](const char* name, std::initializer_list<CIFilter::Parameter> parameters) {
        all.push_back({name, filtered(picture, name, parameters)});
        // An expectation rather than an assertion, so one filter without a result is reported by
        // name and the others still run.
        EXPECT_FALSE(all.back().picture.isNull()) << name;
    };
    add("CIPhotoEffectNoir", {});
    add("CIVignette", {{"inputRadius", 0.5}, {"inputIntensity", 10.5}});
    add("CISharpenLuminance", {{"inputSharpness", 0.5}});
    add("CISepiaTone", {{"inputIntensity", 0.5}});
    add("CIBloom", {{"inputIntensity", 0.5}});
    add("CIGloom", {{"inputIntensity", 0.5}});
    add("CIVibrance", {{"inputAmount", 0.5}});
    add("CIPhotoEffectTransfer", {});
    add("CIPhotoEffectInstant", {});
    add("CIPhotoEffectMono", {});
    add("CIPhotoEffectProcess", {});
    add("CIColorPosterize", {{"inputLevels", 6}});
    add("CIEdges", {{"inputIntensity", 0.5}});
    add("CIGaussianBlur", {{"inputRadius", 5}});
    add("CIBoxBlur", {{"inputRadius", 8}});
    add("CIBokehBlur", {{"inputRadius", 8}});
    add("CIMotionBlur", {{"inputRadius", 8}});
    add("CIBokehBlur", {{"inputRadius", 30}});
    sheet("filters-colors-and-blurs", 4, all);
}

// The ways from one clip to the next that filters draw, as the video editor asks for them.
TEST(Sheets, transitions) {
    const CGRect all(0, 0, 200, 300);
    const auto from = make<CIImage>(marked(UIColor(0.15, 0.3, 0.55))),
               to = make<CIImage>(marked(UIColor(0.6, 0.35, 0.2)));
    // The back of the turning page: the old picture at 2 to the power of -1.5, about 0.35 of its
    // light, so that it stands apart from the front.
    const auto darker = CIFilter("CIExposureAdjust", {{"inputImage", from}, {"inputEV", -1.5}}).outputImage();
    const CGPoint center{100, 150};
    const double pi = std::numbers::pi;
    // Parameters are a function of the time because the page curls turn their angle as they go. A
    // negative x in isNew means that no place is checked half-way, as for the dissolve and the
    // flash, which have no place showing just one picture.
    struct Way {
        const char* name;
        std::function<std::vector<CIFilter::Parameter>(double)> parameters;
        // Where the target and where the image is to be seen half-way.
        CGPoint isNew, isOld;
    };
    const Way ways[]{
        {"CIDissolveTransition", [](double) { return Parameters(); }, {-1, 0}, {-1, 0}},
        {"CISwipeTransition", [](double) { return Parameters{{"inputWidth", 60}}; }, {20, 150}, {180, 150}},
        // To the left: the right edge comes off first, from below.
        {"CIPageCurlTransition",
         [&](double t) {
             // The angle runs from -0.75 pi at the start to -pi at the end; half-way it is -0.875
             // pi.
             return Parameters{
                 {"inputAngle", -(0.75 + 0.25 * t) * pi}, {"inputRadius", 24}, {"inputBacksideImage", darker}};
         },
         {150, 200},
         {50, 60}},
        {"CIPageCurlTransition",
         [&](double t) {
             // The curl the other way: from -pi / 4 at the start to 0 at the end, with -pi / 8
             // half-way.
             return Parameters{{"inputAngle", -(1 - t) * pi / 4}, {"inputRadius", 24}, {"inputBacksideImage", darker}};
         },
         {50, 200},
         {150, 60}},
        {"CIRippleTransition",
         [&](double) { return Parameters{{"inputCenter", center}, {"inputWidth", 60}, {"inputScale", 20}}; },
         {100, 150},
         {10, 50}},
        {"CIBarsSwipeTransition",
         [&](double) { return Parameters{{"inputAngle", pi / 2}, {"inputWidth", 20}, {"inputBarOffset", 30}}; },
         {150, 20},
         {50, 280}},
        {"CIFlashTransition", [&](double) { return Parameters{{"inputCenter", center}}; }, {-1, 0}, {-1, 0}},
    };
    std::vector<Named> pictures;
    for (const auto& [name, parameters, isNew, isOld] : ways) {
        for (const double time : {0.0, 0.25, 0.5, 0.75, 1.0}) {
            // These four inputs are common to all ways; those of the way itself are set afterwards
            // and would win over them.
            CIFilter filter(
                name, {{"inputImage", from}, {"inputTargetImage", to}, {"inputExtent", all}, {"inputTime", time}});
            for (const auto& [key, value] : parameters(time))
                filter.setValue(key, value);
            const QImage picture = painted(filter.outputImage(), all);
            pictures.push_back({u"%1 %2"_s.arg(name).arg(time), picture});
            // The times are written out as literals, so comparing them exactly is sound. No
            // deviation at all is allowed at either end.
            if (time == 0) EXPECT_EQ(difference(picture, painted(from)), 0) << name;
            if (time == 1) EXPECT_EQ(difference(picture, painted(to)), 0) << name;
            if (time != 0.5 || isNew.x < 0) continue;
            // Compares a patch of 6 by 6 pixels around the point. The two grounds differ by about
            // 0.45 * 255 = 115 in red and 89 in blue, so a limit of 60 leaves room for shading but
            // tells them apart. The greatest difference decides, so the white arrow that both
            // share in the middle does not hide the ground beside it.
            const auto looksLike = [&](CGPoint p, const Ref<CIImage>& image) {
                const QRect around(int(p.x) - 3, int(p.y) - 3, 6, 6);
                return difference(picture.copy(around), painted(image).copy(around)) < 60;
            };
            // Each place must resemble the one picture and not the other, so a mixture close to
            // both fails.
            EXPECT_TRUE(looksLike(isNew, to) && !looksLike(isNew, from)) << name;
            EXPECT_TRUE(looksLike(isOld, from) && !looksLike(isOld, to)) << name;
        }
    }
    sheet("filters-transitions", 10, pictures);
}

// Filters that need a picture go through add, generators through addMade, and the film grain is
// put together by hand from several filters. At the end each result must measure 400 by 300, which
// a null picture fails too.
TEST(Sheets, patternsAndGenerators) {
    const auto picture = photo();
    const CGPoint center{200, 150};
    std::vector<Named> all;
    const auto add = [&](const char* name, std::initializer_list<CIFilter::Parameter> parameters) {
        all.push_back({name, filtered(picture, name, parameters)});
    };
    // Generators take no input image whose extent could be used, and noise and gradients have no
    // bounds of their own, so the rectangle is given here.
    const auto addMade = [&](const char* name, std::initializer_list<CIFilter::Parameter> parameters) {
        all.push_back({name, painted(CIFilter(name, parameters).outputImage(), {0, 0, 400, 300})});
    };
    add("CIPixellate", {{"inputCenter", center}, {"inputScale", 12}});
    add("CIHexagonalPixellate", {{"inputCenter", center}, {"inputScale", 12}});
    add("CICrystallize", {{"inputCenter", center}, {"inputRadius", 12}});
    add("CIDither", {{"inputIntensity", 0.5}});
    add("CIDotScreen", {{"inputCenter", center}, {"inputWidth", 10}, {"inputAngle", 0.4}});
    add("CIMinimumComponent", {});

    // Film grain: faint speckles and stretched scratches out of the same noise.
    const auto image = make<CIImage>(picture), noise = CIFilter("CIRandomGenerator").outputImage();
    // Taking red, green and blue all from the green of the noise turns coloured noise into grey.
    const auto green = CIVector{0, 1, 0, 0}, none = CIVector{};
    // Alpha is the green times 0.005, so even the brightest speckle covers only half a percent.
    const auto speckles = CIFilter("CIColorMatrix", {{"inputImage", noise},
                                                     {"inputRVector", green},
                                                     {"inputGVector", green},
                                                     {"inputBVector", green},
                                                     {"inputAVector", CIVector{0, 0.005, 0, 0}}})
                              .outputImage();
    // Source atop keeps the alpha of the photo, so the endless noise shows only where the photo
    // is.
    const auto speckled =
        CIFilter("CISourceAtopCompositing", {{"inputImage", speckles}, {"inputBackgroundImage", image}}).outputImage();
    // Stretching the noise far more in height than in width makes upright streaks. Red becomes
    // four times the noise, while the bias holds green, blue and alpha at 1.
    const auto scratches =
        CIFilter("CIColorMatrix", {{"inputImage", noise->transformed(CGAffineTransform::scale(1.5, 25))},
                                   {"inputRVector", CIVector{4, 0, 0, 0}},
                                   {"inputGVector", none},
                                   {"inputBVector", none},
                                   {"inputAVector", none},
                                   {"inputBiasVector", CIVector{0, 1, 1, 1}}})
            .outputImage();
    // The least of the components makes grey: noise of 0.1 gives 0.4, a dark scratch, while 0.25
    // and more gives 1. Multiplied below, 1 leaves the photo as it is.
    const auto dark = CIFilter("CIMinimumComponent", {{"inputImage", scratches}}).outputImage();
    const auto film = CIFilter("CIMultiplyCompositing", {{"inputImage", dark}, {"inputBackgroundImage", speckled}});
    all.push_back({"film grain", painted(film.outputImage(), image->extent())});

    addMade("CIRandomGenerator", {});
    addMade("CIRadialGradient", {{"inputCenter", center}, {"inputRadius0", 40}, {"inputRadius1", 140}});
    addMade("CISmoothLinearGradient", {{"inputPoint0", CGPoint{60, 0}}, {"inputPoint1", CGPoint{340, 0}}});
    // The same gradient with a ramp of only two units, nearly a hard disc of radius 100.
    addMade("CIRadialGradient", {{"inputCenter", center}, {"inputRadius0", 99}, {"inputRadius1", 101}});
    sheet("filters-patterns", 4, all);
    for (const Named& each : all)
        EXPECT_EQ(each.picture.size(), QSize(400, 300)) << qPrintable(each.name);
}

// What the other ways between clips are built of: places, cuts, masks. Each begins and ends with one of the pictures.
TEST(Sheets, transitionsOutOfParts) {
    const CGRect all(0, 0, 200, 300);
    const double width = all.width(), height = all.height();
    const auto from = make<CIImage>(marked(UIColor(0.15, 0.3, 0.55))),
               to = make<CIImage>(marked(UIColor(0.6, 0.35, 0.2)));
    const auto moved = [](const Ref<CIImage>& image, double x, double y) {
        return image->transformed(CGAffineTransform::translation(x, y));
    };
    // White in the mask shows the new picture and black the old one, so each mask has to go from
    // all black to all white over the time.
    const auto masked = [&](const Ref<CIImage>& mask) {
        return CIFilter("CIBlendWithMask",
                        {{"inputImage", to}, {"inputBackgroundImage", from}, {"inputMaskImage", mask}})
            .outputImage();
    };
    // Each function builds the whole image for a time from 0 to 1. In the first, at 0.5, the new
    // picture lies 150 lower and the old one 150 higher than at rest, so they meet without a gap.
    const std::pair<const char*, std::function<Ref<CIImage>(double)>> ways[]{
        {"push up", [&](double t) { return moved(to, 0, (1 - t) * height)->composited(moved(from, 0, -t * height)); }},
        {"zoom in",
         [&](double t) {
             // Read from the last step to the first: the middle goes to the origin, the picture
             // grows, and the middle goes back. At 0.5 the factor is 1.4 and the picture 280 by
             // 420, hence the crop.
             const auto around = CGAffineTransform::translation(width / 2, height / 2)
                                     .scaledBy(1 + 0.8 * t, 1 + 0.8 * t)
                                     .translatedBy(-width / 2, -height / 2);
             const auto larger = from->transformed(around)->cropped(all);
             return CIFilter("CIDissolveTransition",
                             {{"inputImage", larger}, {"inputTargetImage", to}, {"inputTime", t}})
                 .outputImage();
         }},
        {"swipe left",
         [&](double t) { return to->cropped({width * (1 - t), 0, width * t, height})->composited(from); }},
        {"fade down",
         [&](double t) {
             // The middle of the ramp travels from -90 to 390, and the ramp reaches 90 to either
             // side. So it covers -180 to 0 at the start and 300 to 480 at the end, in both cases
             // outside the picture, which leaves the ends unmixed.
             const double middle = t * 1.6 * height - 0.3 * height;
             return masked(CIFilter("CISmoothLinearGradient", {{"inputPoint0", CGPoint{100, middle - 0.3 * height}},
                                                               {"inputPoint1", CGPoint{100, middle + 0.3 * height}}})
                               .outputImage());
         }},
        {"circle",
         [&](double t) {
             // Half the diagonal, about 180.3, reaches the corners. The extra 1 at the end moves
             // the soft rim, one unit wide, beyond them; without it the corners would keep some of
             // the old picture.
             const double radius = t * std::hypot(width, height) / 2 + (t == 1 ? 1 : 0);
             return masked(
                 CIFilter("CIRadialGradient",
                          {{"inputCenter", CGPoint{100, 150}}, {"inputRadius0", radius - 1}, {"inputRadius1", radius}})
                     .outputImage());
         }},
        {"dots",
         [&](double t) {
             // The screen turns an even grey into dots that grow with its brightness: black at 0
             // shows only the old picture, white at 1 only the new one.
             return masked(CIFilter("CIDotScreen", {{"inputImage", make<CIImage>(UIColor::gray(t))},
                                                    {"inputCenter", CGPoint{100, 150}},
                                                    {"inputWidth", 24}})
                               .outputImage());
         }},
    };
    std::vector<Named> pictures;
    for (const auto& [name, way] : ways) {
        for (const double time : {0.0, 0.5, 1.0}) {
            pictures.push_back({u"%1 %2"_s.arg(name).arg(time), painted(way(time), all)});
            // One step in a channel is allowed for rounding here, where the ready-made transitions
            // must match exactly.
            if (time == 0) EXPECT_LE(difference(pictures.back().picture, painted(from)), 1) << name;
            if (time == 1) EXPECT_LE(difference(pictures.back().picture, painted(to)), 1) << name;
        }
    }
    sheet("filters-transitions-of-parts", 9, pictures);
}
