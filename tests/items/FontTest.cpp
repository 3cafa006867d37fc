/*
 * Checks how a font item joins its stored values with its catalogue entry and how it turns them
 * into text attributes. Items are decoded from short JSON while a test catalogue is in place; what
 * the JSON lacks comes from the entry. One test empties the catalogue to see what remains of items
 * read before and after.
 */
#include "Vantile/items/Font.h"

#include "Vantile/catalogue/model/FontModel.h"
#include "Vantile/catalogue/model/ItemsManager.h"
#include "Vantile/catalogue/model/TextFontModel.h"
#include "platform/foundation/Coder.h"
#include "tests/items/TestCatalogue.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

class FontItems : public testing::Test {
protected:
    // The spacing is pasted in before the closing brace, so it has to begin with a comma.
    static Ref<Font> read(const QByteArray& id, const QByteArray& spacing = {}) {
        return decodeJSON<Ref<Font>>(R"({"fontID":")" + id + R"(","tintColor":null,"alignment":2)" + spacing + "}");
    }

    TestCatalogue catalogue;
};

TEST_F(FontItems, takeMissingSpacingFromTheCatalogue) {
    const auto sans = read("Sans");
    EXPECT_NEAR(sans->lineSpacing.get(), -52, 1e-9);
    EXPECT_EQ(sans->letterSpacing.get(), 0);
    // A value that is not a number counts as missing, and the entry's -10 is taken.
    const auto bricks = read("Bricks", R"(,"lineSpacing":"wide")");
    EXPECT_EQ(bricks->lineSpacing.get(), -10);
    EXPECT_EQ(bricks->letterSpacing.get(), 3);

    // Zero is a spacing of its own and must not be replaced by the catalogue's.
    const auto own = read("Bricks", R"(,"lineSpacing":0,"letterSpacing":7)");
    EXPECT_EQ(encodeJSON(own->copy()),
              R"({"fontID":"Bricks","tintColor":null,"alignment":2,"lineSpacing":0,"letterSpacing":7})");
}

// A project is opened without its font and saved.
TEST_F(FontItems, outliveTheirCatalogue) {
    const auto sans = read("Sans");
    catalogue.clear();
    EXPECT_EQ(read("Sans", R"(,"lineSpacing":5,"letterSpacing":6)")->lineSpacing.get(), 5);
    const auto orphan = read("Sans");
    EXPECT_TRUE(orphan->loadError);
    EXPECT_EQ(orphan->textAttributes(20).paragraphStyle->lineHeightMultiple, 1);
    // Unknown spacing is written as null, not as 0, or a later opening with the catalogue at hand
    // would take the 0 for the user's choice.
    for (const auto& each : {orphan, orphan->copy(), as<Font>(orphan->snapshot())}) {
        EXPECT_EQ(encodeJSON(each),
                  R"({"fontID":"Sans","tintColor":null,"alignment":2,"lineSpacing":null,"letterSpacing":null})");
    }
    // Spacing that was once found is stored with the item and no longer needs the entry.
    EXPECT_NEAR(decodeJSON<Ref<Font>>(encodeJSON(sans))->lineSpacing.get(), -52, 1e-9);
}

TEST_F(FontItems, tellHowTextIsSet) {
    const auto sans = read("Sans", R"(,"lineSpacing":26,"letterSpacing":30)");
    as<TextFontModel>(sans->font.get())->fontName = u"Lobster-Regular"_s;
    const TextAttributes look = sans->textAttributes(20);
    EXPECT_EQ(look.font->fontName(), u"Lobster-Regular");
    EXPECT_NEAR(look.paragraphStyle->lineHeightMultiple, 1.1, 1e-9);
    EXPECT_EQ(look.paragraphStyle->alignment, NSTextAlignment::right);
    // Letter spacing is relative to the font: 30 gives a tenth of its line height.
    EXPECT_NEAR(*look.kern, look.font->lineHeight() / 10, 1e-9);
    EXPECT_EQ(look.baselineOffset, 0);
    EXPECT_EQ(sans->lineHeight(20), look.font->lineHeight());
    EXPECT_EQ(sans->quarterLineHeight(20), look.font->lineHeight() / 4);

    const auto bricks = read("Bricks");
    EXPECT_EQ(bricks->textAttributes(20).font, UIFont::system(20));
    // The attributes fall back to the system font but the line height does not, so users of
    // lineHeight must expect 0.
    EXPECT_EQ(bricks->lineHeight(20), 0);
}
