/*
 * Compares the integer blending of premultiplied pixels with the same formulas in floating point,
 * and then checks blending as a step in tinting a picture. The table in formulas serves the modes
 * that treat every channel alone. Hue, saturation, colour and luminosity mix the channels, so they
 * are checked by the properties that their results must keep.
 */
#include "platform/graphics/Blend.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/CGImage.h"

#include <QRgb>

#include <cmath>
#include <map>
#include <random>

namespace {

using Mode = CGBlendMode;

// The formulas as books print them: source and backdrop as straight colours.
const std::map<Mode, double (*)(double, double)>& formulas() {
    // These three are static so that the lambdas in the table can call them without a capture; a
    // lambda that captures would not convert to the plain function pointer that the map holds.
    static const auto hardLight = +[](double s, double b) { return s <= 0.5 ? 2 * s * b : 1 - 2 * (1 - s) * (1 - b); };
    static const auto burn = +[](double s, double b) {
        // The order of the cases decides the corners: a white backdrop stays white even under a
        // black source, where the division would be by zero. In dodge a black backdrop likewise
        // stays black under a white source.
        return b >= 1 ? 1 : s <= 0 ? 0 : 1 - std::min(1.0, (1 - b) / s);
    };
    static const auto dodge = +[](double s, double b) { return b <= 0 ? 0 : s >= 1 ? 1 : std::min(1.0, b / (1 - s)); };
    static const std::map<Mode, double (*)(double, double)> all = {
        {Mode::normal, [](double s, double) { return s; }},
        {Mode::multiply, [](double s, double b) { return s * b; }},
        {Mode::screen, [](double s, double b) { return s + b - s * b; }},
        {Mode::overlay, [](double s, double b) { return hardLight(b, s); }},
        {Mode::darken, [](double s, double b) { return std::min(s, b); }},
        {Mode::lighten, [](double s, double b) { return std::max(s, b); }},
        {Mode::colorDodge, dodge},
        {Mode::colorBurn, burn},
        {Mode::softLight,
         [](double s, double b) {
             // Both branches meet at b = 0.25: ((4 - 12) * 0.25 + 4) * 0.25 is 0.5, and so is the
             // square root.
             const double lifted = b <= 0.25 ? ((16 * b - 12) * b + 4) * b : std::sqrt(b);
             return s <= 0.5 ? b - (1 - 2 * s) * b * (1 - b) : b + (2 * s - 1) * (lifted - b);
         }},
        {Mode::hardLight, hardLight},
        {Mode::difference, [](double s, double b) { return std::abs(s - b); }},
        {Mode::exclusion, [](double s, double b) { return s + b - 2 * s * b; }},
        {Mode::linearBurn, [](double s, double b) { return std::max(0.0, s + b - 1); }},
        {Mode::linearDodge, [](double s, double b) { return std::min(1.0, s + b); }},
        {Mode::linearLight, [](double s, double b) { return std::clamp(b + 2 * s - 1, 0.0, 1.0); }},
        {Mode::vividLight, [](double s, double b) { return s <= 0.5 ? burn(2 * s, b) : dodge(2 * s - 1, b); }},
        {Mode::pinLight, [](double s, double b) { return s <= 0.5 ? std::min(b, 2 * s) : std::max(b, 2 * s - 1); }},
        {Mode::subtract, [](double s, double b) { return std::max(0.0, b - s); }},
        {Mode::divide, [](double s, double b) { return b <= 0   ? 0
                                                       : s <= 0 ? 1
                                                                : std::min(1.0, b / s); }},
    };
    return all;
}

TEST(Blend, FollowsTheFormulasForClearHalfAndFullPixels) {
    // The fixed seed gives the same numbers on each run, so a failure can be repeated.
    std::mt19937 random(1);
    for (const auto& [mode, formula] : formulas()) {
        for (int round = 0; round < 3000; ++round) {
            const auto pixel = [&] {
                // Clear and full pixels take paths of their own in many blenders, so two of three
                // picks force them. Colours stay at or below alpha, as premultiplied pixels must,
                // and a quarter of them sit at 0 or at alpha, where the formulas change cases.
                const int alphas[] = {0, 255, int(random() % 256)}, alpha = alphas[random() % 3];
                const auto color = [&] {
                    return random() % 4 == 0 ? int(random() % 2) * alpha : int(random() % unsigned(alpha + 1));
                };
                return qRgba(color(), color(), color(), alpha);
            };
            const QRgb source = pixel(), backdrop = pixel();
            QRgb result = backdrop;
            blend(mode, &result, &source, 1);

            const double sa = qAlpha(source) / 255.0, ba = qAlpha(backdrop) / 255.0;
            const auto expected = [&](int s, int b) {
                const double straightS = sa > 0 ? s / 255.0 / sa : 0, straightB = ba > 0 ? b / 255.0 / ba : 0;
                // The source shows alone where the backdrop is clear, the backdrop where the
                // source is clear, and the formula counts where both cover. For two full pixels
                // only the last term is left: multiply with 100 and 200 gives 255 * (100 / 255) *
                // (200 / 255) = 78.4, so 78 passes.
                return 255 * ((1 - ba) * s / 255 + (1 - sa) * b / 255 + sa * ba * formula(straightS, straightB));
            };
            const auto description = [&] {
                return testing::Message() << int(mode) << std::hex << " " << source << " over " << backdrop;
            };
            // Half a step is the error of correct rounding; the extra 0.01 leaves room for
            // floating point, not for a blender that truncates.
            ASSERT_NEAR(qAlpha(result), 255 * (sa + ba - sa * ba), 0.51) << description();
            ASSERT_NEAR(qRed(result), expected(qRed(source), qRed(backdrop)), 0.51) << description();
            ASSERT_NEAR(qGreen(result), expected(qGreen(source), qGreen(backdrop)), 0.51) << description();
            ASSERT_NEAR(qBlue(result), expected(qBlue(source), qBlue(backdrop)), 0.51) << description();
        }
    }
}

TEST(Blend, TakesHueSaturationAndLuminosityFromOneSideEach) {
    const QRgb red = qRgb(255, 0, 0), gray = qRgb(128, 128, 128), green = qRgb(40, 120, 40);
    const auto mixed = [](Mode mode, QRgb source, QRgb backdrop) {
        blend(mode, &backdrop, &source, 1);
        return backdrop;
    };
    const auto luminosity = [](QRgb c) { return 0.3 * qRed(c) + 0.59 * qGreen(c) + 0.11 * qBlue(c); };

    EXPECT_EQ(mixed(Mode::hue, red, gray), gray) << "grey has no saturation to colour";
    // Without saturation only the luminosity of red is left: 0.3 * 255 = 76.5, rounded up.
    EXPECT_EQ(mixed(Mode::saturation, gray, red), qRgb(77, 77, 77));
    const QRgb colored = mixed(Mode::color, red, gray);
    EXPECT_GT(qRed(colored), qGreen(colored));
    EXPECT_EQ(qGreen(colored), qBlue(colored));
    for (const Mode mode : {Mode::hue, Mode::saturation, Mode::color}) {
        // These modes take their luminosity from the backdrop, here about 87. Three rounded
        // channels can shift it a little, hence the tolerance.
        EXPECT_NEAR(luminosity(mixed(mode, red, green)), luminosity(green), 1.5);
    }
    EXPECT_NEAR(luminosity(mixed(Mode::luminosity, gray, green)), 128, 1);
}

// As pictures are tinted: over black, the colour in its mode, then cut to the picture's own shape.
TEST(Blend, TintingASoftDiscKeepsItsAlphaInEveryMode) {
    CGContext disc(32, 32);
    disc.drawRadialGradient({{UIColor::white(), UIColor::white(), UIColor::gray(1, 0)}, {0, 0.5, 1}}, {16, 16}, 0, 16);
    const auto image = disc.makeImage();
    const CGRect all(0, 0, 32, 32);
    for (int mode = 0; mode <= int(Mode::luminosity); ++mode) {
        CGContext context(32, 32);
        // The opaque black gives each mode a full backdrop, so the alpha before the cut is 255
        // everywhere and destinationIn leaves exactly the picture's own.
        context.fill(all, UIColor::black());
        context.draw(image, all);
        context.setBlendMode(Mode(mode));
        context.fill(all, UIColor(1, 0.4, 0.2));
        context.setBlendMode(Mode::destinationIn);
        context.draw(image, all);
        const auto tinted = context.makeImage();
        for (int i = 0; i < 32 * 32; ++i) {
            ASSERT_EQ(qAlpha(tinted->pixels().pixel(i % 32, i / 32)), qAlpha(image->pixels().pixel(i % 32, i / 32)))
                << mode;
        }
        if (Mode(mode) == Mode::multiply) {
            // The disc is white and full at its centre, so multiply gives the tint itself: 0.4 *
            // 255 = 102 and 0.2 * 255 = 51.
            EXPECT_EQ(tinted->pixels().pixel(16, 16), qRgb(255, 102, 51));
        }
    }
}

} // namespace
