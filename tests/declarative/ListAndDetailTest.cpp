// A list with its records beside it, or on top of it.

#include "platform/declarative/ListAndDetail.h"

#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

struct Record {
    QString name;

    // Belongs to the opened record and holds what is typed, so the text survives only as long as
    // the record stays open in either arrangement.
    struct State : ObservableObject {
        Published<QString> note = u"note"_s;
    };
    // The name with "opened" tells the record apart from the link of the same name in the list.
    View body(const Ref<State>& s) const {
        return Form({Section(View(), {Text(name + u", opened"_s), TextField("Note", s->note),
                                      NavigationLink("More", [] { return Text("Far").navigationTitle("Further"); })})})
            .navigationTitle(name);
    }
};

struct Choice : ObservableObject {
    Published<std::vector<QString>> found = std::vector<QString>{u"Two"_s};
};

// The links are fixed here. They capture a bare pointer, which is fine for literals, as these last
// as long as the program.
struct Records {
    View body() const {
        const auto link = [](const char* name) {
            return NavigationLink(name, [name] { return Record{QString::fromLatin1(name)}; });
        };
        return ListAndDetail(List({Section(View(), {link("One"), link("Two")})}), "Choose").navigationTitle("Records");
    }
};

// Takes its links from the choice, so a new result replaces them while a record is open. Each name
// is its own key.
struct FoundRecords {
    Ref<Choice> choice;

    View body() const {
        const auto link = [](const QString& name) {
            return NavigationLink(Text(name), [name] { return Record{name}; });
        };
        return ListAndDetail(
                   List({Section(View(), {ForEach(
                                             choice->found.get(), [](const QString& name) { return name; }, link)})}),
                   "Choose")
            .navigationTitle("Records");
    }
};

// What is found next takes the place of what was, also in memory.
TEST(ListAndDetail, marksNoOtherRecordThanThatWhichIsOpen) {
    const auto choice = make<Choice>();
    Screen screen(NavigationStack(FoundRecords{choice}));
    screen.resize({1366, 768});
    screen.wait(1);
    // Cuts out the part of the list where its single link stands, so that the open record beside
    // it does not affect the comparison.
    const auto list = [&] { return screen.picture(1).copy(0, 60, 490, 100); };
    const QImage unmarked = list();
    screen.tap("Two");
    screen.wait(0.5);
    EXPECT_NE(list(), unmarked);
    // First another link takes the row, then one named like the open record. Neither is the link
    // that was tapped, so the row must look as it did before, although the record itself stays
    // open.
    for (const char* const name : {"One", "Two"}) {
        choice->found = std::vector<QString>{QString::fromLatin1(name)};
        screen.wait(0.5);
    }
    EXPECT_TRUE(screen.shows("Two, opened"));
    EXPECT_EQ(list(), unmarked) << "a link that came later";
}

// Goes back and forth between a narrow and a wide window with one and the same screen, so each
// step starts from what the last one left open.
TEST(ListAndDetail, standBesideEachOtherWhereThereIsRoom) {
    Screen screen(NavigationStack(Records()));
    EXPECT_FALSE(screen.shows("Choose"));
    screen.resize({1366, 768});
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Choose"));
    screen.tap("One");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("One, opened"));
    screen.tap("Two");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Two, opened"));
    EXPECT_FALSE(screen.shows("One, opened")) << "one takes the place of the other";
    EXPECT_TRUE(screen.shows("Records"));
    screen.tap("note");
    // Makes "note" into "noted", a text that can only come from the state of this record; finding
    // it after each resize shows that the record was moved and not built anew.
    screen.type("d");
    screen.save("list-and-detail");

    // What is open lies on top of the list when the window gets narrow, with what was typed.
    screen.resize({600, 768});
    screen.wait(1);
    screen.save("list-and-detail-narrow");
    EXPECT_TRUE(screen.shows("noted"));
    screen.resize({1366, 768});
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Records") && screen.shows("noted")) << "and beside it again";
    screen.resize({600, 768});
    screen.wait(1);
    // In the narrow window the record covers the list, so going back closes it and uncovers the
    // links.
    screen.tap("Back");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("One"));
    EXPECT_FALSE(screen.shows("Two, opened"));

    screen.resize({1366, 768});
    screen.wait(1);
    screen.tap("One");
    screen.wait(0.5);
    // Opens a screen from within the record; going back from there leads to the record, not to the
    // list.
    screen.tap("More");
    screen.wait(1);
    screen.save("list-and-detail-further");
    EXPECT_TRUE(screen.shows("Further"));
    screen.tap("Back");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("One, opened"));
    // Closes the record itself, and the placeholder takes its side again.
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Choose"));
}

} // namespace
