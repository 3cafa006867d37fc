// A list with its records beside it, or on top of it.

#include "platform/declarative/ListAndDetail.h"

#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

struct Record {
    QString name;

    struct State : ObservableObject {
        Published<QString> note = u"note"_s;
    };
    View body(const Ref<State>& s) const {
        return Form({Section(View(), {Text(name + u", opened"_s), TextField("Note", s->note),
                                      NavigationLink("More", [] { return Text("Far").navigationTitle("Further"); })})})
            .navigationTitle(name);
    }
};

struct Records {
    View body() const {
        const auto link = [](const char* name) {
            return NavigationLink(name, [name] { return Record{QString::fromLatin1(name)}; });
        };
        return ListAndDetail(List({Section(View(), {link("One"), link("Two")})}), "Choose").navigationTitle("Records");
    }
};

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
    screen.type("d");
    screen.save("list-and-detail");

    // What is open lies on top of the list when the window gets narrow, with what was typed.
    screen.resize({600, 768});
    screen.wait(1);
    screen.save("list-and-detail-narrow");
    EXPECT_TRUE(screen.shows("noted"));
    screen.tap("Back");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("One"));
    EXPECT_FALSE(screen.shows("Two, opened"));

    screen.resize({1366, 768});
    screen.wait(1);
    screen.tap("One");
    screen.wait(0.5);
    screen.tap("More");
    screen.wait(1);
    screen.save("list-and-detail-further");
    EXPECT_TRUE(screen.shows("Further"));
    screen.tap("Back");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("One, opened"));
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_TRUE(screen.shows("Choose"));
}

} // namespace
