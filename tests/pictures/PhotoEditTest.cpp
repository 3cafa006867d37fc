/*
 * Checks the photo editor's calculations, from single colour values up to whole stored edits. The
 * colour tests turn a QImage into a filterable image, run it through ImageProcessor and render it
 * back, then compare pixels with formulas worked out here or with limits on how far they may move.
 * Others cover the ranges of values, their JSON form and the rendering of a stored state. The
 * automatic values are tried on a picture that needs help and on ones that could easily lose, and
 * the last test draws a sheet of the adjustments.
 */
#include "PhotoEditorKit/model/AdjustmentMatrix.h"
#include "PhotoEditorKit/model/AutoValues.h"
#include "PhotoEditorKit/model/EditState.h"
#include "PhotoEditorKit/model/ImageProcessor.h"
#include "PhotoEditorKit/model/PhotoEditorRenderer.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/ImageData.h"
#include "platform/graphics/UIImage.h"
#include "tests/support/Sheet.h"
#include "tests/support/SourceTree.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <set>

using namespace Qt::StringLiterals;

using enum AdjustmentKind;
using Values = AdjustmentValues::Values;

namespace {

QImage painted(const Ref<CIImage>& image) {
    return CIContext().createCGImage(image, image->extent())->pixels();
}

QImage plain(const QColor& color, int width = 8, int height = 8) {
    QImage picture(width, height, QImage::Format_RGB32);
    picture.fill(color);
    return picture;
}

Ref<CIImage> filterable(const QImage& picture) {
    return make<CIImage>(make<CGImage>(picture));
}

QColor adjusted(const QColor& color, const Values& values) {
    return painted(ImageProcessor::apply(filterable(plain(color)), values)).pixelColor(4, 4);
}

bool isNear(const QColor& a, const QColor& b, int tolerance = 2) {
    const auto far = [&](int one, int other) { return std::abs(one - other) > tolerance; };
    return !far(a.red(), b.red()) && !far(a.green(), b.green()) && !far(a.blue(), b.blue());
}

// The byte that stands for so much light.
int byte(double light) {
    // Light outside 0 to 1 is cut off, as in a finished picture. For example, 0.45 becomes 179 and
    // 0.55 becomes 196.
    light = std::clamp(light, 0.0, 1.0);
    return int(std::round(255 * (light <= 0.0031308 ? 12.92 * light : 1.055 * std::pow(light, 1 / 2.4) - 0.055)));
}

// The way back from byte(). It takes fractions, because tones are changed between whole bytes, and
// cuts nothing off: that is left to byte().
double light(double byte) {
    const double value = byte / 255.0;
    return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
}

} // namespace

TEST(PhotoEdits, colorsFollowTheFormulas) {
    struct Case {
        Values values;
        std::function<std::array<double, 3>(double)> expected;
    };
    const auto alike = [](auto change) {
        return [change](double x) { return std::array{change(x), change(x), change(x)}; };
    };
    // Tones count on the numbers of the picture as it is coded.
    const auto coded = [&](auto change) {
        return alike([change](double x) { return light(255 * change(byte(x) / 255.0)); });
    };
    // An exposure of 100 is one and a half stops, a factor of about 2.83. For a gray of 200, whose
    // light is about 0.58, that gives 1.63, so 255 is expected.
    const Case cases[]{
        {{{exposure, 100}}, alike([](double x) { return x * std::exp2(1.5); })},
        {{{warmth, 50}}, [](double x) { return std::array{x * 1.1, x, x * 0.9}; }},
        {{{tint, -100}}, [](double x) { return std::array{x, x * 1.2, x}; }},
        {{{blackPoint, 100}}, coded([](double x) { return (x - 0.25) / 0.75; })},
        {{{brightness, -40}}, coded([](double x) { return x - 0.1; })},
        {{{contrast, 100}}, coded([](double x) { return (x - 0.5) * 1.35 + 0.5; })},
        {{{saturation, 100}}, alike([](double x) { return x; })},
        // First the exposure, then the brightness, then the contrast.
        {{{contrast, -100}, {exposure, -50}, {brightness, 20}},
         [](double x) {
             // The list names contrast first, but the result must not depend on that. Here the
             // exposure works on light with a factor of 2^-0.75, and the other two then work on
             // the coded tone: plus 0.05 for brightness, a slope of 0.65 around the middle for
             // contrast.
             const double tone = byte(x * std::exp2(-0.75)) / 255.0;
             const double result = light(255 * ((tone + 0.05 - 0.5) * 0.65 + 0.5));
             return std::array{result, result, result};
         }},
    };
    for (const Case& each : cases) {
        for (const int gray : {60, 130, 200}) {
            const auto [red, green, blue] = each.expected(light(gray));
            const QColor expected(byte(red), byte(green), byte(blue));
            const QColor is = adjusted(QColor(gray, gray, gray), each.values);
            EXPECT_TRUE(isNear(is, expected))
                << rawValue(each.values.begin()->first).toStdString() << ' ' << gray << ": " << is.name().toStdString()
                << " not " << expected.name().toStdString();
        }
    }
    // A gray shows nothing of saturation, so a red is used, and its lead of red over green is
    // compared with the same colour left unedited.
    const QColor gray = adjusted(QColor(200, 40, 40), {{saturation, -100}}), full = adjusted(QColor(200, 40, 40), {});
    EXPECT_LT(gray.red() - gray.green(), full.red() - full.green());
}

// Small steps stay small in the shadows, too, and large ones leave a picture.
TEST(PhotoEdits, smallStepsOfTonesAreSmall) {
    QImage ramp(256, 1, QImage::Format_RGB32);
    for (int gray = 0; gray < 256; ++gray)
        ramp.setPixel(gray, 0, qRgb(gray, gray, gray));
    for (const AdjustmentKind kind : {brightness, contrast, blackPoint}) {
        for (const double value : {-100.0, -20.0, 20.0, 100.0}) {
            const QImage result = painted(ImageProcessor::apply(filterable(ramp), {{kind, value}}));
            int farthest = 0;
            std::set<int> tones;
            for (int gray = 0; gray < 256; ++gray) {
                const int now = qRed(result.pixel(gray, 0));
                farthest = std::max(farthest, std::abs(now - gray));
                tones.insert(now);
            }
            const std::string name = title(kind).toStdString() + ' ' + std::to_string(int(value));
            // The limits follow from the formulas: brightness 20 adds 0.05, which is 12.75 of 255,
            // and black point 100 moves a tone of 0.25 down to 0, which is 63.75. The lower limit
            // catches an adjustment that does nothing, and the count of tones one that flattens
            // the ramp.
            EXPECT_GT(farthest, 5) << name;
            EXPECT_LE(farthest, std::abs(value) == 20 ? 13 : 64) << name;
            EXPECT_GE(tones.size(), 160U) << name;
        }
    }
}

TEST(PhotoEdits, tonesMoveWhereTheyShould) {
    const auto change = [](AdjustmentKind kind, double value, int gray) {
        return adjusted(QColor(gray, gray, gray), {{kind, value}}).red() - gray;
    };
    // 60 stands for the shadows, 215 and 220 for the highlights: shadows and highlights must each
    // move their own end and leave the other within 6.
    EXPECT_GT(change(shadows, 100, 60), 15);
    EXPECT_LT(change(shadows, -100, 60), -15);
    EXPECT_NEAR(change(shadows, 100, 220), 0, 6);
    EXPECT_GT(change(highlights, 100, 215), 8);
    EXPECT_LT(change(highlights, -100, 215), -8);
    EXPECT_NEAR(change(highlights, -100, 60), 0, 6);
    EXPECT_GT(change(brilliance, 100, 60), 5);
    EXPECT_LT(change(brilliance, -100, 60), -5);
    for (const int end : {0, 255}) {
        for (const AdjustmentKind kind : {shadows, highlights, brilliance})
            EXPECT_NEAR(change(kind, 100, end), 0, 1) << end;
    }
}

TEST(PhotoEdits, oldValuesAreTakenOffAgain) {
    const Values all{{exposure, 30},  {warmth, 40},      {tint, -30},    {blackPoint, 10}, {brightness, 10},
                     {contrast, -20}, {saturation, -40}, {vibrance, 20}, {shadows, 30},    {highlights, -30}};
    for (const QColor& color : {QColor(120, 90, 60), QColor(60, 110, 150), QColor(170, 170, 160)}) {
        const auto there = ImageProcessor::apply(filterable(plain(color)), all);
        // First the edit must change the colour by more than 8 somewhere, or a way back that does
        // nothing would pass as well.
        EXPECT_FALSE(isNear(painted(there).pixelColor(4, 4), color, 8));
        EXPECT_TRUE(isNear(painted(ImageProcessor::invert(there, all)).pixelColor(4, 4), color, 8))
            << color.name().toStdString()
            << painted(ImageProcessor::invert(there, all)).pixelColor(4, 4).name().toStdString();
    }
    // Without any saturation there is no way back.
    const AdjustmentMatrix gray{.rows = {AdjustmentMatrix::Row{0.3, 0.3, 0.4}, {0.3, 0.3, 0.4}, {0.3, 0.3, 0.4}}};
    EXPECT_FALSE(gray.inverted());
}

TEST(PhotoEdits, masksAreStretchedToThePicture) {
    const auto blue = filterable(plain(Qt::blue, 40, 20)), green = filterable(plain(Qt::green, 40, 20));
    QImage half(10, 10, QImage::Format_Grayscale8);
    half.fill(0);
    for (int y = 0; y < 10; ++y)
        std::fill_n(half.scanLine(y), 5, 255);

    const QImage mixed = painted(ImageProcessor::blend(green, blue, filterable(half)));
    ASSERT_EQ(mixed.size(), QSize(40, 20));
    // The mask grows by 4 across and 2 down, so its edge lies at 20. Both points are 15 away from
    // it and see none of a softened seam. White shows the first picture, black the second.
    EXPECT_EQ(mixed.pixelColor(5, 10), QColor(Qt::green));
    EXPECT_EQ(mixed.pixelColor(35, 10), QColor(Qt::blue));

    const QImage marked = painted(ImageProcessor::maskOverlay(blue, filterable(half), 0.45));
    EXPECT_TRUE(isNear(marked.pixelColor(5, 10), QColor(byte(0.45), 0, byte(0.55))))
        << marked.pixelColor(5, 10).name().toStdString();
    EXPECT_EQ(marked.pixelColor(35, 10), QColor(Qt::blue));
}

TEST(PhotoEdits, picturesAreOnlyMadeSmaller) {
    const auto picture = filterable(plain(Qt::red, 101, 50));
    EXPECT_EQ(ImageProcessor::downscale(picture, 0.5)->extent(), CGRect(0, 0, 50, 25));
    // Nothing to shrink by: these scales hand the picture back as it is, even 0.999, which is
    // close to 1.
    for (const double scale : {0.0, -1.0, 0.999, 2.0})
        EXPECT_EQ(ImageProcessor::downscale(picture, scale), picture);
}

TEST(PhotoEdits, valuesStayWithinTheirRange) {
    AdjustmentValues values;
    values.setValue(shadows, -150);
    values.setValue(sharpness, -20);
    values.setValue(vignette, -20);
    values.setValue(exposure, 30);
    values.setValue(exposure, 0.00005);
    // -150 is cut to -100. Sharpness has nothing below 0, so -20 ends at 0 and is not stored,
    // while vignette keeps it. An exposure of 0.00005 counts as 0 and removes the 30 from before.
    EXPECT_EQ(values.storage, (Values{{shadows, -100}, {vignette, -20}}));

    values.disabled = {shadows};
    EXPECT_EQ(values.effectiveValues(), (Values{{vignette, -20}}));
    EXPECT_EQ(decodeJSON<AdjustmentValues>(encodeJSON(values)), values);
}

TEST(PhotoEdits, storedStatesAreReadWithCare) {
    // Names that are not known are skipped, in the storage, in the disabled list and beside the
    // values, and the rest is still read.
    const auto read = decodeJSON<EditState>(
        R"({"values":{"storage":{"exposure":12.5,"sparkle":3},"disabled":["sparkle","tint"]},"new":1})");
    EXPECT_EQ(read.values.storage, (Values{{exposure, 12.5}}));
    EXPECT_EQ(read.values.disabled, std::set{tint});
    EXPECT_EQ(encodeJSON(EditState()), R"({"values":{"storage":{},"disabled":[]}})");

    constexpr auto crop = R"({"rotate90Count":1,"flipH":true,"flipV":false,"straightenDegrees":2.5,"perspectiveV":0,)"
                          R"("perspectiveH":-3,"cropBox":[[1,2],[3,4]],"zoomScale":1.5,"contentOffset":[5,6]})";
    const auto state = decodeJSON<CropState>(crop);
    EXPECT_FALSE(state.aspectRatio);
    EXPECT_EQ(state.cropBox, CGRect(1, 2, 3, 4));
    EXPECT_EQ(decodeJSON<CropState>(encodeJSON(state)), state);
    EXPECT_FALSE(encodeJSON(state).contains("aspectRatio"));

    for (const char* broken : {"{}", R"({"values":{}})", R"({"values":{"storage":{"tint":"a lot"}}})",
                               R"({"values":{"storage":{}},"cropState":{"rotate90Count":1}})"})
        EXPECT_THROW(decodeJSON<EditState>(broken), DecodingError) << broken;
}

TEST(PhotoEdits, elementsShowTheirStoredState) {
    const auto photo = make<UIImage>(make<CGImage>(plain(QColor(100, 100, 100), 20, 10)), 2, UIImageOrientation::right);
    EditState state;
    state.values.setValue(exposure, 100);
    const auto shown = PhotoEditorRenderer::render(photo, encodeJSON(state));
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->size(), (CGSize{10, 20})) << "upright, a pixel a point";
    EXPECT_TRUE(
        isNear(shown->cgImage()->pixels().pixelColor(3, 3), adjusted(QColor(100, 100, 100), {{exposure, 100}})));

    // The exposure is disabled so that the baked picture shows through unchanged. It takes the
    // place of the photo, size and all.
    state.values.disabled = {exposure};
    state.bakedBasePNG = pngData(make<CGImage>(plain(Qt::red, 6, 7)));
    const auto baked = PhotoEditorRenderer::render(photo, encodeJSON(state));
    EXPECT_EQ(baked->size(), (CGSize{6, 7}));
    EXPECT_EQ(baked->cgImage()->pixels().pixelColor(3, 3), QColor(Qt::red));

    // A base that is no picture falls back to the photo, but a state that cannot be read gives no
    // image at all.
    state.bakedBasePNG = "no picture";
    EXPECT_EQ(PhotoEditorRenderer::render(photo, encodeJSON(state))->size(), (CGSize{10, 20}));
    EXPECT_FALSE(PhotoEditorRenderer::render(photo, "no state"));
}

TEST(PhotoEdits, autoBrightensADullPhoto) {
    QImage dull(64, 64, QImage::Format_RGB32);
    for (int y = 0; y < 64; ++y) {
        for (int x = 0; x < 64; ++x)
            dull.setPixelColor(x, y, QColor(40 + x, 45 + x, 50 + y));
    }
    const Values values = autoValues(filterable(dull));
    ASSERT_TRUE(values.contains(exposure));
    EXPECT_GT(values.at(exposure), 10);
    const QImage better = painted(ImageProcessor::apply(filterable(dull), values));
    EXPECT_GT(better.pixelColor(60, 60).green(), dull.pixelColor(60, 60).green() + 20);
    EXPECT_TRUE(autoValues(CIImage::empty()).empty());
}

// Strong colours and deep shadows, as at sunset: there is nothing to gain, and all of it could be lost.
TEST(PhotoEdits, autoTakesNothingFromAGoodPhoto) {
    // No channel starts at 0 and red ends at 242, so a pixel counted as lost below was cut off by
    // the edit.
    QImage sunset(200, 200, QImage::Format_RGB32);
    for (int y = 0; y < 200; ++y) {
        for (int x = 0; x < 200; ++x)
            sunset.setPixelColor(x, y, QColor(4 + 240 * y / 200, 2 + 120 * y / 200, 3 + 60 * x / 200));
    }
    const QImage after = painted(ImageProcessor::apply(filterable(sunset), autoValues(filterable(sunset))));
    int lost = 0, farthest = 0;
    for (int y = 0; y < 200; ++y) {
        for (int x = 0; x < 200; ++x) {
            const QColor now = after.pixelColor(x, y), then = sunset.pixelColor(x, y);
            lost += std::min({now.red(), now.green(), now.blue()}) == 0 || now.red() == 255;
            if (y == 0) farthest = std::max(farthest, std::abs(now.red() - then.red()));
        }
    }
    EXPECT_LE(lost, 200) << "half a percent";
    EXPECT_LE(farthest, 4) << "black stays black";
}

// In a smaller picture they would be as dark as the sky.
TEST(PhotoEdits, autoKeepsTheStarsOfALargePhoto) {
    // The sky reaches no more than 99 in blue and the stars have 230, so a 255 can only come from
    // the edit.
    QImage night(1920, 1280, QImage::Format_RGB32);
    for (int y = 0; y < 1280; ++y) {
        for (int x = 0; x < 1920; ++x)
            night.setPixelColor(x, y, QColor(10 + x / 32, 12 + x / 32, 20 + y / 16));
    }
    for (int star = 0; star < 50000; ++star)
        night.setPixelColor(star * 7919 % 1920, star * 104729 / 1920 % 1280, QColor(225, 225, 230));
    const QImage after = painted(ImageProcessor::apply(filterable(night), autoValues(filterable(night))));
    int lost = 0;
    for (int y = 0; y < 1280; ++y)
        for (int x = 0; x < 1920; ++x)
            lost += after.pixelColor(x, y).blue() == 255;
    EXPECT_LE(lost, 1920 * 1280 / 200) << "half a percent";
}

// Every adjustment at both ends.
TEST(PhotoEdits, sheet) {
    const QImage photo = QImage(inSourceTree(u"resources/images/blendmodeImage.png"_s));
    std::vector<Named> pictures;
    for (const AdjustmentKind kind : casesOf<AdjustmentKind>()) {
        if (kind == auto_) continue;
        for (const double end : {-100.0, 100.0}) {
            // Adjustments that start at 0 have no lower end. For them -100 gives no values, and
            // the picture stands in the sheet as it is.
            const auto values = end < range(kind).lowest ? Values() : Values{{kind, end}};
            const QImage picture = painted(ImageProcessor::apply(filterable(photo), values));
            // Works both ways: without values not a pixel may differ, with values at least one
            // must. The photo is converted first, since images of different formats are not equal.
            EXPECT_EQ(values.empty(), picture == photo.convertToFormat(picture.format())) << title(kind).toStdString();
            pictures.push_back({values.empty() ? u"as it is"_s : title(kind) + ' ' + QString::number(end), picture});
        }
    }
    pictures.push_back(
        {title(auto_), painted(ImageProcessor::apply(filterable(photo), autoValues(filterable(photo))))});
    sheet("photo-adjustments", 6, pictures);
}
