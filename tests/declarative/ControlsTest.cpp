/*
 * Checks the declarative controls by using them like a person: tapping, typing, holding and
 * pressing keys, then reading the model behind them. Each test builds a small screen around
 * observable objects whose Published fields are bound to fields, switches, pickers and sheets, so
 * input must arrive in the model and a change in the model must show on screen. Actions write
 * words into a log, and joined together they prove which ones ran and in what order. Writes to a
 * model are followed by a wait before the screen is looked at, since the views are rebuilt later.
 */
#include "platform/declarative/parts.h"
#include "platform/foundation/Calendar.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITextField.h"
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

enum class Field { name, mail };

// The focus is part of the model: empty means that neither field has it, and writing a value moves
// it. The log is a plain list, so adding to it does not rebuild the screen.
struct Profile : ObservableObject {
    Published<QString> name, mail;
    Published<std::optional<Field>> focus;
    Published<bool> isPublic = false;
    Published<int> period = 1;
    QStringList log;
};

struct FormScreen {
    Ref<Profile> form;

    View body() const {
        // Makes an action for each control that adds one word to the log. It holds the form by
        // reference count, so actions kept by buttons and menus stay valid.
        const auto log = [form = form](const char* what) {
            return [form, what] { form->log.append(QString::fromUtf8(what)); };
        };
        const View name = TextField("Name", form->name).focused(form->focus, Field::name).onSubmit(log("submit"));
        return VStack(Leading, 16,
                      {
                          Text("Form").font(LargeTitle),
                          name,
                          when(form->isPublic,
                               [&] { return TextField("Mail", form->mail).focused(form->focus, Field::mail); }),
                          Toggle("Public", form->isPublic),
                          Picker("Period", form->period, std::vector<TaggedOption<int>>{{1, "Week"}, {2, "Month"}},
                                 PickerStyle::segmented),
                          HStack(12,
                                 {
                                     Button("Quiet", log("quiet")).buttonStyle(ButtonStyle::bordered),
                                     Button("Delete", log("delete"), ButtonRole::destructive)
                                         .buttonStyle(ButtonStyle::bordered),
                                 }),
                          HStack(12,
                                 {
                                     Button("Word", log("word")),
                                     Button("Off", log("off")).disabled(),
                                     Menu("Menu",
                                          [form = form, log] {
                                              return Views{
                                                  Button("Edit", u"pencil"_s, log("edit")),
                                                  Button("Blocked", log("blocked")).disabled(),
                                                  Divider(),
                                                  Toggle("Shown to all", form->isPublic),
                                                  Picker("Period", form->period,
                                                         std::vector<TaggedOption<int>>{{1, "Week"}, {2, "Month"}}),
                                                  Divider(),
                                                  Button("Remove", log("remove"), ButtonRole::destructive),
                                              };
                                          }),
                                     Button("Own", log("own")).buttonStyle([](const View& label, bool isPressed) {
                                         return label.padding(12, 8).background(Capsule().strokeBorder(
                                             isPressed ? UIColor::white() : UIColor::gray(0.5), 2));
                                     }),
                                 }),
                          Button("Next", log("next")).buttonStyle(ButtonStyle::prominent),
                      })
            .padding();
    }
};

TEST(Controls, buttonsAndMenusAct) {
    const auto form = make<Profile>();
    Screen screen(FormScreen{form});
    screen.save("declarative-form");
    for (const char* name : {"Quiet", "Delete", "Word", "Off", "Own", "Next"})
        screen.tap(name);
    // All six were tapped, but the disabled one left no word.
    EXPECT_EQ(form->log.join(' '), "quiet delete word own next");

    form->log.clear();
    screen.tap("Menu");
    // The menu opens and closes with an animation; its rows can be tapped after that.
    screen.wait(0.5);
    screen.save("declarative-menu");
    screen.tap("Edit");
    screen.wait(0.5);
    EXPECT_EQ(form->log.join(' '), "edit");

    screen.tap("Menu");
    screen.wait(0.5);
    screen.tap("Shown to all");
    screen.wait(0.5);
    EXPECT_TRUE(form->isPublic);
    // The switch in the menu writes the same field as the one on the form, and the form answers by
    // showing a second text field.
    EXPECT_TRUE(screen.shows("Mail"));
    screen.tap("Month");
    EXPECT_EQ(form->period, 2);
}

// Whatever is said about it puts a view of its size around it.
TEST(Controls, aSmallSignIsMetBesideItToo) {
    QStringList log;
    const auto sign = [&log](const QString& name) {
        return Button(View(UIColor::white()).frame(12, 12), [&log, name] { log.append(name); })
            .accessibilityLabel(name);
    };
    // Two signs of 12 points and a gap of 4 make 28, centred on 195, so they reach from 181 to 209
    // and from 416 to 428 down.
    Screen screen(HStack(4, {sign(u"back"_s), sign(u"on"_s)}).frame(390, 844));
    // One reaches from 181 to 193, the other from 197 to 209. In the end: too far away.
    for (const CGPoint place : {CGPoint(192, 422), {172, 430}, {206, 439}, {198, 422}, {240, 422}})
        screen.tap(place);
    // 192 lies in the first sign, 172 is 9 points left of it, (206, 439) is 11 below the second
    // and 198 lies in the second, though close to the first. 240 is 31 points away and hits
    // nothing.
    EXPECT_EQ(log.join(' '), "back back on on");
}

TEST(Controls, AMenuKeepsItsButtonPressed) {
    // Shows the pressed state as a text, so that the test can look for it.
    const auto look = [](const View& label, bool isPressed) {
        return VStack({label, when(isPressed, [] { return Text("pressed"); })});
    };
    Screen screen{Menu("Sort", [] { return Views{Button("By name", Action())}; }).buttonStyle(look)};
    screen.tap("Sort");
    screen.wait(0.5);
    // The finger is long gone, but the button counts as pressed while its menu is open.
    EXPECT_TRUE(screen.shows("pressed"));
    screen.tap("By name");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("pressed"));
}

TEST(Controls, aContextMenuDoesNotPressWhatLiesBelow) {
    QStringList log;
    Screen screen(Button(Text(u"row"_s), [&log] { log.append(u"row"_s); }).contextMenu([&log] {
        return Views{Button("Open", [&log] { log.append(u"open"_s); })};
    }));
    // Waits before the tap for the menu to open and afterwards for it to close, so the next
    // gesture meets the row again.
    const auto choose = [&] {
        screen.wait(0.5);
        screen.tap("Open");
        screen.wait(0.5);
    };
    screen.openMenu("row");
    choose();
    // The second way to the menu. Letting go after a long press must not count as a tap on the
    // row, or the log would hold another word.
    screen.hold("row", 1);
    choose();
    // An ordinary tap still has to reach the button after both menus.
    screen.tap("row");
    EXPECT_EQ(log.join(' '), "open open row");
}

TEST(Controls, aFieldFollowsItsTextAndItsFocus) {
    const auto form = make<Profile>();
    Screen screen(FormScreen{form});
    screen.tap("Name");
    // The tap writes the focus into the model, not just the other way round.
    EXPECT_EQ(form->focus, Field::name);
    screen.type("Ada");
    EXPECT_EQ(form->name, "Ada");

    // The model rewrites what is typed, and the caret stays where it is.
    const Ref<UITextField> field = as<UITextField>(screen.window().firstResponder());
    // Puts the caret after the first letter, a place where a replaced text would not leave it by
    // itself.
    field->setSelectedRange({1, 0});
    form->name = u"ADA"_s;
    screen.wait(0);
    // It has to be the same object: a newly made field would lose the caret and the focus.
    EXPECT_EQ(as<UITextField>(screen.window().firstResponder()), field);
    EXPECT_EQ(field->text(), "ADA");
    EXPECT_EQ(field->selectedRange(), (NSRange{1, 0}));

    // A field that comes in the same turn gets the focus.
    form->isPublic = true;
    // The field does not exist yet when its focus is asked for, so the wish has to be kept until
    // the field has been built.
    form->focus = Field::mail;
    screen.wait(0);
    screen.type("a@b");
    EXPECT_EQ(form->mail, "a@b");

    // One that goes writes nothing.
    form->isPublic = false;
    screen.wait(0);
    EXPECT_EQ(form->mail, "a@b");
    EXPECT_FALSE(screen.window().firstResponder());

    screen.tap("Name");
    screen.press(UIKey::Code::enter);
    EXPECT_EQ(form->log.join(' '), "submit");
    // Enter both submits and gives up the focus, and the model has to learn of it.
    EXPECT_FALSE(form->focus.get());
}

struct Filter : ObservableObject {
    Published<int> period = 1;
    Published<bool> isEnabled = false;
    // Both start as true, so a sheet bound to them is open and busy from the beginning.
    Published<bool> isOpen = true, isBusy = true;
    int saves = 0;

    Task<bool> save() {
        // Counted when the save runs, so a test can tell a blocked button from one that did
        // nothing visible.
        ++saves;
        co_return true;
    }
};

TEST(Controls, aDateHasRoomForItsTime) {
    struct Planned : ObservableObject {
        Published<Date> day = Calendar::current().date({.year = 2026, .month = 5, .day = 1, .hour = 10, .minute = 20});
    };
    const auto planned = make<Planned>();
    struct Form {
        Ref<Planned> planned;
        View body() const { return List({DatePicker("Day", planned->day, DateParts::dayAndTime)}); }
    };
    Screen screen(Form{planned});
    // Compares the room the time was given with the room its text needs; a label that is not found
    // counts as cut off.
    const auto isWhole = [&] {
        const auto time = as<UILabel>(screen.find("10:20 AM"));
        return time && time->bounds().width() >= time->intrinsicContentSize().width;
    };
    EXPECT_TRUE(isWhole());
    screen.tap("May 1, 2026");
    screen.wait(1);
    // Going from 1 to 28 makes the date one digit longer, which leaves less room for the time
    // beside it.
    screen.tap("28");
    screen.wait(1);
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_TRUE(screen.shows("May 28, 2026"));
    EXPECT_TRUE(isWhole());
}

TEST(Controls, aFilterTellsWhatIsChosenAndOffersTheRest) {
    const auto filter = make<Filter>();
    struct Bar {
        Ref<Filter> filter;
        View body() const {
            FilterTile tile =
                filterTile("Period", filter->period,
                           std::vector<TaggedOption<int>>{{1, "Week", "calendar"}, {2, "Month", "clock"}}, 1);
            // Set from the model, so the same tile is first locked and then opened by a change.
            tile.isEnabled = filter->isEnabled;
            return FilterBar({tile});
        }
    };
    Screen screen(Bar{filter});
    screen.tap("Period");
    screen.wait(0.5);
    // The tap on the locked tile must not have opened the choices.
    EXPECT_FALSE(screen.shows("Month"));
    filter->isEnabled = true;
    screen.wait(0);
    screen.tap("Period");
    screen.wait(0.5);
    screen.save("declarative-filter");
    screen.tap("Month");
    screen.wait(0.5);
    EXPECT_EQ(filter->period, 2);
    // The tile now names the choice as well as the title.
    EXPECT_TRUE(screen.shows("Period: Month"));
}

TEST(Controls, aBusySheetCanNeitherSaveNorClose) {
    const auto filter = make<Filter>();
    struct Editor {
        Ref<Filter> filter;
        View body() const {
            return Text("Below").sheet(filter->isOpen, [filter = filter] {
                return FormSheet(
                    u"Edit"_s, true, [filter] { return filter->save(); }, {}, std::nullopt, filter->isBusy);
            });
        }
    };
    Screen screen(Editor{filter});
    // Tries to leave and to save in one go. The first wait lets the sheet arrive, the last gives a
    // wrong dismissal time to show.
    const auto tryAll = [&] {
        screen.wait(0.6);
        screen.tap("Cancel");
        screen.press(UIKey::Code::escape);
        screen.tap("Save");
        screen.wait(0.6);
    };
    tryAll();
    EXPECT_TRUE(filter->isOpen);
    EXPECT_EQ(filter->saves, 0);
    filter->isBusy = false;
    // The sheet must be rebuilt as not busy before its Save button takes a tap.
    screen.wait(0);
    screen.tap("Save");
    screen.wait(0.6);
    EXPECT_FALSE(filter->isOpen);
    // Exactly one save: the tap made while the sheet was busy was dropped, not kept for later.
    EXPECT_EQ(filter->saves, 1);
}

struct NamedThing : ObservableObject {
    Published<QString> name = u"Kite"_s;
    Published<bool> isOpen = false;
    static Task<bool> save() { co_return true; }
};

// However somebody leaves it. What was typed and taken back is no change.
TEST(Controls, aFormAsksBeforeItGoesWithChanges) {
    const auto thing = make<NamedThing>();
    struct Editor {
        Ref<NamedThing> thing;
        View body() const {
            return Text("Below").sheet(thing->isOpen, [thing = thing] {
                // The sheet also gets the current name as a value. Comparing values is what lets
                // it treat a text that was changed and changed back as untouched.
                return FormSheet(u"Edit"_s, true, NamedThing::save, {Section("Name", {TextField("Name", thing->name)})},
                                 AnyValue(thing->name.get()));
            });
        }
    };
    Screen screen(Editor{thing});
    // Wide enough for free space beside the sheet, where the tap at (20, 400) lands.
    screen.resize({1366, 768});
    const char* const question = "Your changes are not saved yet.";
    // The ways to leave: the button, the key, a tap beside the sheet and the end of the program.
    // The last one has to be refused, so it brings its own expectation.
    const std::function<void()> ways[]{[&] { screen.tap("Cancel"); }, [&] { screen.press(UIKey::Code::escape); },
                                       [&] { screen.tap({20, 400}); },
                                       [&] { EXPECT_FALSE(screen.window().programMayEnd()); }};
    for (const auto& leave : ways) {
        // Set before the sheet opens, so that the name below differs from it. Without this the
        // second round would write the name that is already there and change nothing.
        thing->name = u"Kite"_s;
        thing->isOpen = true;
        screen.wait(1);
        thing->name = u"Kites"_s;
        // Gives the sheet a turn to see the new name before somebody leaves.
        screen.wait(0.1);
        leave();
        screen.wait(1);
        EXPECT_TRUE(screen.shows(question));
        // Answers the question with no: it closes, but the sheet and its changes stay.
        screen.press(UIKey::Code::escape);
        screen.wait(1);
        EXPECT_FALSE(screen.shows(question));
        EXPECT_TRUE(thing->isOpen) << "it was a question";
        // Now for good, by way of the question, so that the next round starts with a closed sheet.
        screen.tap("Cancel");
        screen.wait(1);
        screen.tap("Discard changes");
        screen.wait(1);
        EXPECT_FALSE(thing->isOpen);
    }
    // Without the end of the program, whose expectation is a refusal; here nothing stands in the
    // way.
    for (const auto& leave : std::span(ways).first(3)) {
        thing->isOpen = true;
        screen.wait(1);
        // Adds a sign and takes it away again, with a wait after each step so that the sheet sees
        // both states and not just the final one.
        thing->name = thing->name.get() + u'!';
        screen.wait(0.1);
        thing->name = thing->name->chopped(1);
        screen.wait(0.1);
        leave();
        screen.wait(1);
        // The name equals the one at opening, so the sheet closes without asking.
        EXPECT_FALSE(thing->isOpen);
    }
}

} // namespace
