/*
 * Tests how tables and collections are filled from plain lists and how closures answer for their
 * delegates. addSections and addElements bind the data and a closure that fills each cell;
 * updateWithHandler then adds closures for sizes, taps, highlights and swipes. The order matters,
 * since a new binding drops the closures added before. Rows are found on the simulated screen by
 * their text, and the tests compare what the closures have recorded.
 */
#include "OrvaneKit/ListBindings.h"
#include "platform/ui/UILabel.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

// Gives a cell of either kind a label that fills it. The base depends on the template argument, so
// its members are found only through this->.
template <class Base>
class Named : public Base {
public:
    Named() {
        label->pinToEdges();
        this->contentView()->addSubview(label);
    }
    const Ref<UILabel> label = make<UILabel>();
};
using Row = Named<UITableViewCell>;
using Tile = Named<UICollectionViewCell>;

const std::vector<QStringList> lists{{u"Ash"_s, u"Beech"_s}, {u"Cod"_s, u"Dace"_s, u"Eel"_s}};
// Built from the lists above, which therefore have to come first in this file.
const std::vector<std::vector<QString>> sections{{lists[0].begin(), lists[0].end()},
                                                 {lists[1].begin(), lists[1].end()}};

Ref<UITableView> addTable(ScreenDriver& screen) {
    const auto table = make<UITableView>(CGRect(0, 0, 390, 400));
    screen.window().addSubview(table);
    return table;
}

} // namespace

TEST(ListTest, aTableShowsSectionsWithTitles) {
    ScreenDriver screen;
    const auto table = addTable(screen);
    QStringList rows;
    // The first closure gets the element, its cell and its row within the section; the second gets
    // all elements of a section and its number.
    addSections<Row>(
        *table, sections,
        [&](const QString& name, Ref<Row>& cell, int row) {
            // One cell may stand in for another.
            if (name == QLatin1String("Eel")) cell = make<Row>();
            cell->label->setText(name);
            rows.append(name + QString::number(row));
        },
        [](const std::vector<QString>& names, int section) {
            return u"%1 of list %2"_s.arg(names.size()).arg(section);
        });
    screen.wait(0.1);
    EXPECT_EQ(screen.text(), u"2 of list 0\nAsh\nBeech\n3 of list 1\nCod\nDace\nEel"_s);
    // Each row has been asked for once, from top to bottom, and the numbers start again at 0 in
    // the second section.
    EXPECT_EQ(rows, QStringList({u"Ash0"_s, u"Beech1"_s, u"Cod0"_s, u"Dace1"_s, u"Eel2"_s}));
    screen.save("kit-table");
}

TEST(ListTest, closuresComeOnTopOfABindingAndGoWithTheNext) {
    ScreenDriver screen;
    const auto table = addTable(screen);
    const auto show = [](const QString& name, Ref<Row>& cell, int) { cell->label->setText(name); };
    addSections<Row>(*table, sections, show);

    std::optional<IndexPath> chosen;
    int steps = 0;
    updateWithHandler(*table, [&](TableViewDelegate& on) {
        // Five rows of 120 are higher than the table's 400 points, so there is something to
        // scroll.
        on.heightForRowAt = [](IndexPath) { return 120; };
        on.didSelectRowAt = [&](IndexPath row) { chosen = row; };
    });
    // The cast picks the closures of the scroll view instead of the table's. Both sets work side
    // by side, as the scroll and the tap below show.
    updateWithHandler(static_cast<UIScrollView&>(*table),
                      [&](ScrollViewDelegate& on) { on.didScroll = [&](UIScrollView&) { ++steps; }; });
    screen.drag("Beech", {0, -100});
    EXPECT_GT(steps, 0);
    screen.tap("Cod");
    // The item comes first, then the section: Cod is item 0 of section 1.
    EXPECT_EQ(chosen, IndexPath(0, 1));

    chosen = {};
    // Binding again removes the closures from above, so the tap on Ash no longer reaches chosen.
    addElements<Row>(*table, sections[0], show);
    screen.wait(0.1);
    EXPECT_EQ(screen.text(), u"Ash\nBeech"_s);
    screen.tap("Ash");
    EXPECT_FALSE(chosen);

    // Clearing through the scroll view takes the table's own binding along: no rows are left, and
    // neither delegate nor data source.
    clearClosureDelegates(static_cast<UIScrollView&>(*table));
    screen.wait(0.1);
    EXPECT_EQ(screen.text(), QString());
    EXPECT_TRUE(table->delegate.isGone() && table->dataSource.isGone());
}

TEST(ListTest, aCollectionFollowsItsLayoutWhereNoClosureAnswers) {
    ScreenDriver screen;
    const auto layout = make<UICollectionViewFlowLayout>();
    layout->setItemSize({80, 120});
    const auto collection = make<UICollectionView>(CGRect(0, 0, 390, 400), layout);
    screen.window().addSubview(collection);

    std::optional<IndexPath> chosen;
    addSections<Tile>(*collection, sections,
                      [](const QString& name, Ref<Tile>& cell, int) { cell->label->setText(name); });
    updateWithHandler(*collection,
                      [&](CollectionViewDelegate& on) { on.didSelectItemAt = [&](IndexPath item) { chosen = item; }; });
    screen.tap("Dace");
    EXPECT_EQ(chosen, IndexPath(1, 1));
    // No closure gives a size yet, so the layout's item size counts.
    EXPECT_EQ(collection->cellForItem(IndexPath(0, 0))->frame().size, CGSize(80, 120));

    updateWithHandler(*collection, [&](CollectionViewDelegate& on) {
        on.sizeForItemAt = [](IndexPath item) { return CGSize(50, 50 + 10 * item.item); };
        on.insetForSectionAt = [](int section) { return UIEdgeInsets(20 * section, 7, 0, 7); };
    });
    screen.wait(0.1);
    // Ash is 50 high and Beech beside it 60, so the line is 60 high and Ash is centred in it, 5
    // points down. The 7 is the left inset; the top inset of section 0 is 20 * 0.
    EXPECT_EQ(collection->cellForItem(IndexPath(0, 0))->frame(), CGRect(7, 5, 50, 50));
    EXPECT_EQ(collection->cellForItem(IndexPath(2, 1))->frame().size, CGSize(50, 70));
}

TEST(ListTest, aTableAsksBeforeARowIsChosen) {
    ScreenDriver screen;
    const auto table = addTable(screen);
    addElements<Row>(*table, sections[1], [](const QString& name, Ref<Row>& cell, int) { cell->label->setText(name); });
    QStringList said;
    // Makes a closure that logs a word and the row. It copies what, a parameter that is gone by
    // the time the closure runs, but refers to said, which lives as long as the test.
    const auto say = [&](const char* what) {
        return [&said, what](IndexPath row) { said.append(u"%1 %2"_s.arg(QLatin1String(what)).arg(row.item)); };
    };
    updateWithHandler(*table, [&](TableViewDelegate& on) {
        on.shouldHighlightRowAt = [](IndexPath row) { return row.item != 0; };
        on.didHighlightRowAt = say("lights");
        on.didUnhighlightRowAt = say("darkens");
        // Row 1 passes the choice on to row 2. For the other rows there is no answer, which does
        // not refuse the choice.
        on.willSelectRowAt = [](IndexPath row) { return row.item == 1 ? std::optional(IndexPath(2)) : std::nullopt; };
        on.didSelectRowAt = say("selects");
    });
    screen.tap("Cod");
    // Cod may not light up, so it is not chosen either, and nothing is logged.
    EXPECT_EQ(said, QStringList());
    screen.hold("Dace", 0.3);
    // Lighting up concerns the touched row 1, the choice the row given in its place. The exchange
    // empties the log for the next part.
    EXPECT_EQ(std::exchange(said, {}).join(u' '), "lights 1 darkens 1 selects 2");
    screen.hold("Eel", 0.3);
    EXPECT_EQ(said.join(u' '), "lights 2 darkens 2 selects 2") << "no answer stands for the row itself";
}

TEST(ListTest, aSwipeOverARowUncoversWhatCanBeDone) {
    ScreenDriver screen;
    const auto table = addTable(screen);
    addElements<Row>(*table, sections[1], [](const QString& name, Ref<Row>& cell, int) { cell->label->setText(name); });
    int deleted = -1, renamed = -1;
    updateWithHandler(*table, [&](TableViewDelegate& on) {
        on.canEditRowAt = [](IndexPath row) { return row.item != 0; };
        on.commit = [&](UITableViewCell::EditingStyle, IndexPath row) { deleted = row.item; };
    });
    screen.drag("Cod", {-70, 0});
    screen.wait(0.5);
    // Row 0 may not be edited, so the same swipe uncovers nothing.
    EXPECT_FALSE(screen.shows(u"Delete"_s));
    screen.drag("Dace", {-70, 0});
    screen.wait(0.5);
    // With only commit set, a row that can be edited offers Delete.
    screen.tap("Delete");
    EXPECT_EQ(deleted, 1);

    updateWithHandler(*table, [&](TableViewDelegate& on) {
        on.editActionsForRowAt = [&](IndexPath row) {
            // The handler runs long after this closure has returned, so it needs its own copy of
            // row.
            return std::vector<UISwipeAction>{{.title = u"Rename"_s, .handler = [&, row] { renamed = row.item; }}};
        };
    });
    screen.wait(0.5);
    screen.drag("Eel", {-70, 0});
    screen.wait(0.5);
    screen.tap("Rename");
    EXPECT_EQ(renamed, 2);
}

TEST(ListTest, aCollectionAsksBeforeItChangesItsSelection) {
    ScreenDriver screen;
    const auto collection = make<UICollectionView>(CGRect(0, 0, 390, 400), make<UICollectionViewFlowLayout>());
    // With several choices allowed, a tap on a chosen item asks to end that choice.
    collection->allowsMultipleSelection = true;
    screen.window().addSubview(collection);
    addElements<Tile>(*collection, sections[1],
                      [](const QString& name, Ref<Tile>& cell, int) { cell->label->setText(name); });
    bool mayLight = true, mayEnd = false;
    int lights = 0;
    updateWithHandler(*collection, [&](CollectionViewDelegate& on) {
        on.shouldHighlightItemAt = [&](IndexPath) { return mayLight; };
        on.didHighlightItemAt = [&](IndexPath) { ++lights; };
        on.didUnhighlightItemAt = [&](IndexPath) { --lights; };
        on.shouldSelectItemAt = [](IndexPath item) { return item.item > 0; };
        on.shouldDeselectItemAt = [&](IndexPath) { return mayEnd; };
    });
    const auto selected = [&] { return collection->indexPathsForSelectedItems(); };
    screen.touchDown("Cod");
    // An item lights up only after the finger has rested on it for a moment.
    screen.wait(0.3);
    EXPECT_EQ(lights, 1);
    screen.touchUp();
    EXPECT_EQ(lights, 0);
    // Cod may light up but not be chosen: these are two separate questions.
    EXPECT_TRUE(selected().empty());
    screen.tap("Dace");
    screen.tap("Dace");
    // The second tap wanted to end the choice, but mayEnd is still false, so Dace stays.
    EXPECT_EQ(selected(), std::set{IndexPath(1)});
    mayEnd = true;
    screen.tap("Dace");
    EXPECT_TRUE(selected().empty());
    // Item 2 could be chosen by its number, but what may not light up is not chosen.
    mayLight = false;
    screen.tap("Eel");
    EXPECT_TRUE(selected().empty());
}
