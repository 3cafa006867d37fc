/*
 * Edits attributed strings and compares the runs that result. The helper colors writes the runs
 * down as one short text, so that a single comparison covers the letters, the borders between runs
 * and whether equal neighbours were joined.
 */
#include "PellamFoundation/AttributedTexts.h"
#include "platform/graphics/NSAttributedString.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

const UIColor red(1, 0, 0), blue(0, 0, 1);

// Each run as its letters and the colour's first letter: "ab:r cd:-".
std::string colors(const NSAttributedString& text) {
    // Ranges count UTF-16 units, so the QString is sliced before it becomes UTF-8. Anything
    // coloured that is not red is written as b.
    std::string found;
    for (const auto& run : text.runs()) {
        const auto& color = run.attributes->foregroundColor;
        found += (found.empty() ? "" : " ") + text.string().sliced(run.range.location, run.range.length).toStdString() +
                 (!color          ? ":-"
                  : *color == red ? ":r"
                                  : ":b");
    }
    return found;
}

} // namespace

TEST(AttributedString, RunsFollowEveryEdit) {
    NSAttributedString text(u"abcdef"_s);
    text.addAttributes({.foregroundColor = red}, {1, 2});
    EXPECT_EQ(colors(text), "a:- bc:r def:-");
    // The new run touches the old one and looks the same, so both must become one.
    text.addAttributes({.foregroundColor = red}, {3, 1});
    EXPECT_EQ(colors(text), "a:- bcd:r ef:-");

    // Typed letters look like those that they replace, or like the one before the caret.
    text.replace({1, 1}, u"XY"_s);
    EXPECT_EQ(colors(text), "a:- XYcd:r ef:-");
    text.replace({5, 0}, u"!"_s);
    EXPECT_EQ(colors(text), "a:- XYcd!:r ef:-");
    // No letter stands before this caret, so the new one looks like the letter after it.
    text.replace({0, 0}, u"0"_s);
    EXPECT_EQ(colors(text), "0a:- XYcd!:r ef:-");

    EXPECT_EQ(colors(text.substring({1, 3})), "a:- XY:r");
    // The text is its own argument here, so append must not read from what it is already changing.
    text.append(text);
    EXPECT_EQ(colors(text), "0a:- XYcd!:r ef0a:- XYcd!:r ef:-");
    text.replace({0, 100}, QString());
    EXPECT_EQ(text, NSAttributedString());
}

TEST(AttributedString, StoredRangesMayBeWrong) {
    const NSAttributedString text(u"abc"_s);
    constexpr qsizetype far = std::numeric_limits<qsizetype>::max();
    const struct {
        NSRange range;
        std::string expected;
    } cases[] = {
        {{1, far}, "a:- bc:r"}, {{3, 1}, "abc:-"}, {{9, 2}, "abc:-"}, {{-1, 2}, "a:r bc:-"}, {{1, -1}, "abc:-"},
    };
    for (const auto& [range, expected] : cases) {
        NSAttributedString colored = text;
        colored.addAttributes({.foregroundColor = red}, range);
        EXPECT_EQ(colors(colored), expected);
    }
}

TEST(AttributedString, RunsOfOneAttributeSpanChangesOfOthers) {
    NSAttributedString text(u"one two"_s, {.foregroundColor = red});
    text.addAttributes({.font = UIFont::system(20)}, {2, 3});
    text.addAttributes({.foregroundColor = blue}, {4, 3});

    using Colors = std::vector<NSAttributedString::AttributeRun<UIColor>>;
    // The font splits the full runs at 2 and 5, but neither border may show here. Letters without
    // the attribute give no run, so there is just one for the font.
    EXPECT_EQ(text.runs(&TextAttributes::foregroundColor), (Colors{{{0, 4}, red}, {{4, 3}, blue}}));
    const auto fonts = text.runs(&TextAttributes::font);
    ASSERT_EQ(fonts.size(), 1u);
    EXPECT_EQ(fonts[0].range, (NSRange{2, 3}));
}

TEST(AttributedString, ChangedTextsKeepTheirLooks) {
    NSAttributedString text(u"Straße\nNeu\n"_s);
    text.addAttributes({.foregroundColor = red}, {4, 2});
    // The text grows within its run.
    EXPECT_EQ(colors(uppercased(text)), "STRA:- SSE:r \nNEU\n:-");
    EXPECT_EQ(colors(lowercased(text)), "stra:- ße:r \nneu\n:-");
    EXPECT_EQ(colors(replacingOccurrences(text, u"\n"_s, u" "_s)), "Stra:- ße:r  Neu :-");
    // Each replacement takes the look of what it replaces: the e in red gives two red letters, the
    // one in Neu two plain ones.
    EXPECT_EQ(colors(replacingOccurrences(text, u"e"_s, u"ee"_s)), "Stra:- ßee:r \nNeeu\n:-");
    EXPECT_EQ(replacingOccurrences(text, QString(), u"x"_s), text);

    const NSAttributedString one(u"1"_s), two(u"2"_s, {.foregroundColor = red});
    EXPECT_EQ(colors(joined({one, two, one}, one)), "11:- 2:r 11:-");
    // The separator stands only between texts, so joining none gives an empty text and not a lone
    // separator.
    EXPECT_EQ(joined({}, one), NSAttributedString());
}
