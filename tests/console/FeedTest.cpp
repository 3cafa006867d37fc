// The layouts of the feed: what each language sees, row by row.

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/feed/AdminFeedConfigsView.h"
#include "tests/console/Console.h"
#include "tests/support/WaitFor.h"

using namespace Qt::StringLiterals;

namespace {

using Item = AdminFeedLayoutEditorItem;

// Goes from the fields of the editor to the JSON of a row and, further down, from a stored row
// back to the fields.
TEST(ConsoleFeed, RowsBecomeWhatTheFeedReads) {
    const auto row = [](AdminFeedLayoutSelectionMode mode, const char* id, const std::vector<QString>& ids) {
        Item item;
        // The spaces around the row's ID and around a single gallery ID are gone in the JSON.
        item.layoutId = u" row "_s;
        item.selectionMode = mode;
        item.selectedId = QString::fromLatin1(id);
        item.selectedIds = ids;
        return QString::fromUtf8(encodeJSON(item.stored(), JSONStyle::compact));
    };
    constexpr auto single = AdminFeedLayoutSelectionMode::single, multiple = AdminFeedLayoutSelectionMode::multiple;
    // Commas and line breaks both separate, blanks around an ID are cut off and empty pieces are
    // dropped. The second "b" survives here and is removed when the row is stored.
    const std::vector several = idsFrom(u",b, a\n b ,,\tc"_s);
    EXPECT_EQ(textOf(several), u"b, a, b, c");
    EXPECT_EQ(row(single, " x ", several), uR"({"id":"row","type":"gallery","config":{"id":"x"}})");
    EXPECT_EQ(row(multiple, "x", several), uR"({"id":"row","type":"gallery","config":{"ids":["b","a","c"]}})");
    // A blank ID leaves the whole config out, instead of writing an empty one.
    EXPECT_EQ(row(single, " ", several), uR"({"id":"row","type":"gallery"})")
        << "the ids of the other mode don't count";

    // If a stored row has both an ID and a list, the list decides the mode. An empty list doesn't
    // count, so the row below falls back to its single ID.
    const Item both({.id = u"1"_s, .config = {{.id = u"x"_s, .ids = several}}});
    EXPECT_TRUE(both.isMultiple());
    EXPECT_EQ(both.selectedIds, several);
    const Item one({.id = u"1"_s, .config = {{.id = u"x"_s, .ids = std::vector<QString>()}}});
    EXPECT_FALSE(one.isMultiple());
    EXPECT_EQ(one.selectedId, u"x");
}

TEST(ConsoleFeed, IsFilteredHere) {
    Console screen{NavigationStack(AdminFeedConfigsView())};
    screen.until(u"Home, spring"_s);
    screen.save("admin-feeds");
    // Empties the record of calls after the first load, so the check at the end can tell that the
    // filters have asked the server nothing.
    Console::sent({});
    // The label of a menu carries its present choice. The first tap opens it, the second chooses.
    screen.tap("Language: All");
    screen.tap("RU");
    EXPECT_TRUE(screen.shows("Главная, весна"));
    EXPECT_FALSE(screen.shows("Home, spring"));
    screen.tap("Only active: All");
    screen.tap("Only active");
    EXPECT_TRUE(screen.shows("Главная, весна"));
    EXPECT_TRUE(Console::sent(u"admin/feed/configs/getAll"_s).isNull());
}

// One layout goes through its whole life here: made, edited, refused once, switched on and off,
// deleted. Each step needs the one before it.
TEST(ConsoleFeed, IsMadeArrangedSwitchedAndDeleted) {
    Console screen{NavigationStack(AdminFeedConfigsView())};
    screen.until(u"Home, spring"_s);
    // A negative way moves the form up and shows what is further down. The wait lets the movement
    // run out, so that the next tap meets its target.
    const auto scroll = [&](double way) {
        screen.drag({100, 500}, {0, way});
        screen.wait(1.5);
    };
    screen.tap("New layout");
    screen.wait(0.6);
    screen.tap("Name");
    screen.type("Evening");
    screen.tap("Add a row");
    screen.wait(0.6);

    // Something is chosen for the row.
    scroll(-350);
    screen.tap("Choose from the catalog");
    screen.until(u"open-a-cafe"_s);
    screen.save("admin-feed-picker");
    screen.tap("open-a-cafe");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("open-a-cafe"));
    screen.save("admin-feed-editor-new");

    Console::sent({});
    screen.tap("Save");
    screen.closeAlert("The layout is created.");
    // Kept in a variable, because a second look at the record would find nothing. A new layout
    // starts switched off, so visitors don't see it before somebody turns it on.
    const JSONValue body = Console::sent(u"admin/feed/configs/create"_s);
    EXPECT_EQ(body["name"], Value(u"Evening"_s));
    EXPECT_EQ(body["lang"], Value(u"en"_s));
    EXPECT_EQ(body["isActive"], Value(false));
    ASSERT_EQ(body["contentLayout"].entries().size(), 1u);
    EXPECT_EQ(body["contentLayout"].entries()[0]["config"]["id"], Value(u"open-a-cafe"_s));

    screen.tap("Evening");
    screen.wait(0.6);
    screen.save("admin-feed");

    // What the server refuses stays in the form.
    screen.tap("Edit");
    screen.wait(0.6);
    screen.tap("Name");
    screen.type(" and night");
    screen.drag({100, 600}, {0, -300});
    screen.wait(1.5);
    // Switches the row from one gallery to a list. The field for the list starts empty: the
    // gallery chosen before is not carried over, and what is typed is the whole text.
    screen.tap("One");
    screen.tap("Several");
    screen.tap("IDs, with commas");
    screen.type("b, open-a-cafe");
    EXPECT_TRUE(screen.shows("b, open-a-cafe"));
    // There is no gallery "b", so each attempt to save asks first. OK saves all the same.
    const auto save = [&] {
        screen.tap("Save");
        screen.until(u"Galleries not found: b\n\nSave the layout anyway?"_s);
        screen.tap("OK");
    };
    Catalogue::trouble(u"refuse=admin/feed/configs/update"_s);
    save();
    screen.closeAlert("forbidden: Not for you today.");
    // Ends the refusal. The form still has the IDs, so the same steps now save it.
    Catalogue::trouble();
    EXPECT_TRUE(screen.shows("b, open-a-cafe"));
    save();
    screen.closeAlert("The layout is saved.");
    screen.until(u"Evening and night"_s);
    // Both IDs are stored, also the one that wasn't found: the check warns but takes nothing out.
    EXPECT_EQ(
        Console::sent(u"admin/feed/configs/update"_s)["contentLayout"].entries()[0]["config"]["ids"].entries().size(),
        2u);

    // Takes the last update and makes sure that it has no name. The switch sends its own field and
    // so can't write back an old name. It uses up the record, so each change is looked at once.
    const auto sentActivity = [] {
        const JSONValue change = Console::sent(u"admin/feed/configs/update"_s);
        EXPECT_TRUE(change["name"].isNull());
        return change["isActive"];
    };
    // Turning on happens at once, turning off asks first. The same text is then tapped a second
    // time to answer.
    screen.tap("Turn on");
    screen.closeAlert("The layout is on. Visitors see it now.");
    EXPECT_EQ(sentActivity(), Value(true));
    EXPECT_TRUE(screen.shows("Active"));
    // Nobody empties the first page by one click.
    screen.tap("Turn off");
    screen.until(u"Turn the layout off? Visitors will no longer see it."_s);
    EXPECT_TRUE(Console::sent(u"admin/feed/configs/update"_s).isNull());
    screen.tap("Turn off");
    screen.closeAlert("The layout is off. Visitors no longer see it.");
    EXPECT_EQ(sentActivity(), Value(false));

    screen.tap("Delete layout");
    screen.wait(0.6);
    screen.tap("Delete layout");
    screen.closeAlert("The layout is deleted.");
    screen.save("admin-feed-deleted");
    screen.press(UIKey::Code::escape);
    screen.untilGone(u"Evening"_s);
}

// Rows are moved and changed in the same form. What is chosen after a move has to reach the row
// that stands there now, and not the one that stood there before.
TEST(ConsoleFeed, FindsItsRowsWhileTheyMove) {
    Console screen{NavigationStack(AdminFeedConfigsView())};
    screen.until(u"Startseite, Frühling"_s);
    screen.tap("Startseite, Frühling");
    screen.wait(0.6);
    screen.tap("Edit");
    screen.wait(0.6);
    screen.save("admin-feed-editor");
    screen.drag({100, 650}, {0, -500});
    screen.wait(1.5);

    // The third row, the last one in sight, changes places with the one below. Then that one gets another gallery.
    EXPECT_TRUE(screen.shows("holiday-row"));
    // The button tells the height of the row, and the row is held near the right edge, at 350. The
    // height is taken before the drag, since the rows change places under it.
    const double y = screen.place(u"Choose from the catalog"_s).midY();
    screen.drag({350, y}, {0, 152});
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("weekend-row"));
    screen.save("admin-feed-editor-moved");
    screen.tap("Choose from the catalog");
    screen.until(u"out-of-town"_s);
    screen.tap("out-of-town");
    screen.wait(0.6);

    // With another type it leaves the feed of templates, so that is asked first.
    screen.drag({100, 200}, {0, 500});
    screen.wait(1.5);
    screen.tap("Template");
    screen.tap("Calendar");
    // The hint is there as soon as the type is chosen, before anything is saved.
    EXPECT_TRUE(screen.shows("With another project type, the layout leaves its present feed."));
    Console::sent({});
    screen.tap("Save");
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("Save with another project type?"));
    screen.tap("Cancel");
    screen.wait(0.6);
    EXPECT_TRUE(Console::sent(u"admin/feed/configs/update"_s).isNull());
    // Cancel has led back to the form with the type still changed, so the same question comes
    // again and is answered with OK this time.
    screen.tap("Save");
    screen.wait(0.6);
    screen.tap("OK");
    // Calendars have none of these galleries.
    screen.untilGone(u"Save with another project type?"_s);
    // The question stands below a list of what wasn't found, in one text. until() with a text
    // compares the whole of it, so this looks for a part.
    screen.until([&] { return screen.text().contains(u"Save the layout anyway?"_s); });
    screen.tap("OK");
    screen.until(u"The layout is saved."_s);
    const JSONValue body = Console::sent(u"admin/feed/configs/update"_s);
    EXPECT_EQ(body["projectType"], Value(u"calendar"_s));
    QStringList rows;
    for (const JSONValue& row : body["contentLayout"].entries())
        rows << row["id"].text().value_or(QString());
    EXPECT_EQ(rows.join(u' '), u"first-row new-row weekend-row holiday-row far-row cafe-row");
    // The third place now belongs to weekend-row, which came up when holiday-row went down. The
    // gallery chosen after the move is found there.
    EXPECT_EQ(body["contentLayout"].entries()[2]["config"]["id"], Value(u"out-of-town"_s));
}

TEST(ConsoleFeed, IsCheckedAgainstTheCatalogue) {
    // Made for its sign-in alone: the model below talks to the backend without a screen of its
    // own.
    const Console somebodySignedIn{Text(QString())};
    const auto model = make<AdminFeedConfigsViewModel>();
    // A blank name stops the check early, with a general message in place of a list.
    AdminFeedConfigEditorPayload form{.name = u" "_s};
    const auto check = [&] { return waitFor(model->validate(form)).join(u'\n'); };
    EXPECT_EQ(check(), u"Some entries can't be read. Look at the names and IDs.");
    form.name = u"Evening"_s;
    EXPECT_EQ(check(), QString());

    // The rows are named "1", "2" and so on by their place. The reference holds until the next row
    // is added, as the vector may then move its items.
    const auto add = [&](AdminFeedConfigsAPI::ContentType type, const std::vector<QString>& ids) {
        Item& row = form.contentLayout.emplace_back();
        row.layoutId = QString::number(form.contentLayout.size());
        row.type = type;
        row.selectionMode = AdminFeedLayoutSelectionMode::multiple;
        row.selectedIds = ids;
    };
    using Type = AdminFeedConfigsAPI::ContentType;
    add(Type::tag, {u"calm"_s, u"none"_s});
    add(Type::gallery, {u" "_s});
    add(Type::gallery, {u"b"_s, u"open-a-cafe"_s, u"a"_s});
    // A blank ID counts as nothing chosen, so row 2 is reported by its number. Missing IDs are
    // gathered by type and sorted: "b" comes before "a" in the form but after it in the message.
    // What exists, like "calm", is not mentioned.
    EXPECT_EQ(check(), u"Row 2 shows nothing yet.\nGalleries not found: a, b\nTags not found: none");

    form.lang = u"x"_s;
    // One letter is too short for a language. The failure comes back as an empty result, with the
    // reason in errorMessage.
    EXPECT_FALSE(waitFor(model->create(form)));
    EXPECT_EQ(model->errorMessage.get(), u"A language has 2 to 5 letters, like en.");
}

// Only two and a half rows are in sight at a time.
TEST(ConsoleFeed, ScrollsWhileARowIsCarried) {
    Console screen{NavigationStack(AdminFeedConfigsView())};
    screen.until(u"Home, spring"_s);
    screen.tap("Home, spring");
    screen.wait(0.6);
    screen.tap("Edit");
    screen.wait(0.6);
    screen.drag({100, 600}, {0, -330});
    screen.wait(1.5);
    // Pressed, moved and released in separate steps, as the row has to be held while time goes by.
    screen.touchDown({350, screen.place(u"Choose from the catalog"_s).midY()});
    // Ten steps of 33 take the finger from 533 to 830, near the lower edge.
    for (int i = 1; i <= 10; ++i)
        screen.moveTo({350, 500 + 33.0 * i});
    // The finger rests here. The form has to go on scrolling without any further movement.
    screen.wait(6);
    screen.touchUp();
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Check the layout")) << "the end of the form has come up";
    screen.save("admin-feed-carried");
}

// Above and below stand other rows of the form.
TEST(ConsoleFeed, StopsAtTheEndsWhileItIsArranged) {
    Console screen{NavigationStack(AdminFeedConfigsView())};
    screen.until(u"Home, spring"_s);
    screen.tap("New layout");
    screen.wait(0.6);
    screen.tap("Add a row");
    screen.wait(0.6);
    screen.drag({100, 600}, {0, -400});
    screen.wait(1.5);
    const double y = screen.place(u"Choose from the catalog"_s).midY();
    // The layout has one row, so there is no other place for it. Pulled far down and then far up,
    // it has to come back to exactly the height it had.
    for (const double way : {300, -300}) {
        screen.drag({350, y}, {0, way});
        screen.wait(1);
        EXPECT_EQ(screen.place(u"Choose from the catalog"_s).midY(), y);
    }
}

} // namespace
