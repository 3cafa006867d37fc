/*
 * Drives declarative screens by taps, keys and changes to published values, then checks what is
 * shown and in which order handlers ran. Views and test share reference-counted state objects: the
 * test sets a flag or an optional, the view opens or closes something, and closing it writes the
 * flag or optional back. Handlers append words to a log in that state, so the order of events can
 * be compared as one string. Transitions take time, so a check that depends on one comes after a
 * wait.
 */
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

// The id says which row a tag is, the name only what it shows. Equality compares both, so {7,
// "storm"} and {7, "calm"} differ as values though they share an id.
struct Tag {
    int id;
    QString name;
    bool operator==(const Tag&) const = default;
};

struct Model : ObservableObject {
    Published<std::vector<Tag>> tags;
    Published<std::optional<Tag>> opened;
    Published<bool> isCreating = false;
    QStringList log;

    // Hands out the log and leaves it empty, so each expectation covers only what happened since
    // the last call. "list-" followed by "detail+" comes out as "list- detail+".
    QString taken() { return std::exchange(log, {}).join(' '); }
};

// Wraps a view so that it logs its name with "+" when it appears and with "-" when it goes. The
// name is copied into a QString first, so the closures don't depend on the pointer.
View noted(const View& view, const Ref<Model>& model, const char* name) {
    const QString known = QString::fromUtf8(name);
    return view.onAppear([model, known] { model->log << known + "+"; }).onDisappear([model, known] {
        model->log << known + "-";
    });
}

struct Detail {
    Tag tag;
    Ref<Model> model;

    // The count lives here and not in Detail, because Detail is made anew from its tag whenever
    // the row changes. The state outlasts that, which is why "taps 1" survives a renaming.
    struct State : ObservableObject {
        Published<int> taps = 0;
    };
    View body(const Ref<State>& s) const {
        return noted(VStack({Text(tag.name),
                             Button(Text(u"taps %1"_s.arg(s->taps.get())), [s] { s->taps = s->taps + 1; })}),
                     model, "detail")
            .navigationTitle(u"Detail"_s);
    }
};

// Leads away in three ways: a row's link pushes a Detail, a value in opened pushes one without any
// row, and isCreating raises a sheet. The last two are bound to the model, so the test can open
// them by assignment and read there whether they were closed.
struct TagsScreen {
    Ref<Model> model;

    View body() const {
        return noted(VStack({ForEach(model->tags.get(),
                                     [model = model](const Tag& tag) {
                                         // The closure holds a copy of the tag. An open Detail can
                                         // therefore show a new name only if the rebuilt row hands
                                         // its new closure on.
                                         return NavigationLink(Text(tag.name),
                                                               [tag, model] { return Detail{tag, model}; });
                                     })}),
                     model, "list")
            .navigationTitle(u"Tags"_s)
            .toolbar(Trailing, {Button("Create", u"plus"_s, [model = model] { model->isCreating = true; })})
            .navigationDestination(model->opened, [model = model](const Tag& tag) { return Detail{tag, model}; })
            .sheet(model->isCreating,
                   [model = model] {
                       // env() is read while the sheet's content is being built, so the dismiss it
                       // yields is the sheet's own and not that of the list below.
                       return noted(VStack({Text(u"New tag"_s), Button("Close", env().dismiss)}), model, "sheet");
                   })
            .onChange(model->isCreating, [model = model] { model->log << u"changed"_s; });
    }
};

class Navigation : public testing::Test {
protected:
    // The tags are set before the screen is built, so the list has its rows from the start and
    // "list+" is the only entry a test finds in the log.
    Navigation() {
        model->tags = std::vector<Tag>{{1, "wind"}, {2, "rain"}};
        screen.emplace(NavigationStack(TagsScreen{model}));
    }
    // Long enough here for one push, pop or sheet to finish. Where a sheet's closing leads to a
    // push, the test waits longer.
    void wait() { screen->wait(0.6); }

    // Declared before the screen, hence built before it and released after it.
    const Ref<Model> model = make<Model>();
    std::optional<Screen> screen;
};

} // namespace

// A push takes the list away, so it logs "list-" and later "list+" again. A sheet leaves it in
// place, so only the sheet's own entries and the change of the flag are logged.
TEST_F(Navigation, ScreensComeAndGo) {
    EXPECT_EQ(model->taken(), "list+");
    EXPECT_TRUE(screen->shows("Tags"));
    screen->tap("rain");
    wait();
    EXPECT_EQ(model->taken(), "list- detail+");
    EXPECT_TRUE(screen->shows("Detail"));
    // Escape goes back from a pushed screen here, and closes the sheet further down.
    screen->press(UIKey::Code::escape);
    wait();
    EXPECT_EQ(model->taken(), "detail- list+");

    screen->tap("Create");
    wait();
    // What lies under a sheet is still there.
    EXPECT_EQ(model->taken(), "sheet+ changed");
    screen->tap("Close");
    wait();
    // Closing has set the flag back to false, which is a change too, so onChange runs a second
    // time. There is no "list+", since the list never left.
    EXPECT_EQ(model->taken(), "sheet- changed");
    EXPECT_FALSE(model->isCreating);
    screen->tap("Create");
    wait();
    screen->press(UIKey::Code::escape);
    wait();
    EXPECT_FALSE(model->isCreating);
}

// Rows are told apart by id, not by position. Tag 2 moves from second to first place and is
// renamed, and its open screen takes the new name while keeping its count.
TEST_F(Navigation, AnOpenScreenFollowsItsRow) {
    screen->tap("rain");
    wait();
    screen->tap("taps 0");
    model->tags = std::vector<Tag>{{2, "heavy rain"}, {3, "snow"}, {1, "wind"}};
    wait();
    EXPECT_TRUE(screen->shows("heavy rain"));
    EXPECT_TRUE(screen->shows("taps 1"));
    // Tag 2 is gone now. The open screen stays with the last tag it was given, and only going back
    // shows the list with its one remaining row.
    model->tags = std::vector<Tag>{{3, "snow"}};
    wait();
    EXPECT_TRUE(screen->shows("heavy rain"));
    screen->tap("Back");
    wait();
    EXPECT_TRUE(screen->shows("snow"));
}

// Setting the optional opens a screen, replacing its value changes the screen that is open, and
// emptying it goes back. Going back by hand empties the optional in turn.
TEST_F(Navigation, AValueOpensAScreen) {
    model->opened = Tag{7, "storm"};
    wait();
    EXPECT_TRUE(screen->shows("storm"));
    model->opened = Tag{7, "calm"};
    wait();
    EXPECT_TRUE(screen->shows("calm"));
    // A single "detail+" and no "detail-": the second value, with the same id 7, went into the
    // open screen instead of pushing another.
    EXPECT_EQ(model->taken(), "list+ list- detail+");
    screen->tap("Back");
    wait();
    EXPECT_FALSE(model->opened.get());
    model->opened = Tag{8, "hail"};
    wait();
    model->opened = std::nullopt;
    wait();
    EXPECT_TRUE(screen->shows("wind"));
}

// Two alerts and a confirmation dialog hang on the same view, each bound to its own optional. Only
// one can be shown at a time, so the others have to wait for their turn.
TEST(Dialogs, ComeOneAfterTheOther) {
    struct State : ObservableObject {
        Published<std::optional<QString>> error, notice;
        Published<std::optional<Tag>> deleted;
        QStringList log;
    };
    const auto state = make<State>();
    Screen screen(live([state] {
        return Text(u"floor"_s)
            .alert(u"Not saved"_s, state->error)
            .alert(u"Done"_s, state->notice)
            .confirmationDialog(u"Delete it?"_s, state->deleted, [state](const Tag& tag) {
                return Views{
                    Button("Delete", [state, tag] { state->log << "deleted " + tag.name; }, ButtonRole::destructive)};
            });
    }));
    // Both are set before the screen gets any time to run. The first alert is shown, and the
    // second follows only after OK has emptied error.
    state->error = QString("No connection.");
    state->notice = QString();
    screen.wait(0.6);
    EXPECT_TRUE(screen.shows("No connection."));
    EXPECT_FALSE(screen.shows("Done"));
    screen.tap("OK");
    screen.wait(1);
    EXPECT_FALSE(state->error.get());
    EXPECT_TRUE(screen.shows("Done"));
    // An alert can also be closed from code, by emptying its optional without a button being
    // tapped.
    state->notice = std::nullopt;
    screen.wait(1);
    EXPECT_FALSE(screen.shows("Done"));

    // Asks anew in each round, because either answer empties deleted. "Cancel" is not among the
    // buttons the view supplies; the dialog adds it by itself, and it must not run the action.
    const auto ask = [&](const char* answer) {
        state->deleted = Tag{1, "wind"};
        screen.wait(0.6);
        screen.tap(answer);
        screen.wait(0.6);
        EXPECT_FALSE(state->deleted.get());
    };
    ask("Cancel");
    EXPECT_TRUE(state->log.isEmpty());
    ask("Delete");
    EXPECT_EQ(state->log, QStringList("deleted wind"));
}

// Whatever covers the screen that has something to say, or closes meanwhile.
TEST(Dialogs, ReachAPersonWhereverThatIs) {
    // The two functions are filled in by the destination and the sheet while they are built, so
    // the test can close each from outside, even when something else lies above it.
    struct State : ObservableObject {
        Published<std::optional<QString>> error;
        Published<bool> hasDetail = false, hasSheet = false;
        std::function<void()> closeDetail, closeSheet;
    };
    const auto state = make<State>();
    Screen screen(NavigationStack(live([state] {
        return Text(u"floor"_s)
            .alert(u"Not loaded"_s, state->error)
            .navigationDestination(state->hasDetail,
                                   [state] {
                                       // env() has to be read here, during the build. Called
                                       // later, the stored dismiss still belongs to this screen,
                                       // whichever one is on top by then.
                                       state->closeDetail = [close = env().dismiss] { close(); };
                                       return NavigationLink(Text(u"detail"_s), [] { return Text(u"more"_s); });
                                   })
            .sheet(state->hasSheet, [state] {
                state->closeSheet = [close = env().dismiss] { close(); };
                return Text(u"sheet"_s);
            });
    })));
    // The alert belongs to the "floor" view, which is covered by something else in the first two
    // calls. The message must be seen all the same.
    const auto complain = [&](const char* text) {
        state->error = QString::fromUtf8(text);
        screen.wait(1);
        EXPECT_TRUE(screen.shows(text));
    };

    state->hasDetail = true;
    screen.wait(1);
    complain("covered by a screen");
    screen.tap("OK");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("detail"));
    // A screen closes itself, not the one that has come after it.
    screen.tap("detail");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("more"));
    // The screen with "more" lies above the one being closed. Both go, the floor is shown again
    // and hasDetail falls back to false.
    state->closeDetail();
    screen.wait(1);
    EXPECT_TRUE(screen.shows("floor"));
    EXPECT_FALSE(state->hasDetail);

    state->hasSheet = true;
    screen.wait(1);
    complain("above a sheet");
    // The sheet is closed from beneath the alert that stands above it. The flag falls, the sheet
    // goes, and the message must still be there to be answered.
    state->closeSheet();
    screen.wait(2);
    EXPECT_FALSE(state->hasSheet);
    EXPECT_FALSE(screen.shows("sheet"));
    EXPECT_TRUE(screen.shows("above a sheet"));
    screen.tap("OK");
    screen.wait(1);
    EXPECT_FALSE(state->error.get());

    // Said and taken back while screens still move.
    state->hasSheet = true;
    screen.wait(0.1);
    state->error = QString("never mind");
    screen.wait(0.05);
    // The message is withdrawn 0.05 after it was set, while the sheet is still rising. It must not
    // turn up late, and the next message must still get through, so nothing may be left waiting
    // for the one withdrawn.
    state->error = std::nullopt;
    screen.wait(1);
    EXPECT_FALSE(screen.shows("never mind"));
    complain("the next one");
}

// A sheet that has done its work says so, goes, and the screen below opens the next one: in this order.
TEST_F(Navigation, ASheetMakesWayForAScreen) {
    struct Upload {
        Ref<Model> model;
        // "sent" is logged before close() is called, so the log shows whether the sheet goes only
        // after its work is done.
        View body() const {
            return noted(Button("Send",
                                [model = model, close = env().dismiss] {
                                    model->log << u"sent"_s;
                                    close();
                                }),
                         model, "sheet");
        }
    };
    // Replaces the fixture's screen but keeps its model, so the log still holds entries from the
    // first screen. They are thrown away by taken() before the test begins.
    screen.emplace(NavigationStack(live([model = model] {
        return Text(u"floor"_s)
            .sheet(model->isCreating, [model] { return Upload{model}; })
            .onChange(model->isCreating,
                      [model] {
                          model->log << u"changed"_s;
                          // This handler runs on opening as well as on closing, so it must look at
                          // the flag. On opening it only logs; on closing it also sets opened,
                          // which gives "sent sheet- changed detail+".
                          if (!model->isCreating) model->opened = Tag{1, "job"};
                      })
            .navigationDestination(model->opened, [model](const Tag& tag) { return Detail{tag, model}; });
    })));
    model->taken();
    model->isCreating = true;
    wait();
    EXPECT_EQ(model->taken(), "sheet+ changed");
    screen->tap("Send");
    screen->wait(1.5);
    EXPECT_EQ(model->taken(), "sent sheet- changed detail+");
    EXPECT_TRUE(screen->shows("job"));
}

// A sheet lies on a sheet, and the upper one raises two alerts in turn. Neither alert may rebuild
// the field below so that the typed text is lost.
TEST(Dialogs, LeaveWhatWasTypedInTheSheetBelow) {
    struct State : ObservableObject {
        // hasSheet starts as true, so the first sheet rises without a tap.
        Published<bool> hasSheet = true, hasEditor = false;
        Published<QString> text;
        Published<std::optional<QString>> error, notice;
    };
    const auto state = make<State>();
    const auto editor = [state] {
        return VStack({TextField("Name", state->text), Button("Save",
                                                              [state] {
                                                                  // Both messages are set in one action. The loop
                                                                  // below answers them in the order in which the
                                                                  // alerts are attached.
                                                                  state->error = QString("No connection.");
                                                                  state->notice = QString("Nothing is lost.");
                                                              })})
            .alert(u"Not saved"_s, state->error)
            .alert(u"Later"_s, state->notice);
    };
    Screen screen(live([=] {
        return Text(u"floor"_s).sheet(state->hasSheet, [=] {
            return Button("Edit", [state] { state->hasEditor = true; }).sheet(state->hasEditor, editor);
        });
    }));
    screen.wait(1);
    screen.tap("Edit");
    screen.wait(1);
    screen.tap("Name");
    screen.type("wind");
    screen.tap("Save");
    for (const char* message : {"No connection.", "Nothing is lost."}) {
        screen.wait(1);
        EXPECT_TRUE(screen.shows(message));
        screen.tap("OK");
    }
    screen.wait(1);
    EXPECT_TRUE(screen.shows("wind"));
    // Escape closes the upper sheet only; the lower one with its "Edit" button remains.
    screen.press(UIKey::Code::escape);
    screen.wait(1);
    EXPECT_FALSE(state->hasEditor);
    EXPECT_TRUE(screen.shows("Edit"));
}

// A tab's content is built when it is first chosen: "other+" is missing from the log until the
// second tab is opened. Leaving a tab logs its disappearance but keeps its state, so the counter
// comes back with "taps 1".
TEST(Tabs, AreBuiltOnceAndKept) {
    struct State : ObservableObject {
        Published<int> tab = 0;
        QStringList log;
    };
    // Two states meet here: around is the test's and holds the log, while s is the counter's own
    // and holds the taps.
    struct Counter {
        Ref<State> around;
        struct State : ObservableObject {
            Published<int> taps = 0;
        };
        View body(const Ref<State>& s) const {
            return Button(Text(u"taps %1"_s.arg(s->taps.get())), [s] { s->taps = s->taps + 1; })
                .onAppear([around = around] { around->log << "counter+"; })
                .onDisappear([around = around] { around->log << "counter-"; });
        }
    };
    const auto state = make<State>();
    Screen screen(live([state] {
        return TabView(state->tab,
                       {{0, {"First", u"house"_s, [state] { return Counter{state}; }}},
                        {1, {"Second", u"gear"_s, [state] {
                                 return Text(u"other"_s).tabBarHidden().onAppear([state] { state->log << "other+"; });
                             }}}});
    }));
    screen.tap("taps 0");
    EXPECT_EQ(state->log.join(' '), "counter+");
    screen.tap("Second");
    screen.wait(0.1);
    EXPECT_EQ(state->log.join(' '), "counter+ counter- other+");
    EXPECT_FALSE(screen.shows("First"));
    // The second tab hides the bar, so there is no "First" to tap. The way back leads through the
    // bound value.
    state->tab = 0;
    screen.wait(0.1);
    EXPECT_TRUE(screen.shows("taps 1"));
    EXPECT_TRUE(screen.shows("Second"));
    screen.save("tabs");
}

// The link's font, colour and button style must stay on the link, while its tint reaches the
// screen it opens. The destination copies its environment into around while it is built, and the
// copy is compared with the defaults.
TEST(NavigationLinks, HandOnTheTintButNotTheirOwnLook) {
    std::optional<Environment> around;
    const auto next = [&around] {
        around = env();
        return Text("There");
    };
    const View link = NavigationLink("Go", next)
                          .font(Caption2)
                          .foreground(UIColor(1, 0, 0))
                          .buttonStyle(ButtonStyle::bordered)
                          .tint(UIColor(0, 1, 0));
    Screen screen{NavigationStack(link)};
    screen.tap("Go");
    // Stays empty if the destination was never built, so the test has to stop here before it reads
    // from it.
    ASSERT_TRUE(around);
    EXPECT_EQ(around->text, TextLook());
    EXPECT_EQ(around->foreground, Environment().foreground);
    EXPECT_EQ(around->button, ButtonLook());
    EXPECT_EQ(around->tint, UIColor(0, 1, 0));
}

// The pushed screen hides the tab bar and may use the whole height. Back in the list the bar is
// there again, and both the floating text and the last row must end above it.
TEST(Tabs, ScreensKeepClearOfTheirBar) {
    const auto text = [](const char* words) { return Text(QString::fromLatin1(words)); };
    const auto alone = [text] { return Spacer().safeAreaInset(Bottom, text("low")).tabBarHidden(); };
    const auto numbers = [text, alone] {
        const View rows = ForEach(40, [](int i) { return Text(QString::number(i)); });
        return NavigationStack(List({NavigationLink(text("on"), alone), rows}).safeAreaInset(Bottom, text("floats")));
    };
    Screen screen(TabView(0, [](int) {}, {{"First", u"house"_s, numbers}}));
    screen.tap("on");
    screen.wait(0.6);
    // 844 is the height of the test screen, so "low" reaches its bottom edge.
    EXPECT_NEAR(screen.place("low").maxY(), 844, 1);
    screen.press(UIKey::Code::escape);
    screen.wait(0.6);
    EXPECT_LT(screen.place("floats").maxY(), screen.place("First").minY());
    // Several flings, so that the list surely reaches its end. The rows run from 0 to 39, which
    // makes "39" the last.
    for (int i = 0; i < 4; ++i)
        screen.fling({195, 500}, {0, -400});
    screen.wait(2);
    EXPECT_LT(screen.place("39").maxY(), screen.place("floats").minY());
    screen.save("tabs-end");
}

// The markup is shown as "Read the rules first", and only "the rules" is a link. A tap 10 from the
// left edge lands on "Read" and does nothing; one at 80 lands in the link.
TEST(Texts, LinksCallTheirHandler) {
    QUrl opened;
    Screen screen(LinkedText(u"Read [the rules](vantile:rules) first"_s, [&](const QUrl& url) { opened = url; }));
    const Ref<UIView> text = screen.find("Read the rules first");
    // The text's bounds are in its own coordinates, while taps are given in those of the screen,
    // so they are converted first.
    const CGRect place = text->convertTo(nullptr, text->bounds());
    screen.tap({place.minX() + 10, place.midY()});
    EXPECT_TRUE(opened.isEmpty());
    screen.tap({place.minX() + 80, place.midY()});
    EXPECT_EQ(opened, QUrl("vantile:rules"));
}

TEST(ScreenBars, StandOnGlassOnNothingOrOnBlack) {
    // Builds a screen of its own for each background and samples one pixel within the bar. The
    // blue content ignores the safe area and so lies beneath the bar: a clear bar shows it pure, a
    // black one hides it, and glass gives neither colour.
    const auto corner = [](BarBackground background) {
        Screen screen(NavigationStack(
            View(UIColor(0, 0, 1)).ignoresSafeArea().navigationTitle("Photo").toolbarBackground(background)));
        return screen.picture(1).pixelColor(30, 25);
    };
    EXPECT_EQ(corner(BarBackground::clear), QColor(Qt::blue));
    EXPECT_EQ(corner(BarBackground::black), QColor(Qt::black));
    const QColor glass = corner(BarBackground::visible);
    EXPECT_NE(glass, QColor(Qt::blue));
    EXPECT_NE(glass, QColor(Qt::black));
}

// Text that looks like a link's markup must be shown and copied as it was written. The double tap
// starts a selection, then the two shortcuts select everything and copy it.
TEST(Texts, ThatCanBeMarkedAreCopied) {
    Screen screen(SelectableText(u"[a](b) = 12"_s));
    screen.doubleTap("[a](b) = 12");
    screen.shortcut('a');
    screen.shortcut('c');
    EXPECT_EQ(UIPasteboard::general().string(), u"[a](b) = 12"_s);
}
