// What an editor of the catalogue does with its tags.

#include "Vantile/console/tags/AdminTagEditorSheet.h"
#include "Vantile/console/tags/AdminTagsView.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

// A tile may carry its present value in its name, as "Visibility: All" does, so the caller has to
// know what is chosen at that moment.
void choose(Console& screen, const char* tile, const char* option) {
    screen.tap(tile);
    screen.tap(option);
}

// Starts with a query given from outside, then empties the field and lets two searches overlap.
// What is shown in the end has to belong to the filter chosen last.
TEST(ConsoleTags, AreFoundByWhoeverLooks) {
    Console screen{NavigationStack(AdminTagsView{u"ca"_s})};
    screen.until(u"☕️ Cafés and kitchens"_s);
    EXPECT_EQ(Console::sentText(u"tags/search"_s),
              uR"({"lang":"en","limit":50,"offset":0,"projectType":"template","query":"ca"})");
    EXPECT_FALSE(screen.shows("🎧 Music"));

    // Typing asks for nothing; Return does, and a filter that is chosen meanwhile has the last word.
    screen.tap("Search tags");
    // Two strokes take away the two letters of "ca". The field is empty then, but the list still
    // belongs to the old query.
    screen.press(UIKey::Code::backspace);
    screen.press(UIKey::Code::backspace);
    EXPECT_TRUE(Console::sent(u"tags/search"_s).isNull());
    Catalogue::trouble(u"slow=tags/search"_s);
    screen.press(UIKey::Code::enter);
    choose(screen, "Visibility: All", "Hidden");
    // The slow search by Return has no filter and would bring tags such as "Music". The empty list
    // shows that the answer for hidden tags is the one that stands.
    screen.until(u"No tags yet"_s);
    Catalogue::trouble();
    EXPECT_EQ(Console::sent(u"tags/search"_s)["hidden"], Value(true));
    choose(screen, "Visibility: Hidden", "Visible");
    screen.until(u"🎧 Music"_s);
    const JSONValue body = Console::sent(u"tags/search"_s);
    EXPECT_EQ(body["hidden"], Value(false));
    // The emptied field reads as null in the request, not as an empty text.
    EXPECT_TRUE(body["query"].isNull());
}

TEST(ConsoleTags, AreTranslatedAgainTogether) {
    Console screen{NavigationStack(AdminTagsView())};
    screen.until(u"🎧 Music"_s);
    screen.save("admin-tags-list");
    screen.tap("Choose several");
    EXPECT_TRUE(screen.shows("0 chosen"));
    // With nothing chosen, the button must not even ask for confirmation.
    screen.tap("Translate again");
    EXPECT_FALSE(screen.shows("Translate the chosen tags again?"));
    screen.tap("☕️ Cafés and kitchens");
    screen.tap("🌿 Quiet days");
    screen.tap("🎈 Invitations");
    // The second tap on the same tag takes it out again: three chosen less one makes the two that
    // are counted and sent below.
    screen.tap("☕️ Cafés and kitchens");
    EXPECT_TRUE(screen.shows("2 chosen"));
    screen.save("admin-tags");

    Console::sent({});
    screen.tap("Translate again");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("Translate the chosen tags again?"));
    // The button that confirms bears the same name as the one that asks, so the same tap now means
    // yes. The wait before it lets the question appear.
    screen.tap("Translate again");
    screen.closeAlert("Sent to be translated again: 2");
    EXPECT_EQ(Console::sentText(u"admin/tags/retranslate"_s), uR"({"ids":["calm","holiday"],"overwrite":false})");
    // Sending empties the choice but doesn't leave the mode; the count is still shown, at 0, until
    // "Done" is tapped.
    EXPECT_TRUE(screen.shows("0 chosen"));
    screen.tap("Done");
    EXPECT_FALSE(screen.shows("0 chosen"));
}

// Follows one tag from its creation through editing and translation to its deletion. Each step
// works on what the one before has left, so their order can't be changed.
TEST(ConsoleTags, AreMadeChangedAndTakenAway) {
    Console screen{NavigationStack(AdminTagsView())};
    screen.until(u"🎧 Music"_s);
    screen.tap("New tag");
    screen.wait(1);
    // Translations have a name, too.
    screen.tap({50, screen.place(u"Emoji"_s).midY() - 44});
    // The blanks around the name are there on purpose: the request further down has to carry
    // "Kites" without them.
    screen.type(u" Kites "_s);
    // At the well that bears the same name.
    screen.tap({50, screen.place(u"Text color"_s).midY()});
    screen.type(u"#f80"_s);
    screen.save("admin-tag-new");

    // What failed leaves the sheet as it is.
    Catalogue::trouble(u"fail=admin/tags/create"_s);
    screen.tap("Save");
    screen.closeAlert("That didn't work");
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("#f80"));
    // Drops the request of the failed attempt, so that the body compared below is that of the
    // second one.
    Console::sent({});
    screen.tap("Save");
    screen.closeAlert("The tag is created.");
    // Comparing the whole text also shows what is left out: no emoji was entered, so the request
    // has no such key.
    EXPECT_EQ(Console::sentText(u"admin/tags/create"_s),
              uR"({"colorText":"#f80","hidden":false,"name":"Kites","projectType":"template"})");

    screen.tap("Search tags");
    screen.type(u"kites"_s);
    screen.press(UIKey::Code::enter);
    screen.untilGone(u"🎧 Music"_s);
    screen.tap("Kites");
    screen.wait(0.6);
    screen.save("admin-tag");
    screen.tap("Edit");
    screen.wait(0.6);
    screen.tap("Emoji");
    screen.type(u"🪁"_s);
    screen.tap("Hidden");
    screen.save("admin-tag-editor");
    screen.tap("Save");
    screen.closeAlert("The tag is saved.");
    const JSONValue update = Console::sent(u"admin/tags/update"_s);
    EXPECT_EQ(update["emoji"], Value(u"🪁"_s));
    EXPECT_EQ(update["hidden"], Value(true));
    // The project type is given when a tag is made, but a change doesn't send it again.
    EXPECT_TRUE(update["projectType"].isNull());
    // The open screen shows what the server has now.
    screen.until(u"Hidden"_s);

    // Turns on "overwrite", which the request below has to carry as true; translating several tags
    // at once sends it as false.
    screen.tap("Replace present translations");
    screen.tap("Translate");
    screen.closeAlert("The tag is translated.");
    const JSONValue translation = Console::sent(u"admin/tags/autoTranslate"_s);
    EXPECT_EQ(translation["sourceText"], Value(u"Kites"_s));
    EXPECT_EQ(translation["overwrite"], Value(true));
    screen.until(u"DE"_s);

    screen.drag({195, 600}, {0, -450});
    screen.wait(1);
    screen.tap("Delete tag");
    screen.wait(0.6);
    // The first tap asks and the second one, on the button of the same name, confirms.
    screen.tap("Delete tag");
    screen.closeAlert("The tag is deleted.");
    // The test doesn't know the id of the new tag beforehand, so it compares with the one that the
    // update was sent for.
    EXPECT_EQ(Console::sent(u"admin/tags/delete"_s)["id"], update["id"]);
}

// Three or four digits are doubled, so "F80C" reads as FF 88 00 CC, and CC is 204 of 255, an
// opacity of 0.8. Blanks, line ends and repeated # signs around the digits don't matter. Five
// digits, a letter beyond F or no digits at all give no color.
TEST(ConsoleTags, HaveColorsAsPeopleWriteThem) {
    const struct {
        const char* text;
        std::optional<UIColor> color;
    } cases[]{
        {"#f80", UIColor(1, 0x88 / 255.0, 0)},
        {"ff8800", UIColor(1, 0x88 / 255.0, 0)},
        {"F80C", UIColor(1, 0x88 / 255.0, 0, 0.8)},
        {" ##00ff00\n", UIColor(0, 1, 0)},
        {"12345", {}},
        {"12345g", {}},
        {"#", {}},
        {"", {}},
    };
    for (const auto& [text, color] : cases) {
        const auto read = tagColor(QString::fromLatin1(text));
        // This has to be an ASSERT: it ends the test before the next line could look into a color
        // that wasn't read.
        ASSERT_EQ(read.has_value(), color.has_value()) << text;
        if (color) EXPECT_EQ(read->premultipliedPixel(), color->premultipliedPixel()) << text;
    }
    // Opacity is dropped on the way back, and channels are rounded: 0.5 × 255 = 127.5 becomes 80
    // in hex, and 0.001 × 255 = 0.255 becomes 00.
    EXPECT_EQ(tagColorText(UIColor(1, 0.5, 0.001, 0.3)), u"#FF8000");
}

} // namespace
