/*
 * Checks that lazy stacks, grids and lists build just what is near the visible part, and that what
 * the user sees stays put while lengths are still estimates, rows change or the screen is resized.
 * The first tests share a Model, whose rows and scroll proxy drive the list from outside, and a
 * Log, into which the rows report when they are built, appear and disappear. Tests of whole list
 * rows follow: tapping, reuse, deleting and moving. Changes and gestures are mostly followed by a
 * wait, so that the layout or an animation can settle before anything is measured.
 */
#include "platform/declarative/parts.h"
#include "tests/declarative/Screen.h"

#include <set>

using namespace Qt::StringLiterals;

namespace {

// The id is what a row is known by when the vector changes; its index may shift.
struct Row {
    int id;
    double height;
};

// Heights run 30, 40, 50, 60, 70 and start over, so five rows take 250 and one takes 50 on
// average. They differ on purpose: the length of rows not yet built cannot be told from a single
// one. Passing another first gives ids that do not collide with rows already there.
std::vector<Row> rows(int count, int first = 0) {
    std::vector<Row> all;
    for (int i = first; i < first + count; ++i)
        all.push_back({i, 30.0 + i % 5 * 10});
    return all;
}

View box(const QString& name) {
    return View(UIColor::gray(0.2)).accessibilityLabel(name);
}

// Assigning to rows rebuilds the list made by list(), while scroll moves it without touching the
// data.
struct Model : ObservableObject {
    Published<std::vector<Row>> rows;
    ScrollProxy scroll;
};

// Tells which rows are in sight, and how many were ever built.
struct Log {
    std::set<int> inSight;
    // Keeps repeats, unlike the set, so a row that appears twice can be noticed.
    std::vector<int> appearances;
    int built = 0;
};

// The callbacks hold the log by reference, so it has to outlive the screen; the tests declare it
// first. The model is read within live(), which makes the list follow later changes to it.
View list(const Ref<Model>& model, Log& log) {
    return live([model, &log] {
        return ScrollView(LazyVStack(0, {ForEach(model->rows.get(),
                                                 [&log](const Row& row) {
                                                     // Counts calls of the builder, also for rows that
                                                     // are built ahead and do not come into sight.
                                                     ++log.built;
                                                     return box(u"row %1"_s.arg(row.id))
                                                         .frame({}, row.height)
                                                         .onAppear([&log, id = row.id] {
                                                             log.inSight.insert(id);
                                                             log.appearances.push_back(id);
                                                         })
                                                         .onDisappear([&log, id = row.id] { log.inSight.erase(id); });
                                                 })}))
            .scrollProxy(model->scroll);
    });
}

} // namespace

TEST(Lazy, TenThousandRowsBuildFewAndTellOfEachOnce) {
    const auto model = make<Model>();
    Log log;
    model->rows = rows(10000);
    Screen screen(list(model, log));
    // About 17 rows of 50 fill the height of 844, which leaves room for some built ahead. Row 40
    // begins at 8 × 250 = 2000, far below the edge.
    EXPECT_LT(log.built, 60);
    EXPECT_TRUE(log.inSight.count(0));
    EXPECT_FALSE(log.inSight.count(40));

    model->scroll.scrollTo(9000);
    screen.wait(0.1);
    // The count goes on from the start, so the jump over thousands of rows may add only the few
    // around its target.
    EXPECT_LT(log.built, 180);
    EXPECT_EQ(screen.place("row 9000").minY(), 0);
    EXPECT_FALSE(log.inSight.count(0));
    EXPECT_TRUE(log.inSight.count(9001));
    EXPECT_EQ(std::count(log.appearances.begin(), log.appearances.end(), 9000), 1);

    model->scroll.scrollTo(9999);
    screen.wait(0.1);
    // Nothing follows the last row, so it cannot reach the top and ends at the lower edge instead.
    EXPECT_EQ(screen.place("row 9999").maxY(), 844);
    // There is no such row; the request must not keep the next one from arriving at the middle,
    // 844 / 2 = 422.
    model->scroll.scrollTo(12000);
    model->scroll.scrollTo(5000, Center, true);
    screen.wait(1);
    EXPECT_NEAR(screen.place("row 5000").midY(), 422, 1);
}

// Four rows of 211 fill 844 exactly, so rows 0 to 3 are in sight, and half a screen more makes
// six.
TEST(Lazy, HighRowsAreNotBuiltBeforeTheyAreNear) {
    const auto model = make<Model>();
    Log log;
    for (int i = 0; i < 100; ++i)
        model->rows.modify([i](std::vector<Row>& all) { all.push_back({i, 211}); });
    Screen screen(list(model, log));
    EXPECT_TRUE(log.inSight.count(3));
    EXPECT_LE(log.built, 6) << "a screen and a half";
}

TEST(Lazy, WhatIsSeenStaysWhereItIs) {
    const auto model = make<Model>();
    Log log;
    model->rows = rows(2000);
    Screen screen(list(model, log));
    model->scroll.scrollTo(1000);
    screen.wait(0.1);
    // Lengths above were only guessed until now.
    for (int i = 0; i < 30; ++i) {
        const double before = screen.place("row 1000").minY();
        // Scrolls back by 10, which moves the content down by as much. Thirty steps uncover about
        // 300 points of rows that were jumped over; when their real heights replace the guesses,
        // the difference must not show as a jump.
        screen.wheel({195, 400}, {0, -10});
        screen.wait(0.2);
        if (before > 600) break;
        EXPECT_NEAR(screen.place("row 1000").minY(), before + 10, 0.6) << i;
    }
    // New rows before it do not push it away.
    const double before = screen.place("row 1000").minY();
    // Their ids start at 5000, clear of the 2000 there already, so row 1000 can still be
    // recognised although its index grows by 50.
    std::vector<Row> more = rows(50, 5000);
    more.insert(more.end(), model->rows.get().begin(), model->rows.get().end());
    model->rows = more;
    screen.wait(0.1);
    EXPECT_NEAR(screen.place("row 1000").minY(), before, 0.6);
}

// The detail belongs to the row's id, not its index. Row 3 starts at 30 + 3 × 10 = 60 high; each
// round moves it to the very end with a new height, and the open screen has to show that height.
TEST(Lazy, AnOpenScreenFollowsItsRowAnywhere) {
    const auto model = make<Model>();
    model->rows = rows(500);
    Screen screen(NavigationStack(live([model] {
        const auto link = [](const Row& row) {
            return NavigationLink(Text(u"row %1"_s.arg(row.id)),
                                  [row] { return Text(u"height %1"_s.arg(row.height)); });
        };
        return List({Section("", {PagedRows(model->rows.get(), {.loadMore = [] {}}, link)})});
    })));
    screen.tap("row 3");
    screen.wait(1);
    EXPECT_TRUE(screen.shows("height 60"));
    for (const double height : {70, 80}) {
        // Far from where anything is built, and where the next page is asked for.
        std::vector<Row> sorted = rows(500);
        sorted.erase(sorted.begin() + 3);
        sorted.push_back({3, height});
        model->rows = sorted;
        screen.wait(0.1);
        EXPECT_TRUE(screen.shows(u"height %1"_s.arg(height)));
    }
}

TEST(Lazy, AStripIsAsHighAsItsHighestEntryAndHasTheOthersInTheMiddle) {
    Screen screen(VStack(
        0, {ScrollView(Axis::horizontal, LazyHStack(0, {box("low").frame(100, 40), box("high").frame(100, 200)})),
            Spacer()}));
    EXPECT_EQ(screen.place("high").height(), 200);
    EXPECT_EQ(screen.place("low").midY(), screen.place("high").midY());
}

// Only the height of the strip changes, and the cards, 150 wide, take it over. Card 40 has to stay
// in the middle, at 390 / 2 = 195.
TEST(Lazy, ARowKeepsItsPlaceWhenItGetsAnotherHeight) {
    const auto model = make<Model>();
    model->rows = rows(60);
    const auto card = [](const Row& row) { return box(u"card %1"_s.arg(row.id)).frame(150); };
    Screen screen(
        ScrollView(Axis::horizontal, LazyHStack(0, {ForEach(model->rows.get(), card)})).scrollProxy(model->scroll));
    model->scroll.scrollTo(40, Center);
    screen.wait(1);
    const double before = screen.place("card 40").midX();
    EXPECT_NEAR(before, 195, 1);
    for (const double height : {500.0, 700.0, 844.0}) {
        screen.resize({390, height});
        EXPECT_NEAR(screen.place("card 40").midX(), before, 1) << height;
    }
}

// Three columns of at least 100 need 320 with their gaps, four would need 430. So each is (390 -
// 20) / 3 wide. Rows begin every 50 + 10 = 60: entry 6 stands alone in the third at 120, and the
// entry spanning three columns has no room beside it and goes to 180.
TEST(Lazy, AGridHasAsManyColumnsAsFit) {
    Screen screen(ScrollView(LazyVGrid({GridItem::adaptive(100)}, 10,
                                       {ForEach(7, [](int i) { return box(QString::number(i)).frame({}, 50); }),
                                        box(u"more"_s).frame({}, 50).gridCellColumns(3)})));
    EXPECT_EQ(screen.place("0"), CGRect(0, 0, 370 / 3.0, 50));
    EXPECT_NEAR(screen.place("5").maxX(), 390, 0.01);
    EXPECT_EQ(screen.place("6").minY(), 120);
    EXPECT_EQ(screen.place("more").minY(), 180);
    EXPECT_NEAR(screen.place("more").midX(), 195, 1);
    // There and back.
    screen.resize({300, 844});
    // At 300 only two columns fit, each (300 - 10) / 2 = 145 wide.
    EXPECT_EQ(screen.place("0"), CGRect(0, 0, 145, 50));
    screen.resize({390, 844});
    EXPECT_EQ(screen.place("0"), CGRect(0, 0, 370 / 3.0, 50));
    EXPECT_EQ(screen.place("more").minY(), 180);
}

// A section is 40 + 20 × 50 = 1040 high, so the second title starts there. After 500 + 520 = 1020
// it stands at 20 and has pushed the first, 40 high, up to -20. Another 100 would carry it past
// the top, where it is held at 0.
TEST(Lazy, TheTitleOfASectionStays) {
    const auto section = [](const char* name, int first) {
        return Section(box(QString::fromUtf8(name)).frame({}, 40), {ForEach(rows(20, first), [](const Row& row) {
                           return box(QString::number(row.id)).frame({}, 50);
                       })});
    };
    Screen screen(ScrollView(LazyVStackWithPinnedHeaders(0, {section("fruit", 0), section("stone", 100)})));
    screen.wheel({195, 400}, {0, 500});
    screen.wait(0.3);
    EXPECT_EQ(screen.place("fruit").minY(), 0);
    // The next one pushes it out.
    screen.wheel({195, 400}, {0, 520});
    screen.wait(0.3);
    EXPECT_EQ(screen.place("stone").minY(), 20);
    EXPECT_EQ(screen.place("fruit").minY(), -20);
    screen.wheel({195, 400}, {0, 100});
    screen.wait(0.3);
    EXPECT_EQ(screen.place("stone").minY(), 0);
}

TEST(Lazy, TheTitleInSightKeepsItsState) {
    struct Title {
        // A pointer, so that copies of the title all count in the test's own variable.
        int* made;
        struct State : ObservableObject {
            // Runs once for each state created; a title built anew while scrolling would raise the
            // count above one.
            explicit State(const Title& title) { ++*title.made; }
        };
        View body(const Ref<State>&) const { return box(u"title"_s).frame({}, 40); }
    };
    int made = 0;
    const View rows = ForEach(200, [](int i) { return box(QString::number(i)).frame({}, 50); });
    Screen screen(ScrollView(LazyVStackWithPinnedHeaders(0, {Section(Title{&made}, {rows})})));
    for (int i = 0; i < 5; ++i) {
        screen.wheel({195, 400}, {0, 1500});
        screen.wait(0.3);
    }
    EXPECT_EQ(screen.place("title").minY(), 0);
    EXPECT_FALSE(screen.shows("0"));
    EXPECT_EQ(made, 1);
}

// The button is only as wide as its word, yet the whole row answers for it. A press that is let go
// outside the row does not count.
TEST(Rows, AreTappedAnywhereForTheirOnlyButton) {
    int taps = 0;
    const auto tap = [&taps] { ++taps; };
    Screen screen(List({Section("", {Button(Text(u"short"_s), tap), Text(u"below"_s)})}));
    const CGRect word = screen.place("short");
    // On the word, far beside it, and just within the row.
    for (const CGPoint& place :
         {CGPoint{word.midX(), word.midY()}, CGPoint{350, word.midY()}, CGPoint{200, word.midY() + 20}})
        screen.tap(place);
    EXPECT_EQ(taps, 3);
    screen.drag({300, word.midY()}, {0, 200});
    EXPECT_EQ(taps, 3) << "it was let go elsewhere";
}

// A row that held a button is compared with one that held the text from the start; place and
// picture must both agree, so no inset or separator of the button may remain.
TEST(Rows, KeepNothingOfWhatStoodThereBefore) {
    struct State : ObservableObject {
        Published<bool> isSaved = false;
    };
    const auto state = make<State>();
    Screen screen(live([state] {
        return List({Section(
            "", {state->isSaved ? Text(u"saved"_s) : FilledButton(u"save"_s, [state] { state->isSaved = true; }),
                 Text(u"below"_s)})});
    }));
    screen.tap("save");
    Screen fresh(List({Section("", {Text(u"saved"_s), Text(u"below"_s)})}));
    EXPECT_EQ(screen.place("saved"), fresh.place("saved"));
    EXPECT_EQ(screen.picture(), fresh.picture()) << "the line between them, too";
}

TEST(Rows, AreDeletedBySwipeAndMenuAndCarriedByTheirGrip) {
    struct State : ObservableObject {
        Published<std::vector<int>> numbers = std::vector{1, 2, 3, 4};

        void remove(int number) {
            numbers.modify([&](std::vector<int>& all) { std::erase(all, number); });
        }
        // Swaps the number with the one way places further; it must be in the vector, and so must
        // the place it goes to.
        void move(int number, int way) {
            numbers.modify([&](std::vector<int>& all) {
                const auto place = std::find(all.begin(), all.end(), number);
                std::iter_swap(place, place + way);
            });
        }
    };
    const auto state = make<State>();
    Screen screen(live([state] {
        return List({Section("", {ForEach(
                                     state->numbers.get(), [](int number) { return number; },
                                     [state](int number) {
                                         return HStack({Text(u"row %1"_s.arg(number)), Spacer(),
                                                        Grip([state, number](int way) {
                                                            state->move(number, way);
                                                        }).accessibilityLabel(u"grip %1"_s.arg(number))})
                                             .onDelete([state, number] { state->remove(number); });
                                     })})});
    }));
    // Swiping across most of the width of 390 deletes at once, with no button to tap afterwards.
    screen.drag("row 2", {-330, 0});
    screen.wait(0.6);
    EXPECT_EQ(state->numbers.get(), (std::vector{1, 3, 4}));
    screen.openMenu("row 4");
    screen.wait(0.4);
    screen.tap("Delete");
    screen.wait(0.6);
    EXPECT_EQ(state->numbers.get(), (std::vector{1, 3}));
    state->numbers = std::vector{1, 2, 3, 4};
    screen.wait(0.3);
    screen.drag("grip 1", {0, 140});
    screen.wait(0.6);
    // The grip reports single steps: 1 changes places with 2, then with 3. One swap over two
    // places would have given 3, 2, 1, 4.
    EXPECT_EQ(state->numbers.get(), (std::vector{2, 3, 1, 4}));
}
