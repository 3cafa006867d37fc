/*
 * Checks how views, their state and the objects they read work together, by building small views
 * on a Screen, changing a model and looking at the text shown. A change made to a model reaches
 * the screen at the next wait, so the changes come first, then the wait, then the check. Log
 * writes down births, handlers and tasks in the order they happen, which lets a test check both
 * what ran and what did not.
 */
#include "platform/ui/UIAccessibility.h"
#include "platform/ui/UIView.h"
#include "tests/declarative/Screen.h"

using namespace Qt::StringLiterals;

namespace {

struct Model : ObservableObject {
    Published<QString> title = u"one"_s;
    Published<int> count = 0;
    Published<std::vector<QString>> names;
    // No Published: announced by hand.
    int plain = 0;
};

// Copies share one list through the pointer, so closures and views can hold a Log by value and
// still write to the same place. take empties the list, so a check sees just the lines since the
// last one.
struct Log {
    void operator()(const QString& line) const { lines->append(line); }
    QString take() const { return std::exchange(*lines, {}).join(' '); }
    std::shared_ptr<QStringList> lines = std::make_shared<QStringList>();
};

// Counts its own taps, and its births.
struct Counter {
    QString name;
    Log log;

    struct State : ObservableObject {
        // Runs when the state is made, not when the body is built again, so the log tells a kept
        // counter from a new one.
        explicit State(const Counter& counter) { Log(counter.log)("new:" + counter.name); }
        Published<int> taps = 0;
    };
    View body(const Ref<State>& state) const {
        return Text(u"%1 %2"_s.arg(name).arg(state->taps.get())).onTapGesture([state] {
            state->taps = state->taps + 1;
        });
    }
};

TEST(State, aBodyFollowsWhatItReads) {
    const auto model = make<Model>();
    int builds = 0;
    struct Titled {
        Ref<Model> model;
        int* builds;
        View body() const {
            ++*builds;
            return Text(model->title);
        }
    };
    Screen screen(Titled{model, &builds});
    EXPECT_TRUE(screen.shows("one"));
    builds = 0;
    model->title = u"two"_s;
    model->title = u"three"_s;
    model->count = 5;
    screen.wait(0);
    EXPECT_TRUE(screen.shows("three"));
    EXPECT_EQ(builds, 1);
}

TEST(State, screensHearWhatTheDesktopWasTold) {
    struct Wall {
        View body() const { return Text(QString::fromLatin1(env().reduceMotion ? "stands" : "moves")); }
    };
    Screen screen{Wall()};
    EXPECT_TRUE(screen.shows("moves"));
    UIAccessibility::setReduceMotionEnabled(true);
    screen.wait(0);
    EXPECT_TRUE(screen.shows("stands"));
    Screen later{Wall()};
    EXPECT_TRUE(later.shows("stands"));
    // The setting outlives the screens, so it is put back for the tests that follow.
    UIAccessibility::setReduceMotionEnabled(false);
}

TEST(State, anObjectMayAnnounceByHand) {
    const auto model = make<Model>();
    struct Plain {
        Ref<Model> model;
        View body() const {
            // Reading plain tells no one, so the body has to say which object it follows. The send
            // below may come before the change, as the body is built only at the wait.
            observe(*model);
            return Text(QString::number(model->plain));
        }
    };
    Screen screen(Plain{model});
    model->objectWillChange.send();
    model->plain = 7;
    screen.wait(0);
    EXPECT_TRUE(screen.shows("7"));
}

TEST(State, staysWithItsPlaceAndGoesWithIt) {
    const auto model = make<Model>();
    model->names = std::vector<QString>{"a", "b", "b"};
    Log log;
    struct Names {
        Ref<Model> model;
        Log log;
        View body() const {
            return VStack({
                when(model->count > 0, [] { return Text(u"above"_s); }),
                ForEach(model->names.get(), std::identity(),
                        [log = log](const QString& name) { return Counter{name, log}; }),
                View(Counter{model->title, log}).id(model->title.get()),
            });
        }
    };
    Screen screen(Names{model, log});
    EXPECT_EQ(log.take(), "new:a new:b new:b new:one");
    screen.tap("a 0");
    screen.tap("a 1");
    screen.tap("one 0");
    EXPECT_TRUE(screen.shows("a 2") && screen.shows("one 1"));

    // A row appears above, one b goes, c comes and a moves to the end. Just c is new; a keeps its
    // 2 taps because ForEach goes by name, not by position.
    model->count = 1;
    model->names = std::vector<QString>{"b", "c", "a"};
    screen.wait(0);
    EXPECT_TRUE(screen.shows("above") && screen.shows("a 2") && screen.shows("one 1"));
    EXPECT_EQ(log.take(), "new:c");
    EXPECT_LT(screen.place("b 0").minY(), screen.place("a 2").minY());

    // The title is also the id, so a new title means a new counter, starting from 0 instead of
    // keeping the 1 tap.
    model->title = u"two"_s;
    screen.wait(0);
    EXPECT_TRUE(screen.shows("two 0"));
    EXPECT_EQ(log.take(), "new:two");
}

TEST(State, handlersRunOnceTheScreenShowsTheChange) {
    const auto model = make<Model>();
    Log log;
    struct Watching {
        Ref<Model> model;
        Log log;
        View body() const {
            return VStack({when(model->count < 3,
                                [&] {
                                    return Text(u"part"_s)
                                        .onAppear([log = log] { log("appear"); })
                                        .onDisappear([log = log] { log("disappear"); });
                                })})
                .onChange(model->count, [log = log, model = model] { log("count:" + model->title); })
                .onChange(model->title, [log = log] { log("title"); });
        }
    };
    Screen screen(Watching{model, log});
    EXPECT_EQ(log.take(), "appear");
    // Back at 0 before the wait, so nothing has changed when the screen looks and no handler runs.
    model->count = 1;
    model->count = 0;
    screen.wait(0);
    EXPECT_EQ(log.take(), "");
    // The handler for count logs the title "new", though title is set after count: both changes
    // are in place before handlers run.
    model->count = 3;
    model->title = u"new"_s;
    screen.wait(0);
    EXPECT_EQ(log.take(), "disappear count:new title");
}

// Both parameters are values, as the coroutine goes on after its caller's variables are gone. The
// sleep returns early when cancelled instead of throwing, so the code has to ask which it was.
Task<> work(Log log, QString name) {
    log("start:" + name);
    co_await Task<>::sleepQuietly(1);
    log((Task<>::isCancelled() ? "cancelled:" : "end:") + name);
}

TEST(State, tasksEndWithTheirPlace) {
    const auto model = make<Model>();
    Log log;
    struct Working {
        Ref<Model> model;
        Log log;
        View body() const {
            return when(model->count == 0, [&] {
                return Text(u"part"_s).task(model->title,
                                            [log = log, title = model->title.get()] { return work(log, title); });
            });
        }
    };
    Screen screen(Working{model, log});
    screen.wait(0);
    EXPECT_EQ(log.take(), "start:one");
    model->title = u"two"_s;
    screen.wait(0.1);
    EXPECT_EQ(log.take(), "cancelled:one start:two");
    screen.wait(1);
    EXPECT_EQ(log.take(), "end:two");
    model->title = u"three"_s;
    screen.wait(0.1);
    model->count = 1;
    screen.wait(0.1);
    EXPECT_EQ(log.take(), "start:three cancelled:three");
}

TEST(State, aBindingReachesIntoAList) {
    struct Item {
        int id;
        QString name;
    };
    struct Items : ObservableObject {
        Published<std::vector<Item>> all = std::vector<Item>{{1, "a"}, {2, "b"}};
    };
    const auto items = make<Items>();
    // Finds the item by id 2 at each use, with the last argument as the answer when there is none.
    // After the swap a write therefore lands on the front item, and after the removal it is
    // dropped.
    const Binding<Item> second = Binding(items->all).element(2, Item{0, "gone"});
    const Binding<QString> name = second[&Item::name];
    items->all = std::vector<Item>{{2, "b"}, {1, "a"}};
    name.set(u"new"_s);
    EXPECT_EQ(items->all->front().name, "new");
    EXPECT_EQ(items->all->back().name, "a");
    items->all = std::vector<Item>{{1, "a"}};
    name.set(u"late"_s);
    EXPECT_EQ(name.get(), "gone");
    EXPECT_EQ(items->all->size(), 1u);
}

TEST(State, whatIsAroundReachesAllWithin) {
    static const EnvironmentKey<QString> greeting;
    struct Greeting {
        View body() const { return Text(env()[greeting] ? *env()[greeting] : u"none"_s); }
    };
    Screen screen(VStack({Greeting(), VStack({Greeting()}).environment(greeting, u"hello"_s)}));
    EXPECT_EQ(screen.text(), "none\nhello");
}

TEST(State, aScreenLeavesNothingBehind) {
    // Held by the view, its closures and its state.
    std::weak_ptr<QStringList> lines;
    {
        const Log log;
        lines = log.lines;
        Screen screen(Counter{"a", log});
        screen.tap("a 0");
    }
    // The tap handler holds the state and the view holds the handler. If these formed a ring, the
    // lines would still be alive here.
    EXPECT_TRUE(lines.expired());
}

} // namespace
