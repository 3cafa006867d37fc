/*
 * Checks free functions on colours, strings, addresses and lists, mostly with tables of inputs and
 * expected results. Much of it concerns bad input: each function has its own answer, such as a
 * fallback colour, an empty string, zero or an empty optional, and callers can depend on which one
 * it is. Nearly everything is a plain call without shared state; the exception is the browser,
 * which one test replaces and restores.
 */
#include "OrvaneKit/Texts.h"

#include "OrvaneKit/Collections.h"
#include "OrvaneKit/ColorTexts.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/ProcessInfo.h"

#include <QUrl>

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

TEST(TextsTest, coloursAreReadInTwoForms) {
    const UIColor orange(1, 128 / 255.0, 0), red(1, 0, 0);
    // Sets two readers side by side: plain is what colorFromHex() gives with an alpha of 0.5,
    // marked what hexColor() gives, empty when it refuses the text.
    struct Case {
        const char* text;
        UIColor plain;
        std::optional<UIColor> marked;
    };
    // colorFromHex() trims spaces and needs no mark; a wrong length gives opaque red, and bad
    // digits give black with the alpha asked for. hexColor() insists on the mark and takes the
    // last pair of eight digits as alpha, so 80 becomes 128 / 255.
    const Case cases[] = {
        {"#ff8000", orange.withAlphaComponent(0.5), orange},
        {"FF8000", orange.withAlphaComponent(0.5), {}},
        {" #ff8000 ", orange.withAlphaComponent(0.5), {}},
        {"#FF800080", red, orange.withAlphaComponent(128 / 255.0)},
        {"#FFF", red, {}},
        {"", red, {}},
        {"GG0000", UIColor(0, 0, 0, 0.5), {}},
        {"#GG0000", UIColor(0, 0, 0, 0.5), {}},
    };
    for (const auto& [text, plain, marked] : cases) {
        EXPECT_EQ(colorFromHex(QString::fromLatin1(text), 0.5), plain) << text;
        EXPECT_EQ(hexColor(QString::fromLatin1(text)), marked) << text;
    }
}

TEST(TextsTest, coloursWhoseAlphaComesFirst) {
    // With eight digits the first pair is the alpha here. Three digits are doubled, so f80 means
    // ff, 88 and 00, and hex 88 is 136. Whatever can't be read becomes black.
    const std::pair<const char*, UIColor> cases[] = {
        {" #fff\n", UIColor::white()},
        {"f80", UIColor(1, 136 / 255.0, 0)},
        {"80FF0000", UIColor(1, 0, 0, 128 / 255.0)},
        {"#0000ff", UIColor(0, 0, 1)},
        {"#12345", UIColor::black()},
        {"", UIColor::black()},
        {"##ffffff", UIColor::black()},
        {"zzzzzz", UIColor::black()},
    };
    for (const auto& [text, color] : cases)
        EXPECT_EQ(argbColor(QString::fromLatin1(text)), color) << text;
}

TEST(TextsTest, coloursAreWrittenAsTheyWereRead) {
    // Runs through all 256 values, since dividing by 255 and multiplying again could lose one to
    // rounding.
    for (int byte = 0; byte < 256; ++byte) {
        const QString text = QString::asprintf("#%02x00ff%02x", byte, byte);
        EXPECT_EQ(hexStringWithAlpha(*hexColor(text)), text);
    }
    // Half of 255 is 127.5 and is written as 7f, so the fraction is dropped here, not rounded up.
    EXPECT_EQ(hexStringWithAlpha(UIColor(0, 1, 0, 0.5)), u"#00ff007f"_s);
    EXPECT_EQ(hexString(UIColor(0, 1, 0, 0.5)), u"#00ff00"_s);
}

TEST(TextsTest, partsOfTexts) {
    EXPECT_EQ(uppercasedFirstLetter(u"éclair au café"_s), u"Éclair au café"_s);
    EXPECT_EQ(uppercasedFirstLetter({}), QString());
    // This single character has a title case form that differs from its upper case form, and the
    // title case one is wanted.
    EXPECT_EQ(capitalizedFirstLetter(u"ǆungla"_s), u"ǅungla"_s);
    EXPECT_EQ(firstWord(u"hello world"_s), u"hello"_s);
    EXPECT_TRUE(isBlank(u" \t\n"_s));
    EXPECT_EQ(substringAfter(u"key=value"_s, u"="_s), u"value"_s);
    EXPECT_EQ(substringBefore(u"key=value"_s, u"="_s), u"key"_s);
    // Without the separator both halves are empty; the whole text is not returned.
    // substringBetween() gives an empty optional instead.
    EXPECT_EQ(substringAfter(u"key=value"_s, u":"_s), QString());
    EXPECT_EQ(substringBefore(u"key=value"_s, u":"_s), QString());
    EXPECT_EQ(substringBetween(u"a[b]c"_s, u"["_s, u"]"_s), u"b"_s);
    EXPECT_EQ(substringBetween(u"a[b]c"_s, u"["_s, u")"_s), std::nullopt);
    EXPECT_EQ(digitsValue(u"a1b2c3"_s), 123);
    // Twenty nines don't fit into 64 bits, and the result is then 0, not a wrapped number.
    EXPECT_EQ(digitsValue(QString(20, u'9')), 0);
    EXPECT_EQ(versionString({17, 4, 1}), u"17.4.1"_s);
    // The letter ё alone doesn't count, in either case; "ёж" passes because of its second letter.
    for (const auto& [text, isCyrillic] : {std::pair("почта", true), {"ёж", true}, {"Ёё", false}, {"mail", false}})
        EXPECT_EQ(containsCyrillic(QString::fromUtf8(text)), isCyrillic) << text;
}

TEST(TextsTest, textsAreMeasuredInLines) {
    const UIFont font = UIFont::system(17);
    const QString text = u"one two three"_s;
    const CGSize line = textSize(text, font);
    // One point more than the measured width keeps the text on one line. At 0.7 of the width it
    // needs two, and rounding up happens after the two heights are added.
    EXPECT_EQ(textHeight(text, line.width + 1, font), std::ceil(line.height));
    EXPECT_EQ(textHeight(text, line.width * 0.7, font), std::ceil(2 * line.height));
}

TEST(TextsTest, onlyWebAddressesOpen) {
    std::vector<QUrl> opened;
    const Browser before = replaceBrowser([&](const QUrl& url) {
        opened.push_back(url);
        return true;
    });
    // The space gets encoded, while the %20 already there must not be encoded a second time. The
    // other three never reach the browser.
    for (const char* address : {"https://example.org/a b?c=%20d", "file:///etc/passwd", "", "://"})
        openAsURL(QString::fromLatin1(address));
    replaceBrowser(before);
    EXPECT_EQ(opened, std::vector{QUrl(u"https://example.org/a%20b?c=%20d"_s)});
}

TEST(TextsTest, listsForgiveWrongPlaces) {
    std::vector<int> list{1, 2, 1};
    EXPECT_EQ(elementAt(list, 1), 2);
    EXPECT_EQ(elementAt(list, -1), std::nullopt);
    EXPECT_EQ(elementAt(list, 3), std::nullopt);
    // Removes just the first equal element, so the 1 at the end stays; a value that isn't there is
    // appended.
    toggle(list, 1);
    EXPECT_EQ(list, (std::vector{2, 1}));
    toggle(list, 3);
    EXPECT_EQ(list, (std::vector{2, 1, 3}));
    // Places refer to the list before the call: 0 and 2 go from {2, 1, 3}. The repeated 2 and the
    // places outside the list are ignored.
    removeAtIndices(list, {0, 2, 2, 9, -1});
    EXPECT_EQ(list, std::vector{1});
}
