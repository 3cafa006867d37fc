/*
 * Draws short texts with catalogue fonts and checks the pictures by size, alpha and colour, since
 * the lettering itself can only be judged by eye on the sheets some tests put together. Those
 * tests go from a settings object and a font through the fixture's picture helper to a picture.
 * Others make an image creator directly and ask it for measures, prepared text, plates or saved
 * files. Settings are shared objects that a test may change between two drawings, so the order of
 * drawing and changing matters.
 */
#include "Vantile/rendering/TextPictures.h"

#include "Vantile/catalogue/model/ImageFontModel.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/PathInfo.h"
#include "Vantile/rendering/AnimatedImageCreator.h"
#include "Vantile/rendering/FontImageGenerator.h"
#include "Vantile/rendering/LocalizedLabel.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "tests/rendering/Lettering.h"
#include "tests/support/Sheet.h"
#include "tests/support/TestClock.h"

#include <QImage>

using namespace Qt::StringLiterals;

namespace {

using PathType = PathInfo::PathType;

// Divides each side by four, so 1000 by 400 becomes 250 by 100. Each side is rounded by itself,
// which is why the aspect ratio is ignored. Limits checked on the result apply to the reduced
// size.
QImage half(const QImage& picture) {
    return picture.scaled(picture.size() / 4, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
}

} // namespace

TEST_F(Lettering, runsAlongAllShapes) {
    std::vector<Named> pictures;
    for (const PathType shape : allCases(PathType())) {
        if (shape == PathType::none) continue;
        const auto settings = text(u"WHAT A WONDERFUL DAY FOR A LONG WALK • "_s);
        // The circle alone gets an amount other than zero, 0.8; the other shapes are drawn with 0.
        settings->pathInfo = make<PathInfo>(shape, shape == PathType::circle ? 0.8 : 0);
        const auto peach = font("Montserrat-ExtraBold", Gradient(GradientType::juicyPeach, {}));
        const QImage picture = this->picture(peach, settings, 0.2);
        // The scale of 0.2 multiplies the layout, so more than 100 pixels means more than 500
        // units of text.
        EXPECT_GT(picture.width(), 100) << int(shape);
        pictures.push_back({settings->pathInfo->tipText(), picture});
    }
    sheet("text-shapes", 5, pictures);
}

TEST_F(Lettering, isMadeOfPictures) {
    std::vector<Named> pictures;
    for (const char* id : {"Marshmallow", "GoldLeaf", "NightSign", "Chalk", "CutOut", "Summer76", "Swing"}) {
        const auto add = [&](const Ref<ItemAdditionalInfo>& settings) {
            const QImage picture = half(this->picture(font(id), settings));
            // Measured after the reduction to a quarter, so the full picture has to be about 200
            // pixels wide. This catches a font that yields hardly any letters.
            EXPECT_GT(picture.width(), 50) << id;
            pictures.push_back({QString::fromUtf8(id), picture});
        };
        // One line, two lines and Cyrillic letters; the bent text below makes a fourth picture for
        // each font, which fills one row of the sheet.
        for (const char* words : {"Hello, Anna!", "Summer\nin the city", "Привет"})
            add(text(QString::fromUtf8(words)));
        const auto bent = text(u"Happy birthday to you! "_s);
        bent->pathInfo = make<PathInfo>(PathType::circle, 0.6);
        add(bent);
    }
    sheet("image-fonts", 4, pictures);
}

TEST_F(Lettering, standsOnAPlate) {
    std::vector<Named> pictures;
    for (const char* id : {"Manrope-ExtraBold", "Lobster", "Chalk"}) {
        const auto settings = text(u"Two lines\non one plate"_s);
        settings->textBackgroundInfo = TextBackgroundInfo{Gradient(UIColor(0.2, 0.3, 0.8)), -0.5, 0.2};
        pictures.push_back({QString::fromUtf8(id), half(picture(font(id), settings))});
    }
    sheet("text-plates", 3, pictures);
}

TEST_F(Lettering, isCutOutOfAPlateOfGlass) {
    std::vector<Named> pictures;
    for (const char* id : {"Manrope-ExtraBold", "Chalk"}) {
        const auto settings = text(u"Two lines\non one plate"_s);
        // The same settings are drawn three times: bare, then with a plate, then with glass. The
        // bare letters must be drawn before the plate is set, because they serve as the mask for
        // the comparison below.
        const QImage letters = picture(font(id), settings);
        settings->textBackgroundInfo = TextBackgroundInfo{Gradient(UIColor(0.2, 0.3, 0.8)), -0.5, 0.2};
        const QImage onPlate = picture(font(id), settings);
        settings->glassinessInfo = make<GlassinessInfo>(GlassinessInfo::MaterialType::materialLight, 0.2);
        const QImage glass = picture(font(id), settings);
        // The loops below read both pictures at the same coordinates, so a difference in size has
        // to end the test here.
        ASSERT_EQ(glass.size(), letters.size());
        int open = 0;
        for (int y = 0; y < letters.height(); ++y)
            for (int x = 0; x < letters.width(); ++x) {
                const int letter = qAlpha(letters.pixel(x, y));
                // Pixels partly covered by a letter's edge are neither hole nor plate and have no
                // exact value to expect.
                if (letter > 0 && letter < 255) continue;
                open += letter == 255;
                // Where a letter is solid (255) the glass must be fully open (0). Where there is
                // no letter (0) the glass must be as opaque as the plain plate at that point, its
                // rounded corners and surroundings included.
                ASSERT_EQ(qAlpha(glass.pixel(x, y)), letter == 255 ? 0 : qAlpha(onPlate.pixel(x, y))) << id;
            }
        // Without enough open pixels the comparison above could pass on a picture with no letters
        // in it.
        EXPECT_GT(open, 1000) << id;
        pictures.push_back({QString::fromUtf8(id), half(glass)});
    }
    sheet("text-glass-plates", 2, pictures);
}

TEST_F(Lettering, hasGradientsThatRunOnceOverAllOfItAndOverAWord) {
    const Gradient peach(GradientType::juicyPeach, {});
    const auto capitals = text(u"ill will"_s);
    // Changing the case must happen before the gradient is laid out: the whole picture has to
    // equal the one of text typed in capitals, whose letters have other widths.
    capitals->textCase = TextCase::uppercase;
    const QImage all = picture(font("Montserrat-ExtraBold", peach), capitals);
    EXPECT_EQ(all, picture(font("Montserrat-ExtraBold", peach), text(u"ILL WILL"_s)));

    const auto words = text(u"ILL WILL"_s);
    // The range is a start and a length: in "ILL WILL" the four characters from index 4 are
    // "WILL".
    words->attributes = std::vector<ItemTextAttributes>{{{4, 4}, peach}};
    const QImage word = picture(font("Montserrat-ExtraBold"), words);
    // Walks left along the middle row from the right edge to the first fully opaque pixel, so that
    // a half-covered edge does not blend into the colour. It stops at column 0 if there is none.
    const auto lastColor = [](const QImage& picture) {
        const int middle = picture.height() / 2;
        int x = picture.width() - 1;
        while (x > 0 && qAlpha(picture.pixel(x, middle)) < 255)
            --x;
        return picture.pixelColor(x, middle);
    };
    // Both texts end in the same L. A gradient over the whole line and one over the last word must
    // therefore arrive at the same colour there.
    EXPECT_EQ(lastColor(word), lastColor(all));
}

TEST_F(Lettering, hasNoNotchesInItsPlate) {
    TextImageCreator creator(font("Lobster"), make<PathInfo>(), {});
    creator.textBackgroundInfo.radius = 0.2;
    const double height = creator.lineHeight();
    // Counts the rounded corners of a plate behind three lines, the second narrower by the
    // difference and the third wider by it. Their sides are apart by half the difference at the
    // first step and by the whole of it at the second.
    const auto corners = [&](double difference) {
        const CGPath plate = creator.textPlate({{0, 0, 1000, height},
                                                {difference / 2, height, 1000 - difference, height},
                                                {-difference / 2, 2 * height, 1000 + difference, height}});
        return std::ranges::count(plate.elements(), CGPath::Element::curve, &CGPath::Element::kind);
    };
    // Steps of up to a fifth of a line are evened out, leaving a plain rectangle with 4 corners.
    // Steps of half a line and more stay: each of the two adds 2 corners on either side, so 4 + 2
    // * 4 = 12.
    EXPECT_EQ(corners(height * 0.2), 4);
    EXPECT_EQ(corners(height), 12);
}

TEST_F(Lettering, isAsLargeAsItsLinesAndMargins) {
    const auto settings = text(u"Two lines\nof text"_s);
    TextImageCreator creator(font("Lobster"), make<PathInfo>(), {});
    const NSAttributedString words(settings->currentText, creator.font->textAttributes(200));
    const CGSize lines = creator.usedTextRect(words).size;
    // Half a line height is the sum of both opposite margins, not the margin on one side. It is
    // the same for width and height.
    const double margins = creator.lineHeight() / 2;
    for (const double scale : {1.0, 3.0}) {
        const QImage picture = this->picture(font("Lobster"), settings, scale);
        EXPECT_NEAR(picture.width(), (lines.width + margins) * scale, 1);
        EXPECT_NEAR(picture.height(), (lines.height + margins) * scale, 1);
    }
    // An empty text gives a null picture, not one made of margins alone.
    EXPECT_TRUE(picture(font("Lobster"), text({})).isNull());
}

TEST_F(Lettering, isSeenHoweverLongItIs) {
    for (const char* id : {"Lobster", "Chalk"}) {
        const auto settings = text(u"A whole story. "_s.repeated(100));
        settings->pathInfo = make<PathInfo>(PathType::heart);
        const auto picture = TextPictures().text(font(id), *settings, 1);
        ASSERT_TRUE(picture) << id;
        // The text has 1500 characters. At one pixel per unit, a width of 30,000 would leave room
        // for only 833 rows within 25 million pixels, so the picture must keep its size in units
        // while being drawn with fewer pixels.
        EXPECT_GT(picture->size().width, 30'000);
        EXPECT_LT(picture->cgImage()->width() * picture->cgImage()->height(), 25'000'000);
    }
}

TEST_F(Lettering, doesWithoutItsFont) {
    const auto settings = text(u"Hello"_s);
    const auto nameless = font("Lobster");
    as<TextFontModel>(nameless->font.get())->fontName = u"NoSuchFace"_s;
    // Two ways to lose a font: above, a known font names a face that does not exist; here, the ID
    // itself cannot be found, which must leave a load error and still give a usable object.
    const auto lost = decodeJSON<Ref<Font>>(R"({"fontID":"lost","tintColor":null,"alignment":0})");
    ASSERT_TRUE(lost->loadError);
    const auto expected = [&](const UIFont& face) {
        return TextLayout(NSAttributedString(settings->currentText, {.font = face})).usedRect().width() +
               face.lineHeight() / 2;
    };
    // The fallbacks differ: an unknown face becomes the system font, an unknown ID becomes Roboto.
    // The widths are compared with a plain layout at size 200 plus the usual half line of margins.
    EXPECT_NEAR(picture(nameless, settings).width(), expected(UIFont::system(200)), 1);
    EXPECT_NEAR(picture(lost, settings).width(), expected(*UIFont::named(u"Roboto-Regular"_s, 200)), 1);
}

TEST_F(Lettering, makesDoWithTheLettersOfTheFont) {
    const auto jelly = make<AnimatedImageCreator>(font("Jelly"), make<PathInfo>(), TextBackgroundInfo());
    // The font has capitals only, so small letters are raised; the missing euro sign turns into a
    // space, next to the one already there. The line break survives.
    EXPECT_EQ(jelly->prepareText(NSAttributedString(u"Hi €\nab"_s)).string(), u"HI  \nAB");
    EXPECT_EQ(jelly->letterWidth(u"\n"_s), 0);
    // The canvas sets it in another size.
    const NSAttributedString words(u"JUMP"_s);
    const double width = jelly->textWidth(words);
    jelly->mappingLetterSize = jelly->letterSize = 200;
    // Widths follow the letter size in proportion, from 256 at first to 200 now, a ratio of
    // 0.78125.
    EXPECT_NEAR(jelly->textWidth(words) / width, 200.0 / 256, 1e-9);
    jelly->pathInfo = make<PathInfo>(PathType::circle, 0.5);
    // Text on a path is a single line, so the break becomes a space.
    EXPECT_EQ(jelly->prepareText(NSAttributedString(u"a\nb"_s)).string(), u"A B");

    const auto chalk = make<StaticImageCreator>(font("Chalk"), make<PathInfo>(), TextBackgroundInfo());
    EXPECT_EQ(chalk->prepareText(NSAttributedString(u"Hi"_s)).string(), u"Hi");
    // A character without a picture still takes up 200 units and gets the empty letter.
    EXPECT_EQ(chalk->letterWidth(u"☃"_s), 200);
    EXPECT_EQ(chalk->letterImage(u"☃"_s), emptyLetter());
}

TEST_F(Lettering, moves) {
    const auto jelly = make<AnimatedImageCreator>(font("Jelly"), make<PathInfo>(), TextBackgroundInfo());
    const auto moving = as<ZqImage>(jelly->makeImage(u"Jump up"_s, false));
    ASSERT_TRUE(moving);
    const auto& model = *as<AnimatedImageFontModel>(jelly->model);
    ASSERT_EQ(moving->animatedImageFrameCount(), *model.frameCount);
    EXPECT_NEAR(moving->animatedImageDurationAtIndex(0), 0.04, 1e-6);
    // The last frame is held for the model's own delay, or for 0 when it has none, while the first
    // lasts 0.04 seconds.
    EXPECT_NEAR(moving->animatedImageDurationAtIndex(int(*model.frameCount) - 1), model.animationDelay.value_or(0),
                1e-3);
    std::vector<Named> frames;
    for (int i = 0; i < moving->animatedImageFrameCount(); i += 2)
        frames.push_back({QString::number(i), moving->animatedImageFrameAtIndex(i)->cgImage()->pixels()});
    // The list holds every second frame, so its entry 2 is frame 4 and the font needs at least
    // five frames.
    EXPECT_NE(frames[0].picture, frames[2].picture);
    sheet("moving-text", 3, frames);

    for (const char* extension : {"gif", "webp"}) {
        const auto url = jelly->saveImage(u"Up"_s, u"jump"_s, QLatin1String(extension), false);
        ASSERT_TRUE(url) << extension;
        EXPECT_EQ(ZqImage::fromFile(url->toLocalFile())->animatedImageFrameCount(), *model.frameCount);
    }
    // Refused are an extension other than the animated formats and a name that would lead out of
    // the folder.
    EXPECT_FALSE(jelly->saveImage(u"Up"_s, u"jump"_s, u"mov"_s, false));
    EXPECT_FALSE(jelly->saveImage(u"Up"_s, u"../jump"_s, u"gif"_s, false));
}

// Whoever draws a font gets its measures from the program.
TEST_F(Lettering, measuresTheLettersOfAFont) {
    const auto chalk = make<StaticImageCreator>(font("Chalk"), make<PathInfo>(), TextBackgroundInfo());
    chalk->rebuildFontFiles();
    const QUrl folder = appendingPathComponent(FileManager::documentDirectory(), u"Chalk"_s);
    // Read back from the written files, not from the creator's memory, so writing and decoding are
    // tested as well.
    const auto made =
        decodePropertyList<Ref<ImageFontModel>>(FileManager::read(appendingPathComponent(folder, u"Chalk.plist"_s)));
    EXPECT_EQ(made->widths->at(u" "_s), 40);
    EXPECT_NEAR(double(made->widths->at(u"W"_s)), 110, 40);
    EXPECT_TRUE(made->letters.contains(u'Ж'));
    EXPECT_EQ(UIImage::fromData(FileManager::read(appendingPathComponent(folder, u"Chalk.webp"_s)))->size(),
              (CGSize{2000, 7600}));
}

TEST_F(Lettering, isInTheLanguageOfThePerson) {
    EXPECT_EQ(make<LocalizedLabel>("common.cancel_button")->text(), u"Cancel");
}

TEST_F(Lettering, showsSamplesInLists) {
    std::vector<std::pair<QString, bool>> made;
    // The callback copies the text, which ends with this call, but refers to the list, which must
    // outlive the answers.
    const auto ask = [&](const char* key, const char* fontID, const QString& text) {
        FontImageGenerator::shared().makeImage(
            FontImageGenerator::List::toolbar, QString::fromUtf8(key), font(fontID), text,
            [&made, text](const Ref<UIImage>& image) { made.emplace_back(text, bool(image)); });
    };
    ask("1", "Lobster", u"old"_s);
    // A second request under the same key replaces the first one, whose callback must not come.
    ask("1", "Lobster", u"new"_s);
    ask("2", "Jelly", u"jump"_s);
    ask("3", "Jelly", u"ÄÖÜ"_s);
    ASSERT_TRUE(runUntil([&] { return made.size() == 3; }));
    // The answers arrive in the order of asking. Letters the font lacks are answered with a null
    // image instead of silence.
    EXPECT_EQ(made, (std::vector<std::pair<QString, bool>>{{u"new"_s, true}, {u"jump"_s, true}, {u"ÄÖÜ"_s, false}}));
}
