/*
 * Tests a table of cities through what a finger, a mouse or a key can do to it, and a plain table
 * through its row heights. The fixture puts a CityTable in the window. Its first section holds
 * lists, and the following ones hold cities by letter. A test acts on the screen, waits for the
 * animation, then compares three things: the data in the sections, the log of calls from said(),
 * and where labels stand in the window.
 */
#include "OrvaneKit/TableViewDelegate.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UIPasteboard.h"
#include "tests/kit/CityTable.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;

namespace {

class RowsTest : public testing::Test {
protected:
    RowsTest() {
        screen.window().addSubview(table);
        screen.wait(0.1);
    }
    CGPoint placeOf(const char* city, double x) {
        const auto label = screen.find(QString::fromUtf8(city));
        // The height is that of the middle of the city's label, while x is free, so a test can
        // touch what stands beside the text in the same row.
        return {x, label->convertTo(nullptr, CGPoint{0, label->bounds().midY()}).y};
    }
    // Names as the data has them, whatever the screen shows.
    QStringList cities(int section) {
        QStringList names;
        for (const City& each : table->sections[std::size_t(section)].cities)
            names.append(each.name);
        return names;
    }

    ScreenDriver screen;
    const Ref<CityTable> table = make<CityTable>(CGRect(0, 0, 390, 844));
};

} // namespace

TEST_F(RowsTest, whatStandsBesideARowAnswers) {
    screen.save("kit-rows");
    const auto left = [&](const char* city) {
        return screen.find(QString::fromUtf8(city))->convertTo(nullptr, CGPoint()).x;
    };
    // Each level of indentation is worth 20 points: Europe lies one level deep, The north two.
    EXPECT_EQ(left("Europe") - left("All cities"), 20);
    EXPECT_EQ(left("The north") - left("All cities"), 40);
    screen.tap(placeOf("Accra", 346));
    // The button at the right end answers without choosing the row. Reading the log also empties
    // it, so each check sees only what came after the last one.
    EXPECT_EQ(table->said(), "info:Accra");
    screen.tap("Accra");
    EXPECT_EQ(table->said(), "select:Accra");
    screen.openMenu("Athens");
    screen.tap("Copy");
    screen.wait(0.5);
    EXPECT_EQ(UIPasteboard::general().string(), "Athens");
}

TEST_F(RowsTest, bothWaysOfASwipeUncoverSomething) {
    screen.drag("Accra", {90, 0});
    screen.wait(0.5);
    screen.save("kit-rows-swiped-right");
    screen.tap("Seen");
    screen.wait(0.5);
    // Accra is the second city of section 1, after Aarhus.
    EXPECT_TRUE(table->sections[1].cities[1].isSeen);
    EXPECT_EQ(table->said(), "open:Accra close:Accra");

    screen.drag("Accra", {-90, 0});
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows(u"Not yet"_s));
    screen.save("kit-rows-swiped-left");
    screen.tap("Remove");
    screen.wait(0.8);
    EXPECT_EQ(cities(1), QStringList({"Aarhus", "Athens"}));
    // A removed row reports no close, since it is gone before it could shut.
    EXPECT_EQ(table->said(), "open:Accra gone");
    EXPECT_FALSE(screen.shows(u"Remove"_s));

    // Europe offers nothing on either side, so neither swipe may open it.
    screen.drag("Europe", {90, 0});
    screen.drag("Europe", {-90, 0});
    EXPECT_FALSE(table->said().contains(u"open"_s));
}

TEST_F(RowsTest, editingPutsMarksAndHandlesBesideTheRows) {
    const double before = placeOf("Accra", 0).y;
    table->setEditing(true, true);
    screen.wait(0.1);
    screen.save("kit-rows-editing-begins");
    screen.wait(0.5);
    screen.save("kit-rows-editing");
    EXPECT_EQ(placeOf("Accra", 0).y, before);
    // The marks take 44 points beside the usual margin of 16. A tap at 22 therefore hits the
    // middle of a mark.
    EXPECT_EQ(screen.find(u"Accra"_s)->convertTo(nullptr, CGPoint()).x, 16 + 44);

    screen.tap(placeOf("Accra", 22));
    screen.wait(0.5);
    screen.save("kit-rows-minus");
    EXPECT_EQ(cities(1).size(), 3) << "a minus only asks";
    screen.tap("Remove");
    screen.wait(0.8);
    EXPECT_EQ(cities(1), QStringList({"Aarhus", "Athens"}));

    screen.tap(placeOf("New list", 22));
    screen.wait(0.5);
    // The mark of the last row adds a list in front of it, so New list stays at the end.
    EXPECT_EQ(cities(0), QStringList({"All cities", "Europe", "The north", "List 1", "New list"}));

    screen.drag(placeOf("Athens", 345), {0, -70});
    screen.wait(0.5);
    EXPECT_EQ(cities(1), QStringList({"Athens", "Aarhus"}));
    // Taken before the row moves, because the steps below are measured from where the handle was.
    const CGPoint handle = placeOf("Aarhus", 345);
    screen.touchDown(handle);
    screen.moveTo(handle + CGPoint{0, 60});
    // The finger goes down in two steps and stays there, so that a picture can be taken while the
    // row is in the air. It ends in the next section, between its two cities.
    screen.moveTo(handle + CGPoint{0, 85});
    screen.wait(0.3);
    screen.save("kit-rows-carried");
    screen.touchUp();
    screen.wait(0.5);
    EXPECT_EQ(cities(2), QStringList({"Belém", "Aarhus", "Bergen"}));
    EXPECT_GT(placeOf("Aarhus", 0).y, placeOf("Belém", 0).y);
    table->setEditing(false, true);
    screen.wait(0.5);
    EXPECT_EQ(screen.find(u"Athens"_s)->convertTo(nullptr, CGPoint()).x, 16);
}

TEST_F(RowsTest, twoFingersChooseAllRowsThatTheyPass) {
    const double row = placeOf("Athens", 0).y - placeOf("Accra", 0).y;
    // From the middle of the first row, one row and 50 points more reach into the third.
    screen.dragWithMiddleButton("Aarhus", {0, row + 50});
    screen.wait(0.5);
    screen.save("kit-rows-chosen");
    // The item comes first in an IndexPath, then the section: these are the first three rows of
    // section 1.
    EXPECT_EQ(table->indexPathsForSelectedItems(), (std::set{IndexPath(0, 1), IndexPath(1, 1), IndexPath(2, 1)}));
    EXPECT_EQ(table->said(), "select:Aarhus select:Accra select:Athens end");
    screen.tap("Accra");
    // Rows stay chosen after the drag, so a tap takes one of them back.
    EXPECT_EQ(table->said(), "deselect:Accra");
    screen.dragWithMiddleButton("All cities", {0, -100});
    EXPECT_GT(table->contentOffset().y, 50) << "where they may not choose, they scroll";
}

TEST_F(RowsTest, aFingerOnALetterGoesToItsSection) {
    const auto letter = screen.find(u"T"_s);
    screen.touchDown(Ref<UIView>(letter));
    screen.wait(0.1);
    screen.save("kit-rows-index");
    // The list has jumped while the finger is still down.
    EXPECT_TRUE(screen.shows(u"Tallinn"_s));
    screen.moveTo(screen.placeOf("L"));
    screen.touchUp();
    screen.wait(0.1);
    // The lists are section 0 and A is section 1, which makes L, the twelfth letter, section 12.
    EXPECT_EQ(table->indexPathsForVisibleItems().front().section, 12);
    EXPECT_EQ(table->said(), "");
    // So few rows need none.
    table->setSectionIndexMinimumDisplayRowCount(100);
    screen.wait(0.1);
    EXPECT_FALSE(screen.shows(u"Z"_s));
}

TEST_F(RowsTest, keysPassOverARowThatIsNotForThem) {
    using Code = UIKey::Code;
    screen.press(Code::tab);
    // Goes on until the table has the focus, however many stops come before it. It would not end
    // if the table could not be reached by tab.
    while (!table->isFirstResponder())
        screen.press(Code::tab);
    screen.press(Code::down);
    screen.press(Code::enter);
    // One press down goes from the first row to the third, so Europe is passed over.
    EXPECT_EQ(table->said(), "select:The north");
}

TEST_F(RowsTest, sectionsComeGoAndMove) {
    const auto letters = [&] {
        QStringList all;
        for (const auto& each : table->sections)
            all.append(each.letter);
        return all.mid(0, 5).join(u' ');
    };
    auto& sections = table->sections;
    // A copy, because the section is erased below and put back later.
    const CityTable::Section b = sections[2];
    table->performBatchUpdates([&] {
        // B goes, and D comes before A.
        sections.erase(sections.begin() + 2);
        // Without B the order is A C D behind the lists. Turning these three so that D leads gives
        // D A C, with E untouched.
        std::rotate(sections.begin() + 1, sections.begin() + 3, sections.begin() + 4);
        table->deleteSections({2});
        // The source counts sections as they were before the batch, where D was 4. The target
        // counts them as they are after it.
        table->moveSection(4, 1);
    });
    screen.wait(0.1);
    screen.save("kit-rows-sections");
    screen.wait(0.5);
    EXPECT_EQ(letters(), " D A C E");
    EXPECT_FALSE(screen.shows(u"Bergen"_s));
    EXPECT_LT(placeOf("Dakar", 0).y, placeOf("Aarhus", 0).y);

    sections.insert(sections.begin() + 1, b);
    sections[2].cities.pop_back();
    table->performBatchUpdates([&] {
        table->insertSections({1});
        // Both calls name 1 but mean different sections: the insertion counts after the update,
        // where B is 1, the reload before it, where D was 1.
        table->reloadSections({1});
    });
    screen.wait(0.5);
    EXPECT_EQ(letters(), " B D A C");
    EXPECT_LT(placeOf("Bergen", 0).y, placeOf("Dakar", 0).y);
    // The city cut from D disappears only because its section was reloaded.
    EXPECT_FALSE(screen.shows(u"Delft"_s));
}

// Five hundred rows that are three times as high as expected.
TEST(HeightsTest, realHeightsAreAskedForWhenTheyAreNeeded) {
    ScreenDriver screen;
    const auto table = make<UITableView>(CGRect(0, 0, 390, 600));
    std::set<int> measured;
    int shown = 0;
    updateWithHandler(*table, [&](TableViewDelegate& on) {
        on.numberOfRows = [](int) { return 500; };
        on.cellForRow = [](IndexPath row) {
            const auto cell = make<UITableViewCell>();
            const auto label = make<UILabel>();
            label->setText(QString::number(row.item));
            label->pinToEdges();
            cell->contentView()->addSubview(label);
            return cell;
        };
        on.estimatedHeightForRowAt = [](IndexPath) { return 20; };
        on.heightForRowAt = [&](IndexPath row) {
            // A set, so that a row asked for twice counts once.
            measured.insert(row.item);
            return 60;
        };
        on.willDisplay = [&](UITableViewCell&, IndexPath) { ++shown; };
        // Has to balance willDisplay, so that the count equals the cells in view at the end.
        on.didEndDisplaying = [&](UITableViewCell&, IndexPath) { --shown; };
    });
    screen.window().addSubview(table);
    screen.wait(0.1);
    EXPECT_EQ(measured.size(), 10u);
    // Ten rows of 60 fill the height of 600 and are measured. The other 490 still count with their
    // estimate of 20: 600 + 9800 = 10400.
    EXPECT_EQ(table->contentSize().height, 10 * 60 + 490 * 20);

    table->scrollToItem(IndexPath(300), ListView::ScrollPosition::centered, false);
    screen.wait(0.1);
    const auto top = [&](int row) { return screen.find(QString::number(row))->convertTo(nullptr, CGPoint()).y; };
    // Centred: (600 - 60) / 2 = 270.
    EXPECT_EQ(top(300), 270);
    EXPECT_LT(measured.size(), 120u);
    // Upwards, where nothing is measured yet, rows still go as far as the finger does.
    double before = top(300);
    for (int i = 0; i < 4; ++i) {
        table->setContentOffset(table->contentOffset() - CGPoint{0, 50});
        screen.wait(0.05);
        // Each row newly measured above is 40 points higher than estimated. Unless the offset
        // makes up for that, row 300 would jump by more than the 50 of the finger.
        EXPECT_EQ(top(300) - before, 50);
        before = top(300);
    }
    EXPECT_EQ(shown, int(table->visibleCells().size()));
    table->setContentOffset({0, 0});
    screen.wait(0.1);
    EXPECT_EQ(top(0), 0);
}
