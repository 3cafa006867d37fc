/*
 * Checks what text looks like once painted, by drawing it on clear images and examining the
 * pixels. The helpers text and look build styled strings, drawn gives a fresh canvas to a drawing
 * function, and ink finds the part that was painted. Layouts, single glyphs and plain outlines go
 * through the same steps, so their results can be compared with each other or with computed
 * places. Many tests also put their texts on a Sheet, which is kept as a picture to look at; the
 * checks themselves mostly use separate images without its ground.
 */
#include "platform/graphics/CGGradient.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/CTLine.h"
#include "platform/graphics/Coverage.h"
#include "platform/graphics/FontFace.h"
#include "platform/graphics/ToQt.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "tests/graphics/Sheet.h"

#include <QPainter>

#include <gtest/gtest.h>

#include <numbers>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

const UIColor white = UIColor::white(), red(0.9, 0.1, 0.1), blue(0.1, 0.2, 0.9);

NSAttributedString text(const char* utf8, const TextAttributes& look) {
    return NSAttributedString(QString::fromUtf8(utf8), look);
}

TextAttributes look(const char* font, double size, const UIColor& color = white) {
    // The name must be one that UIFont::named knows, as the result is used without asking.
    return {.font = *UIFont::named(QString::fromLatin1(font), size), .foregroundColor = color};
}

// The canvas starts clear, so any alpha found later comes from the drawing. Units and pixels are
// the same here, and the tests compare them directly.
QImage drawn(int width, int height, const std::function<void(CGContext&)>& draw) {
    QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    CGContext context(image);
    draw(context);
    return image;
}

// The pixels that are not clear.
QRect ink(const QImage& image) {
    // An empty rectangle joined with a pixel is that pixel, so nothing special is needed for the
    // first one. If nothing was painted the result stays empty. Alpha up to 8 counts as clear,
    // which leaves out the faintest edges.
    QRect found;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (qAlpha(image.pixel(x, y)) > 8) found |= QRect(x, y, 1, 1);
        }
    }
    return found;
}

// The greatest step in any one compared channel of any pixel. The second image must be at least as
// large as the first.
int greatestDifference(const QImage& one, const QImage& other) {
    int found = 0;
    for (int y = 0; y < one.height(); ++y) {
        for (int x = 0; x < one.width(); ++x) {
            const QRgb a = one.pixel(x, y), b = other.pixel(x, y);
            found = std::max(
                {found, std::abs(qAlpha(a) - qAlpha(b)), std::abs(qRed(a) - qRed(b)), std::abs(qBlue(a) - qBlue(b))});
        }
    }
    return found;
}

// From red on the left to blue on the right.
UIColor gradient(int width, int height) {
    const auto image = UIGraphicsImageRenderer({double(width), double(height)}, 1).image([&](CGContext& context) {
        context.drawLinearGradient({{UIColor(1, 0, 0), UIColor(0, 0, 1)}}, {0, 0}, {double(width), 0});
    });
    // The pattern has the size of the canvas, so a column of the canvas is the same column of the
    // gradient.
    return UIColor::pattern(image);
}

// Every painted pixel shows the colour that the gradient has in its column, wherever its letter is.
void expectOneGradient(const QImage& image, int width) {
    int painted = 0;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < width; ++x) {
            const QRgb pixel = image.pixel(x, y);
            // Pixels at the edges of letters are only partly covered and their colour is rounded,
            // so just the full ones are compared.
            if (qAlpha(pixel) < 255) continue;
            ++painted;
            // Blue grows evenly from left to right: in column 150 of 300 it should be 127, give or
            // take 4.
            ASSERT_NEAR(qBlue(pixel), 255 * x / width, 4) << x << " " << y;
        }
    }
    // Without this, an image with no letters at all would pass.
    EXPECT_GT(painted, 1000);
}

} // namespace

TEST(TextDrawing, InkStaysOnItsLine) {
    Sheet sheet("text-fonts", 820, 1160);
    for (const char* font :
         {"Inter-Thin", "Inter-Black", "Nunito-Regular", "SourceSerif4-Bold", "JetBrainsMono-Regular",
          "BebasNeue-Regular", "Lobster-Regular", "GreatVibes-Regular", "Sacramento-Regular", "Caveat-Bold",
          "Unbounded-Black", "PlayfairDisplay-Black", "AmaticSC-Bold", "Oswald-Bold", "Pacifico-Regular",
          "Comforter-Regular", "MarckScript-Regular", "Alice-Regular"}) {
        // One line that needs several fonts: letters reaching above and below, Cyrillic, emoji and
        // a character that no font is expected to have. None of them may leave the line, whichever
        // font they come from.
        const TextLayout layout(text("Qfgjy Привет Ёж 0123 ❤️😀👍🏽 \U000F1234", look(font, 36)));
        sheet.add(layout);
        const CGRect line = layout.lines()[0].usedRect;
        // Drawn 50 away from the corner, so that ink going too far up or left is seen and not cut
        // off by the canvas.
        const QRect painted = ink(drawn(900, 200, [&](CGContext& context) { layout.draw(context, {50, 50}); }));
        // One pixel is left for soft edges above and below. Sideways it is 7, since slanted and
        // script letters lean out beyond their own width.
        EXPECT_GE(painted.top(), std::floor(50 + line.minY()) - 1) << font;
        EXPECT_LE(painted.bottom(), std::ceil(50 + line.maxY()) + 1) << font;
        EXPECT_GE(painted.left(), 50 - 7) << font;
        EXPECT_LE(painted.right(), 50 + line.maxX() + 7) << font;
        // Whoever makes room for the ink has all of it.
        const CGRect bounds = layout.inkBounds().offsetBy(50, 50).integral();
        // The bounds are widened to whole pixels first, because the painted rectangle is counted
        // in whole pixels.
        EXPECT_TRUE(toQt(bounds).contains(QRectF(painted))) << font;
    }
}

TEST(TextDrawing, EmojiAreColouredPicturesAtEverySize) {
    Sheet sheet("text-emoji", 900, 620);
    const char* const all = "❤️ ❤ ☺️ 😀 👩‍👩‍👧‍👦 👍🏽 🇫🇷 🏴‍☠️ 1️⃣ ✈️ "
                            "🏳️‍🌈 "
                            "☎️ "
                            "© "
                            "™️ "
                            "🎉";
    for (const double size : {13.0, 17.0, 40.0})
        sheet.add(text(all, look("Inter-Regular", size)));
    sheet.add(text("😀🍕🐙🚀", look("Inter-Regular", 180)));
    // Moves and turns everything painted from here on. The next text therefore starts at 0, 0,
    // which is now the turned origin.
    sheet.context().translateBy(560, 400);
    sheet.context().rotate(0.4);
    sheet.y = 0;
    sheet.add(text("Turned 🌵🎸", look("Inter-Regular", 50)), {}, 0);

    // Paints one sign alone and returns the colour in the middle of the room it takes.
    const auto middle = [](const char* letter, double size, double alpha = 1) {
        const TextLayout layout(text(letter, look("Inter-Regular", size, UIColor(1, 1, 1, alpha))));
        const CGRect used = layout.usedRect();
        const QImage image = drawn(int(used.width()) + 1, int(used.height()) + 1,
                                   [&](CGContext& context) { layout.draw(context, {0, 0}); });
        return image.pixelColor(int(used.midX()), int(used.midY()));
    };
    for (const double size : {12.0, 40.0, 600.0}) {
        EXPECT_GT(middle("❤️", size).red(), 200) << size;
        EXPECT_LT(middle("❤️", size).blue(), 120) << size;
        // A faded picture shows nothing of how it is made.
        EXPECT_NEAR(middle("😀", size, 0.5).alpha(), 128, 1) << size;
        // Without the sign for pictures it is a letter like any other.
        EXPECT_EQ(middle("❤", size), QColor(Qt::white)) << size;
    }
}

// Against the same letters painted 16 times as large and averaged.
TEST(TextDrawing, LettersAreFilledToTheLastDigit) {
    // The letters are compared on 90 by 90 pixels; the large image has 16 times as many each way,
    // 1440 by 1440.
    constexpr int side = 90, finer = 16;
    for (const char* font : {"Inter-Regular", "Lobster-Regular"}) {
        const FontFace& face = UIFont::named(QString::fromLatin1(font), 12)->face();
        // A small size between pixels, a larger one, one turned (40 and 30 make a scale of 50),
        // and one that does not fit on the canvas.
        for (const auto& transform : {CGAffineTransform{9, 0, 0, 9, 4.3, 14.7}, CGAffineTransform{50, 0, 0, 50, 10, 60},
                                      CGAffineTransform{40, 30, -30, 40, 50.5, 40.25},
                                      // Partly outside on every side.
                                      CGAffineTransform{300, 0, 0, 300, -50, 150}}) {
            for (const char32_t letter : {U'g', U'@', U'8'}) {
                const CGPath& path = face.outline(face.glyph(letter)).path;
                const QImage large = drawn(side * finer, side * finer, [&](CGContext& context) {
                    context.scaleBy(finer, finer);
                    context.fill(path.applying(transform), white);
                });
                // Coverage is told its area first and then adds the path through the transform.
                // Filled with opaque white, the alpha of each pixel is the share of it that the
                // letter covers.
                Coverage coverage({0, 0, side, side});
                coverage.add(path, transform);
                const QImage image = coverage.filled(0xFFFFFFFF);
                double worst = 0;
                for (int i = 0; i < side * side; ++i) {
                    const QPoint at(i % side, i / side);
                    double sum = 0;
                    // Adds up the 256 fine pixels that make one pixel. For the pixel (3, 2) these
                    // are columns 48 to 63 and rows 32 to 47.
                    for (int part = 0; part < finer * finer; ++part)
                        sum += qAlpha(large.pixel(at * finer + QPoint(part % finer, part / finer)));
                    worst = std::max(worst, std::abs(sum / (finer * finer) - qAlpha(image.pixel(at))));
                }
                // The worst pixel may be off by less than 16 of 255, about a sixteenth of full
                // cover.
                EXPECT_LT(worst, 16) << font << " " << char(letter) << " at " << transform.a;
            }
        }
    }
}

TEST(TextDrawing, SeeThroughLettersDoNotDarkenEachOther) {
    const TextLayout layout(text("Half & half", look("Pacifico-Regular", 60, UIColor(0, 0, 0, 0.5))));
    const QImage image = drawn(500, 150, [&](CGContext& context) { layout.draw(context, {10, 10}); });
    int darkest = 0;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x)
            darkest = std::max(darkest, qAlpha(image.pixel(x, y)));
    }
    // Script letters overlap where they join. Painted one after another at half strength, those
    // places would reach about 191 (0.5 + 0.5 * 0.5 = 0.75); painted as one they stay at 128.
    EXPECT_EQ(darkest, 128);
}

TEST(TextDrawing, OneGradientOverAllLinesAndAroundACircle) {
    constexpr int side = 300;
    TextAttributes tinted = look("Unbounded-Black", 40);
    tinted.foregroundColor = gradient(side, side);
    const TextLayout layout(text("three whole lines of letters", tinted), {.width = side});
    // Three lines are needed, or the test would not show that the gradient goes on across lines
    // instead of starting anew.
    ASSERT_EQ(layout.lines().size(), 3u);
    expectOneGradient(drawn(side, side, [&](CGContext& context) { layout.draw(context, {0, 20}); }), side);

    const CTLine line(text("letters that go all around the ring ", [&] {
        TextAttributes small = tinted;
        small.font = UIFont::system(34, UIFont::Weight::black);
        return small;
    }()));
    // The end of the last run is the length of the whole line, which is laid once around the ring.
    const double length = line.runs().back().x + line.runs().back().width;
    const QImage ring = drawn(side, side, [&](CGContext& context) {
        for (const CTRun& run : line.runs()) {
            for (std::size_t i = 0; i < run.glyphs.size(); ++i) {
                // The share of the line before the glyph becomes the same share of a full turn: a
                // glyph at half the length is turned by pi and stands at the bottom.
                const double angle = (run.x + run.glyphs[i].x) / length * 2 * std::numbers::pi;
                // Each glyph has its own turn; without saving and restoring, the turns would add
                // up from one to the next.
                context.saveGState();
                // The order matters: first the origin goes to the middle of the canvas, then it is
                // turned, and the glyph is drawn 115 above it. Turning first would swing the
                // middle itself around.
                context.translateBy(side / 2.0, side / 2.0);
                context.rotate(angle);
                run.drawGlyph(context, i, {0, -115});
                context.restoreGState();
            }
        }
    });
    // The letters are turned, yet the colour must still follow the column of the canvas and not
    // the direction of the letter.
    expectOneGradient(ring, side);
    Sheet sheet("text-gradient", side, side * 2);
    layout.draw(sheet.context(), {0, 20});
    sheet.context().draw(make<CGImage>(ring), {0, side, side, side});
}

TEST(TextDrawing, GlyphsOneByOneMakeTheSameLine) {
    const NSAttributedString words = text("Plain Жизнь 😀 office", look("Caveat-Bold", 40));
    const TextLayout layout(words);
    // Puts the baseline of the first line at y = 60, where the single glyphs are drawn as well.
    // Otherwise the two pictures could not be laid over each other.
    const QImage whole =
        drawn(450, 80, [&](CGContext& context) { layout.draw(context, {10, 60 - layout.lines()[0].origin.y}); });
    const QImage parts = drawn(450, 80, [&](CGContext& context) {
        for (const CTRun& run : CTLine(words).runs()) {
            // The place of a glyph is counted from its run and that of the run from the line, so
            // both are added to the start at 10.
            for (std::size_t i = 0; i < run.glyphs.size(); ++i)
                run.drawGlyph(context, i, {10 + run.x + run.glyphs[i].x, 60});
        }
    });
    // Single pixels may differ by up to 60 of 255, but the rectangle that holds the ink has to be
    // exactly the same.
    EXPECT_LE(greatestDifference(whole, parts), 60);
    EXPECT_EQ(ink(whole), ink(parts));
}

TEST(TextDrawing, Looks) {
    Sheet sheet("text-looks", 640, 900, UIColor(0.95, 0.95, 0.95));
    const UIFont script = *UIFont::named(u"Pacifico-Regular"_s, 40), plain = UIFont::system(30);
    // Each look is measured by how many pixels it paints compared with bare letters. A positive
    // strokeWidth leaves the letters hollow, so less than 1 is expected; a negative one fills them
    // too and gives more than 1.
    const struct {
        const char* text;
        TextAttributes look;
        // How many more pixels than the bare letters the look paints, at least and at most.
        double least, most;
    } cases[] = {
        {"Outlined", {.font = script, .strokeWidth = 1, .strokeColor = blue}, 0.3, 0.9},
        {"Filled and outlined",
         {.font = script, .foregroundColor = red, .strokeWidth = -2, .strokeColor = blue},
         1.2,
         1.8},
        {"Underlined", {.font = plain, .underlineStyle = NSUnderlineStyle::single}, 1.1, 1.6},
        {"Struck out",
         {.font = plain, .strikethroughStyle = NSUnderlineStyle::single, .strikethroughColor = red},
         1.1,
         1.6},
        {"Thick, double",
         {.font = plain, .underlineStyle = NSUnderlineStyle::double_, .strikethroughStyle = NSUnderlineStyle::thick},
         1.4,
         2.4},
        {"Background", {.font = script, .backgroundColor = UIColor(1, 0.9, 0.3)}, 3, 9},
        {"Soft shadow", {.font = script, .shadow = NSShadow{{4, 6}, 6, UIColor(0, 0, 0, 0.6)}}, 1.6, 5},
        {"Hard shadow 🎉", {.font = script, .foregroundColor = red, .shadow = NSShadow{{3, 3}, 0, blue}}, 1.1, 2},
        {"Leaning over", {.font = plain.italic()}, 0.95, 1.05},
        {"Expanded 0123", {.font = plain.expanded()}, 1.05, 1.3},
    };
    for (const auto& [string, attributes, least, most] : cases) {
        const auto painted = [&](const TextAttributes& attribute) {
            const QImage image = drawn(
                600, 120, [&](CGContext& context) { TextLayout(text(string, attribute)).draw(context, {20, 20}); });
            // Counts pixels and does not add up their alpha, so a faint shadow weighs as much as
            // solid ink once it is above 20.
            double sum = 0;
            for (int y = 0; y < image.height(); ++y) {
                for (int x = 0; x < image.width(); ++x)
                    sum += qAlpha(image.pixel(x, y)) > 20;
            }
            return sum;
        };
        // Takes only the face and the size from the font of the look, starting from the plain
        // system font, so that leaning or widening does not get into the measure.
        const UIFont bare = UIFont::system(1).withFace(attributes.font->face()).withSize(attributes.font->pointSize());
        const double ratio = painted(attributes) / painted({.font = bare});
        EXPECT_GT(ratio, least) << string;
        EXPECT_LT(ratio, most) << string;
        sheet.add(text(string, attributes));
    }
    for (const double size : {9.0, 11.0, 13.0, 17.0})
        sheet.add(text("Small letters: Отмена, Готово, Save changes, 12:45", {.font = UIFont::system(size)}));
}

TEST(TextDrawing, PicturesAmongLetters) {
    const auto square = UIGraphicsImageRenderer({20, 20}, 2).image([](CGContext& context) {
        context.fill(CGRect{0, 0, 20, 20}, blue);
    });
    // Makes the letter a, the picture and the letter b, so the picture sits between caret
    // positions 1 and 2. Its box starts 2 to the right and 40 above the baseline.
    const auto attached = [&](const Ref<UIImage>& image) {
        NSAttributedString all = text("a", look("Inter-Regular", 20, red));
        TextAttributes picture = look("Inter-Regular", 20, red);
        picture.attachment = NSTextAttachment{image, {2, -40, 20, 20}};
        all.append(NSAttributedString(QChar(NSTextAttachment::character), picture));
        all.append(text("b", look("Inter-Regular", 20, red)));
        return all;
    };
    for (const auto& picture :
         {square, square->withRenderingMode(UIImageRenderingMode::alwaysTemplate), UIImage::system(u"square.fill"_s)}) {
        const TextLayout layout(attached(picture));
        const double start = layout.caretRect({1}).minX(), end = layout.caretRect({2}).minX();
        // The picture takes its width of 20 and the 2 that it is moved to the right.
        EXPECT_NEAR(end - start, 22, 1e-9);
        // The line makes room for it.
        EXPECT_NEAR(layout.lines()[0].origin.y, 40, 1e-9);
        const QImage image = drawn(80, 80, [&](CGContext& context) { layout.draw(context, {0, 0}); });
        // The middle of the picture: 2 + 10 to the right of the caret, and 10 down, as the picture
        // reaches from 0 to 20 when the baseline is at 40.
        const QColor color = image.pixelColor(int(start + 12), 10);
        EXPECT_EQ(color.alpha(), 255);
        // The plain square keeps its own blue. The template made from it and the symbol have to
        // take the red of the text.
        EXPECT_EQ(color.blue() > color.red(), picture == square) << "symbols and other templates look like the text";
    }
}

TEST(TextDrawing, Paragraphs) {
    const char* const pangram = "Съешь же ещё этих мягких французских булок, да выпей чаю. The quick brown fox jumps "
                                "over the lazy dog, and then it does so again.";
    Sheet sheet("text-paragraphs", 890, 560);
    const double top = sheet.y;
    for (const auto alignment :
         {NSTextAlignment::left, NSTextAlignment::center, NSTextAlignment::right, NSTextAlignment::justified}) {
        // The number of the alignment chooses the column: 200 for the text and 15 between the
        // columns.
        const double x = 16 + 215 * double(alignment);
        // Each column starts at the same height again, while the three line heights go below one
        // another in it.
        sheet.y = top;
        for (const double multiple : {1.0, 1.4, 0.8}) {
            TextAttributes attributes = look("Inter-Regular", 13);
            attributes.paragraphStyle = NSParagraphStyle{.alignment = alignment, .lineHeightMultiple = multiple};
            const TextLayout layout(text(pangram, attributes), {.width = 200});
            // The frame has to come before the text, because add moves y on to the next place.
            sheet.context().stroke(CGPath::rect(layout.usedRect().offsetBy(x, sheet.y)), blue, {.lineWidth = 0.5});
            sheet.add(layout, x);

            // The ink of wrapped lines reaches the edges that it should.
            const QImage image = drawn(200, 200, [&](CGContext& context) { layout.draw(context, {0, 0}); });
            const CGRect first = layout.lines()[0].usedRect;
            // Looks at the first line only. The last line of a paragraph may be short, even when
            // it is justified, and would say nothing about the right edge.
            const QRect painted = ink(image.copy(0, 0, 200, int(first.maxY())));
            const bool isLeft = alignment == NSTextAlignment::left || alignment == NSTextAlignment::justified;
            const bool isRight = alignment == NSTextAlignment::right || alignment == NSTextAlignment::justified;
            // Works both ways: left text must reach the left edge and must not reach the right
            // one, and centred text must reach neither. Two pixels are left for the space that
            // letters keep around themselves.
            EXPECT_EQ(painted.left() <= 2, isLeft);
            EXPECT_EQ(painted.right() >= 197, isRight);
        }
    }
    for (const char* label : {"Save", "Save everything", "Alle Änderungen speichern"}) {
        // Shows the room of 130 that the label should fit into, for a look at the picture. It is
        // drawn before add moves y.
        sheet.context().stroke(CGPath::rect({16, sheet.y, 130, 21}), blue, {.lineWidth = 0.5});
        sheet.add(TextLayout::shrunkToFit(
            text(label, look("Inter-Regular", 17)),
            {.width = 130, .maximumLines = 1, .lineBreakMode = NSLineBreakMode::byTruncatingTail}, 0.6));
    }
}

TEST(TextDrawing, ManyThreadsDrawTheSamePixels) {
    const auto picture = [](int seed) {
        static constexpr const char* fonts[] = {"Manrope-Bold", "Jura-Medium", "RussoOne-Regular", "TenorSans"};
        // Each seed begins with another of the four fonts and takes them in turn, so threads ask
        // for different fonts at the same moment and for the same ones a little later.
        return drawn(400, 200, [&](CGContext& context) {
            for (int i = 0; i < 4; ++i) {
                const TextLayout layout(text("Text на фоне 🎸 ★ שלום", look(fonts[(seed + i) % 4], 30)));
                layout.draw(context, {double(seed), 45.0 * i});
            }
        });
    };
    // The threads go first: they find no font opened, no glyph known.
    std::vector<QImage> together(8);
    {
        // The threads are joined when this block ends, so all eight pictures are finished before
        // they are compared.
        std::vector<std::jthread> threads;
        // Each thread writes to its own place in a vector that no longer grows, so no lock is
        // needed. The number i is copied, as the loop goes on changing it.
        for (int i = 0; i < 8; ++i)
            threads.emplace_back([&, i] { together[std::size_t(i)] = picture(i); });
    }
    // Draws each picture again on this thread alone and expects every pixel to be the same.
    for (int i = 0; i < 8; ++i)
        EXPECT_EQ(together[std::size_t(i)], picture(i)) << i;
}
