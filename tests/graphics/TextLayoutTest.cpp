/*
 * Lays out short strings with TextLayout and compares the lines, rectangles, carets and runs that
 * come out with widths measured from the same fonts. The helpers build an attributed string,
 * measure it without a limit and cut the laid-out text into its lines. Expected sizes are
 * therefore multiples of a measured m, space or ellipsis rather than fixed numbers. CTLine is
 * asked directly for runs, and NSLayoutManager is tested on top as the object that has to notice
 * changes in its storage and container.
 */
#include "platform/graphics/TextLayout.h"

#include "platform/graphics/CTLine.h"
#include "platform/graphics/NSLayoutManager.h"

#include <gtest/gtest.h>

namespace {

// The font is dereferenced at once, so the name has to be one that UIFont can find. Size 20 in
// Inter-Regular is the measure behind most expected numbers below, and a test that passes another
// size has to scale its room too.
NSAttributedString text(const char* utf8, double size = 20, const char* font = "Inter-Regular",
                        const NSParagraphStyle& style = {}) {
    return NSAttributedString(QString::fromUtf8(utf8),
                              {.font = *UIFont::named(QString::fromLatin1(font), size), .paragraphStyle = style});
}

// Without options nothing wraps, so this is the natural width of the string, with kerning and
// trailing spaces counted.
double width(const NSAttributedString& text) {
    return TextLayout(text).usedRect().width();
}

// The ranges are cut from the layout's own text, so line breaks and spaces that hang over the edge
// stay in the result. Joined together, the pieces show whether a letter was lost or taken twice.
std::vector<std::string> lines(const TextLayout& layout) {
    std::vector<std::string> found;
    for (const TextLine& line : layout.lines())
        found.push_back(layout.text().string().sliced(line.range.location, line.range.length).toStdString());
    return found;
}

using Lines = std::vector<std::string>;

// Mixes Cyrillic, Latin, a joined emoji, a private-use character, a word too long for the
// narrowest room and letter pairs that kern, so that font substitution and breaking inside a word
// both take part.
constexpr const char* sample =
    "Привет, мир! Typography — 👩‍👩‍👧 ❤️ \U000F1234 наша любовь; "
    "incomprehensibilities "
    "and AVATARS.";

} // namespace

// The room grows with the font: 2.3 cells are 172.5 points at size 75 and 18.4 at size 8. Rounding
// advances to whole points would move a break at the small sizes first.
TEST(TextLayout, LinesAreTheSameAtEverySize) {
    for (const char* font : {"Inter-Regular", "Lobster-Regular", "BebasNeue-Regular", "GreatVibes-Regular"}) {
        for (const double cells : {2.3, 6.25, 9.1}) {
            const TextLayout small(text(sample, 75, font), {.width = 75 * cells});
            // With fewer lines there would hardly be a break to compare.
            ASSERT_GT(small.lines().size(), 2u);
            for (const double size : {8.0, 200.0, 600.0}) {
                const TextLayout other(text(sample, size, font), {.width = size * cells});
                EXPECT_EQ(lines(other), lines(small)) << font << " at " << size;
                // Divided by the font size, both extents must agree far below a pixel, so equal
                // line breaks alone are not enough.
                EXPECT_NEAR(other.usedRect().width() / size, small.usedRect().width() / 75, 1e-9);
                EXPECT_NEAR(other.usedRect().height() / size, small.usedRect().height() / 75, 1e-9);
            }
        }
    }
}

TEST(TextLayout, BreaksBetweenWordsElseAnywhereButInALetter) {
    // One m is the unit of all rooms below. In 5.5 cells "mm mm" fits with four letters and a
    // space, while the third word would need six letters and two spaces.
    const double cell = width(text("m"));
    const struct {
        const char* text;
        double cells;
        Lines expected;
    } cases[] = {
        {"mm mm mm", 5.5, {"mm mm ", "mm"}},
        // Spaces hang over the end, however many they are.
        {"mm      mm", 2.1, {"mm      ", "mm"}},
        {"mm mmmmm", 3.1, {"mm ", "mmm", "mm"}},
        {"mm\nmm\r\n\nm", 9, {"mm\n", "mm\r\n", "\n", "m"}},
        {"mm-mm", 3.1, {"mm-", "mm"}},
        {"mm\u00A0mm", 3.1, {"mm\u00A0", "mm"}},
        {"👩‍👩‍👧👩‍👩‍👧👍🏽", 1.5, {"👩‍👩‍👧", "👩‍👩‍👧", "👍🏽"}},
        {"e\u0301e\u0301e\u0301", 0.7, {"e\u0301", "e\u0301", "e\u0301"}},
        // Even where nothing fits, every line takes a letter.
        {"mmm", 0, {"m", "m", "m"}},
    };
    // A room of 0 cells is a real width of zero and not a missing limit, which is why the last
    // case still breaks after each letter.
    for (const auto& [string, cells, expected] : cases)
        EXPECT_EQ(lines(TextLayout(text(string), {.width = cells * cell})), expected) << string;
}

TEST(TextLayout, MeasuredRoomIsEnough) {
    for (const char* string : {"Save", "The quick brown fox", "Привет AVA"}) {
        // The sizes run 7, 9.59, 13.14 and so on, so the widths are seldom round numbers.
        for (double size = 7; size < 100; size *= 1.37) {
            const NSAttributedString measured = text(string, size);
            // Going through float can make the room slightly smaller than the text. Near 100
            // points floats lie about 0.0000076 apart, so up to half of that is lost, and the
            // layout has to forgive it or a label would wrap in the very width it asked for.
            const double room = double(float(width(measured)));
            EXPECT_EQ(TextLayout(measured, {.width = room}).lines().size(), 1u) << string << " at " << size;
        }
    }
}

TEST(TextLayout, RectanglesOfLinesAndText) {
    // The height is taken from the system font although the letters are in Inter-Regular, so the
    // expected rectangles hold only while both have the same line height.
    const double height = UIFont::system(20).lineHeight(), m = width(text("m")), space = width(text(" "));
    const auto style = [](NSTextAlignment alignment, double multiple = 1) {
        return NSParagraphStyle{.alignment = alignment, .lineHeightMultiple = multiple};
    };
    using enum NSTextAlignment;
    // In the justified case "m m" is stretched to the full 2.9 m and the last line keeps its
    // natural width, so the used width is that of the room. With a multiple of 1.5 two lines take
    // 3 heights, and a multiple of 0 counts as none.
    const struct {
        const char* text;
        NSParagraphStyle style;
        double width;
        CGRect expected;
    } cases[] = {
        {"", {}, 100, {}},
        {"m", {}, 100, {0, 0, m, height}},
        // Spaces count, but not where the line is wrapped.
        {"m ", {}, 100, {0, 0, m + space, height}},
        {"m m", {}, m + space, {0, 0, m, 2 * height}},
        // The empty line at the end is no fragment, but takes its room.
        {"m\n", {}, 100, {0, 0, m, 2 * height}},
        {"m", style(center), 10000, {5000 - m / 2, 0, m, height}},
        {"m", style(right), 100, {100 - m, 0, m, height}},
        // Where there is no edge, nothing stands at it.
        {"m", style(right), TextLayout::Options::unlimited, {0, 0, m, height}},
        {"m m m", style(justified), 2.9 * m, {0, 0, 2.9 * m, 2 * height}},
        {"m\nm", style(left, 1.5), 100, {0, 0, m, 3 * height}},
        {"m", style(left, 0), 100, {0, 0, m, height}},
    };
    for (const auto& [string, look, room, expected] : cases) {
        const CGRect used = TextLayout(text(string, 20, "Inter-Regular", look), {.width = room}).usedRect();
        EXPECT_NEAR(used.minX(), expected.minX(), 1e-9) << string;
        EXPECT_NEAR(used.width(), expected.width(), 1e-9) << string;
        EXPECT_NEAR(used.height(), expected.height(), 1e-9) << string;
    }

    // An empty text shows the caret where the first letter will be typed.
    const TextLayout empty(
        NSAttributedString(),
        {.width = 100, .typingAttributes = text("m", 20, "Inter-Regular", style(center)).attributes(0)});
    // With no letter to take a style from, the typing attributes decide: centred in 100 the caret
    // stands at 50, without width and as high as a line of that font.
    EXPECT_EQ(empty.caretRect({}), (CGRect{50, 0, 0, height}));

    // What the multiple adds stands above the letters.
    const TextLayout loose(text("m", 20, "Inter-Regular", style(left, 1.5)));
    // The origin is on the baseline, one descent above the bottom of the line. At a multiple of
    // 1.5 the bottom lies at 1.5 heights, so the extra half has moved the letters down.
    EXPECT_NEAR(loose.lines()[0].origin.y, 1.5 * height - UIFont::system(20).descent(), 1e-9);
}

TEST(TextLayout, KernFollowsEveryLetter) {
    NSAttributedString spaced = text("HHH");
    const double before = width(spaced);
    spaced.addAttributes({.kern = 7});
    // Three letters at 7 points each make 21, so the last letter gets its kern too, although
    // nothing follows it.
    EXPECT_NEAR(width(spaced), before + 21, 1e-9);
    // Letters never run backwards.
    spaced.addAttributes({.kern = -100});
    // The kern of -100 is larger than the advance of an H at this size. Each advance stops at
    // zero, so the sum is exactly zero and never negative.
    EXPECT_EQ(width(spaced), 0);
}

TEST(TextLayout, ColoursLeaveTheLettersWhereTheyAre) {
    NSAttributedString plain = text("AVAVA office", 40, "PlayfairDisplay-Medium"), colored = plain;
    // Every second unit turns red, so each kerned pair of A and V is split between two colours.
    // Shaping each colour by itself would lose the kerning and make the line wider.
    for (qsizetype i = 0; i < plain.length(); i += 2)
        colored.addAttributes({.foregroundColor = UIColor(1, 0, 0)}, {i, 1});
    EXPECT_NEAR(width(colored), width(plain), 1e-9);
    // Proves that the colours really divided the line, as equal widths would mean little if it
    // were still one run.
    EXPECT_GT(TextLayout(colored).lines()[0].runs.size(), 5u);
}

TEST(TextLayout, SubstitutesAppearInRunsOnly) {
    const NSAttributedString mixed = text("ab Привет 😀", 20, "BebasNeue-Regular");
    const CTLine line(mixed);
    std::vector<std::string> fonts;
    for (const CTRun& run : line.runs())
        fonts.push_back(run.font.fontName().toStdString());
    // BebasNeue keeps both spaces, so the line returns to it between the Cyrillic word and the
    // emoji, which makes four runs.
    EXPECT_EQ(fonts, (Lines{"BebasNeue-Regular", "Oswald-Bold", "BebasNeue-Regular", "NotoColorEmoji"}));
    // The substitutes belong to the line. The string still has its one font, so later edits and
    // saving do not see them.
    EXPECT_EQ(mixed.runs(&TextAttributes::font).size(), 1u);
    // An emoji does not push the lines apart.
    EXPECT_EQ(TextLayout(text("a😀")).usedRect().height(), TextLayout(text("a")).usedRect().height());
}

TEST(TextLayout, LastLineTellsThatThereIsMore) {
    using enum NSLineBreakMode;
    const double m = width(text("m")), dots = width(text("…"));
    // Four letters in a room of three become two letters and the dots, since a third letter would
    // leave no room for them. Clipping keeps the whole line at 4 m, wider than its room, and still
    // reports truncation. A height of 50 leaves out the third line, and a height of 1 still shows
    // one line.
    const struct {
        const char* text;
        TextLayout::Options options;
        bool isTruncated;
        double width;
    } cases[] = {
        {"mmm", {.width = 3 * m, .maximumLines = 1, .lineBreakMode = byTruncatingTail}, false, 3 * m},
        {"mmmm", {.width = 3 * m, .maximumLines = 1, .lineBreakMode = byTruncatingTail}, true, 2 * m + dots},
        {"mmmmmmm", {.width = 5 * m, .maximumLines = 1, .lineBreakMode = byTruncatingMiddle}, true, 4 * m + dots},
        {"mmmm", {.width = 3 * m, .maximumLines = 1, .lineBreakMode = byClipping}, true, 4 * m},
        {"mm mm", {.width = 3 * m, .maximumLines = 1}, true, 2 * m},
        // What follows a line break is missing as well.
        {"mm\nmm", {.width = 9 * m, .maximumLines = 1, .lineBreakMode = byTruncatingTail}, true, 2 * m + dots},
        {"mm mm mm", {.width = 3 * m, .height = 50, .lineBreakMode = byTruncatingTail}, true, 2 * m + dots},
        {"mm mm mm", {.width = 3 * m, .height = 1, .lineBreakMode = byTruncatingTail}, true, 2 * m + dots},
    };
    for (const auto& [string, options, isTruncated, expected] : cases) {
        const TextLayout layout(text(string), options);
        EXPECT_EQ(layout.isTruncated(), isTruncated) << string;
        // Only the last line carries the dots, so only its width is compared.
        EXPECT_NEAR(layout.lines().back().usedRect.width(), expected, 1e-9) << string;
    }
}

TEST(TextLayout, ShrinksUntilItFits) {
    const NSAttributedString label = text("Save everything");
    const double full = width(label);
    // The last argument bounds the shrinking at half the size, so the rooms of 0.7 and 0.4 lie on
    // either side of that limit.
    const auto shrunk = [&](double room) {
        return TextLayout::shrunkToFit(
            label, {.width = room, .maximumLines = 1, .lineBreakMode = NSLineBreakMode::byTruncatingTail}, 0.5);
    };
    // Compared exactly, because a text that already fits must not be scaled at all.
    EXPECT_EQ(shrunk(full).usedRect().width(), full);
    const TextLayout smaller = shrunk(0.7 * full);
    EXPECT_FALSE(smaller.isTruncated());
    // The tolerance also rejects a text that was shrunk further than needed.
    EXPECT_NEAR(smaller.usedRect().width(), 0.7 * full, 0.005 * full);
    // Even at half size the text is wider than 0.4 of its full width, so its tail has to go.
    EXPECT_TRUE(shrunk(0.4 * full).isTruncated());
}

// Wherever a caret can stand, a click on it finds it again; the carets move on from letter to letter.
TEST(TextLayout, CaretsAndClicksAgree) {
    for (const char* string :
         {"office affairs", "Привет 👩‍👩‍👧e\u0301!", "one שלום עולם two", "שלום one", "a\n\nb\n"}) {
        const TextLayout layout(text(string), {.width = 90});
        for (const TextLine& line : layout.lines()) {
            for (const CTRun& run : line.runs) {
                for (const auto& cluster : run.clusters()) {
                    for (const qsizetype index : {cluster.letters.location, cluster.letters.end()}) {
                        // Where a line wraps or the direction turns, one index has two places, and
                        // the affinity picks between them. Both have to survive the round trip.
                        for (const auto affinity : {TextLayout::Affinity::downstream, TextLayout::Affinity::upstream}) {
                            const CGRect caret = layout.caretRect({index, affinity});
                            // Clicks at half the height of the caret, well inside its line. The
                            // position found may have another index or affinity than the one
                            // started from, so only the places of the two carets are compared.
                            const auto found = layout.position({caret.minX(), caret.midY()});
                            const CGRect again = layout.caretRect(found);
                            EXPECT_NEAR(again.minX(), caret.minX(), 1e-6) << string << " " << index;
                            EXPECT_EQ(again.minY(), caret.minY()) << string << " " << index;
                        }
                    }
                }
            }
        }
        // Far away counts as the nearest end of the nearest line.
        const CGRect first = layout.caretRect(layout.position({-50, -50}));
        // For the text that ends in a line break this is the empty line after it. It is no
        // fragment in lines(), yet a click below must still reach it.
        const CGRect last = layout.caretRect(layout.position({1e6, 1e6}));
        EXPECT_NEAR(first.minX(), layout.lines().front().usedRect.minX(), 1e-6) << string;
        EXPECT_EQ(first.minY(), 0) << string;
        EXPECT_NEAR(last.maxY(), layout.usedRect().maxY(), 1e-6) << string;
    }
}

TEST(TextLayout, SelectionsCoverTheirLetters) {
    const double m = width(text("m")), height = UIFont::system(20).lineHeight();
    const TextLayout layout(text("mm mm mmm"), {.width = 2.5 * m});
    // The room of 2.5 m gives "mm ", "mm ", "mm" and "m", so the long word is broken once as well.
    ASSERT_EQ(layout.lines().size(), 4u);
    // The range starts at 1 and is 4 long: the second m, the space and the whole second word. It
    // gives one rectangle on each of the two lines.
    const auto rects = layout.rects({1, 4});
    ASSERT_EQ(rects.size(), 2u);
    EXPECT_NEAR(rects[0].minX(), m, 1e-9);
    EXPECT_NEAR(rects[1].width(), 2 * m, 1e-9);
    EXPECT_NEAR(rects[1].minY(), height, 1e-9);

    // Hebrew runs the other way: two letters that follow one another may lie apart.
    const TextLayout mixed(text("ab שלום"));
    // The range ends after the first Hebrew letter, which stands at the far right, with the other
    // three letters between it and the Latin part.
    EXPECT_EQ(mixed.rects({0, 4}).size(), 2u);
    EXPECT_GT(mixed.caretRect({3}).minX(), mixed.caretRect({5}).minX());
}

TEST(TextLayout, ManagerFollowsItsStorageAndContainer) {
    const auto storage = make<NSTextStorage>(text("mm mm"));
    const auto container = make<NSTextContainer>(CGSize{10000, TextLayout::Options::unlimited});
    const auto manager = make<NSLayoutManager>(storage, container);
    EXPECT_EQ(manager->lineFragments().size(), 1u);
    // The container is changed directly and the manager is told nothing, so it has to compare the
    // size when next asked. Four letters and a space no longer fit in three letters' width.
    container->size.width = width(text("mmm"));
    EXPECT_EQ(manager->lineFragments().size(), 2u);
    storage->text.append(text("\nm"));
    EXPECT_EQ(lines(manager->layout()), (Lines{"mm ", "mm\n", "m"}));
    // The same letters at another size are another text.
    const CGRect before = manager->usedRect();
    // The string stays equal here, so a comparison of letters alone would keep the old layout.
    storage->text.addAttributes({.font = UIFont::system(40)});
    EXPECT_GT(manager->usedRect().height(), 1.9 * before.height());
}
