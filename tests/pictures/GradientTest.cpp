/*
 * Follows gradients from the list of presets to their use as a tint, in a view and as a pattern,
 * mostly by drawing small images and reading single pixels. With stamp() the tinting tests get a
 * shape which has a full, a half covered and a clear part, so colour and outline can be checked
 * apart. Presets are also held to their numbers, since the number is what the JSON carries.
 */
#include "gradients/Gradient.h"

#include "gradients/GradientLayers.h"
#include "gradients/GradientView.h"
#include "gradients/Tinting.h"
#include "platform/foundation/Coder.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "tests/support/Sheet.h"

#include <gtest/gtest.h>

namespace {

QColor pixel(const Ref<UIImage>& image, int x, int y) {
    return image->cgImage()->pixels().pixelColor(x, y);
}

// Alpha is compared too, so a clear pixel does not pass for an opaque black one.
bool isNear(const QColor& one, const QColor& other, int tolerance = 2) {
    return std::abs(one.red() - other.red()) <= tolerance && std::abs(one.green() - other.green()) <= tolerance &&
           std::abs(one.blue() - other.blue()) <= tolerance && std::abs(one.alpha() - other.alpha()) <= tolerance;
}

// Half clear, half a colour, and one half covered column between them.
Ref<UIImage> stamp(const UIColor& color) {
    return UIGraphicsImageRenderer({20, 10}, 1).image([&](CGContext& context) {
        context.fill({0, 0, 9, 10}, color);
        context.fill({9, 0, 1, 10}, color.withAlphaComponent(0.5));
    });
}

TEST(Gradient, EveryPresetLooksLikeSomething) {
    std::vector<Named> pictures;
    for (const GradientType type : allCases(GradientType())) {
        const auto image = gradientImage(type, UIColor(1, 0.87, 0.33), {0, 0, 110, 60});
        pictures.push_back(
            {QString::number(int(type)) + u' ' + gradientPresetDisplayName(type), image->cgImage()->pixels()});
        // The four corners and the middle must be opaque, or whatever lies below would shine
        // through the preset.
        for (const auto [x, y] : {std::pair{0, 0}, {109, 0}, {55, 30}, {0, 59}, {109, 59}})
            EXPECT_EQ(pixel(image, x, y).alpha(), 255) << "a hole in preset " << int(type);
    }
    sheet("gradients", 12, pictures);
}

TEST(Gradient, PresetsKeepTheirNumbersAndPlaces) {
    // A topLeft of 0 means that just number and name are checked. Two of these presets have no
    // name, and an empty text must come back for them.
    const struct {
        GradientType type;
        int number;
        const char* name;
        QRgb topLeft, bottomRight;
    } cases[] = {
        {GradientType::warmFlame, 0, "Warm Flame", 0xFFFDB5B0, 0xFFFDB5B0},
        {GradientType::nightFade, 1, "Night Fade", 0xFFFBC2EB, 0xFFA18CD1},
        {GradientType::blackSea, 152, "Black Sea", 0xFF2CD8D5, 0xFF8E37D7},
        {GradientType::breezy, 181, "", 0, 0},
        {GradientType::goldSunrise, 184, "", 0xFFE7CD9B, 0xFFFFCF8B},
        {GradientType::gold4, 213, "Gold 4", 0, 0},
        {GradientType::winterIce6, 236, "Winter Ice 6", 0, 0},
    };
    for (const auto& each : cases) {
        EXPECT_EQ(int(each.type), each.number);
        EXPECT_EQ(gradientPresetDisplayName(each.type), QString::fromUtf8(each.name));
        if (each.topLeft == 0) continue;
        const auto image = gradientImage(each.type, {}, {0, 0, 100, 100});
        EXPECT_TRUE(isNear(pixel(image, 0, 0), QColor(each.topLeft), 4)) << each.name;
        EXPECT_TRUE(isNear(pixel(image, 99, 99), QColor(each.bottomRight), 4)) << each.name;
    }
}

TEST(Gradient, TravelsAsJSON) {
    Gradient gradient(GradientType::winterIce6, UIColor(0.25, 0.5, 0.75, 0.5));
    gradient.blendMode = CGBlendMode::softLight;
    const QByteArray text = encodeJSON(gradient);
    EXPECT_TRUE(text.startsWith(R"({"type":236,"blendMode":8,"color":[")")) << text.constData();

    const auto read = decodeJSON<Gradient>(text);
    EXPECT_EQ(read, gradient);
    EXPECT_EQ(read.blendMode, CGBlendMode::softLight);

    // Works on a copy, so faults do not add up. If a pattern is no longer found, the text stays
    // whole and decodes, and the missing exception makes the test fail.
    const auto with = [&](const char* from, const char* to) { return QByteArray(text).replace(from, to); };
    for (const QByteArray& broken :
         {with("236", "237"), with("\"type\":236,", ""), with("\"blendMode\":8,", ""), with(":8", ":28"),
          with("\"color\":[", "\"color\":[\"\","), with("\"color\"", "\"colour\"")})
        EXPECT_THROW(decodeJSON<Gradient>(broken), DecodingError) << broken.constData();
}

TEST(Gradient, OnlyAClearPlainColorIsClear) {
    EXPECT_TRUE(Gradient(UIColor::clear()).isClear());
    EXPECT_FALSE(Gradient(UIColor::black()).isClear());
    // A preset brings its own colours, so the clear one handed along does not make it clear.
    EXPECT_FALSE(Gradient(GradientType::nightSky, UIColor::clear()).isClear());
}

TEST(GradientView, RunsAcrossDownOrFromCornerToCorner) {
    const auto view = make<GradientView>(CGRect{0, 0, 100, 100});
    view->setLeftColor(UIColor::black());
    view->setRightColor(UIColor::white());
    const auto grays = [&](int way) {
        view->setLeftToRight(way);
        const auto image = UIGraphicsImageRenderer({100, 100}, 1).image([&](CGContext& context) {
            render(snapshot(*view->layer()), context);
        });
        // Dividing by 100 sorts the grays into 0 for dark, 1 for middle and 2 for light, at the
        // top right, bottom left and bottom right. Running across, the top right is light; running
        // down, the bottom left. From corner to corner both lie half way, at about 127, which
        // gives 1.
        return std::array{pixel(image, 99, 0).red() / 100, pixel(image, 0, 99).red() / 100,
                          pixel(image, 99, 99).red() / 100};
    };
    EXPECT_EQ(grays(0), (std::array{2, 0, 2}));
    EXPECT_EQ(grays(1), (std::array{0, 2, 2}));
    EXPECT_EQ(grays(2), (std::array{1, 1, 2}));
}

TEST(Tinting, ColorsWhatIsThereAndKeepsItsShape) {
    const struct {
        Gradient tint;
        CGBlendMode mode;
        UIColor picture;
        QColor expected;
    } cases[] = {
        {Gradient(UIColor(1, 0, 0)), CGBlendMode::multiply, UIColor::white(), QColor(255, 0, 0)},
        {Gradient(UIColor(1, 0, 0)), CGBlendMode::normal, UIColor::black(), QColor(255, 0, 0)},
        {Gradient(UIColor(0, 0, 1)), CGBlendMode::screen, UIColor(1, 0, 0), QColor(255, 0, 255)},
        {Gradient(GradientType::coupDeGrace, {}), CGBlendMode::normal, UIColor::black(), QColor(0xDCD9D4)},
    };
    for (auto each : cases) {
        each.tint.blendMode = each.mode;
        const auto image = tinted(stamp(each.picture), each.tint);
        EXPECT_TRUE(isNear(pixel(image, 0, 5), each.expected, 3)) << pixel(image, 0, 5).name().toStdString();
        // A half covered pixel must show the expected colour at alpha 128, with nothing of the
        // picture's old colour or a dark fringe mixed in.
        QColor edge = each.expected;
        edge.setAlpha(128);
        EXPECT_TRUE(isNear(pixel(image, 9, 5), edge, 8)) << "A soft edge has the same colour";
        EXPECT_EQ(pixel(image, 15, 5).alpha(), 0);
    }
    const auto plain = stamp(UIColor::white());
    EXPECT_EQ(tinted(plain, std::nullopt), plain);
}

TEST(Tinting, FillsTheShapeWithOneColor) {
    const auto image = fillAlpha(stamp(UIColor(0, 1, 0)), UIColor(0, 0, 1));
    // Exact blue shows that the green is replaced and not blended; the picture gives no more than
    // its shape.
    EXPECT_EQ(pixel(image, 0, 0), QColor(0, 0, 255));
    EXPECT_EQ(pixel(image, 15, 0).alpha(), 0);
}

TEST(Tinting, TurnsSidewaysPicturesUpright) {
    const auto wide = stamp(UIColor::white());
    const auto image = tinted(make<UIImage>(wide->cgImage(), 2, UIImageOrientation::right), Gradient(UIColor(1, 0, 0)));
    // Turned, the 20 × 10 pixels are 10 × 20, which at scale 2 makes 5 × 10 points. As pixel()
    // counts pixels, the bottom row below is 19.
    EXPECT_EQ(image->size(), (CGSize{5, 10}));
    EXPECT_EQ(image->orientation(), UIImageOrientation::up);
    // Turned by a quarter clockwise, the left half is on top.
    EXPECT_EQ(pixel(image, 5, 0), QColor(255, 0, 0));
    EXPECT_EQ(pixel(image, 5, 19).alpha(), 0);
}

TEST(Tinting, APatternRemembersItsGradient) {
    // Even for an area without height the tile must be 1 high, or there would be nothing to
    // repeat.
    const CGRect letter{0, 0, 40, 0};
    const UIColor pattern = gradientPatternColor(GradientType::gold1, UIColor::black(), letter);
    ASSERT_TRUE(pattern.isPattern());
    EXPECT_EQ(pattern.patternImage()->size(), (CGSize{40, 1}));
    EXPECT_EQ(gradientOf(pattern), Gradient(GradientType::gold1, UIColor::black()));

    const UIColor plain(0.5, 0, 0);
    // The plain type gives back the colour itself and no pattern. Without any colour the answer is
    // white, even for a preset.
    EXPECT_EQ(gradientPatternColor(GradientType::color, plain, letter), plain);
    EXPECT_EQ(gradientOf(plain), Gradient(plain));
    EXPECT_EQ(gradientPatternColor(GradientType::gold1, std::nullopt, letter), UIColor::white());
}

// A swash to the left of the text goes on where the letters begin.
TEST(Tinting, APatternReachesBeforeItsBeginning) {
    // The tile begins with what belongs at 0, and the part before that sits at its end. For x =
    // -10 this is column 30 of the tile, but column 0 of the whole image, which starts at -10.
    // Adding 40 first is needed because the remainder of a negative number is negative in C++.
    const CGRect area{-10, 0, 40, 1};
    const auto tile = gradientPatternColor(GradientType::deepBlue, UIColor(), area).patternImage();
    const auto whole = gradientImage(GradientType::deepBlue, UIColor(), area);
    for (const int x : {-10, -1, 0, 29})
        EXPECT_EQ(pixel(tile, (x + 40) % 40, 0), pixel(whole, x + 10, 0)) << x;
}

} // namespace
