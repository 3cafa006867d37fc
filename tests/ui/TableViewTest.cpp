/*
 * Checks a table view with a finger's eye: dragging rows, opening and closing a folder, row menus,
 * and views above and below sections. Most tests use LayersScreen, which puts a LayersPanel in the
 * window, acts on its rows, and compares three accounts: the panel's own rows, the calls it noted,
 * and the text on screen. The others bring their own data source. Animations run on the driver's
 * time, so a wait must follow an action before its final state is read.
 */
#include "platform/foundation/DispatchQueue.h"
#include "platform/ui/UINavigationController.h"
#include "tests/support/ScreenDriver.h"
#include "tests/ui/LayersPanel.h"

using namespace Qt::StringLiterals;

namespace {

struct LayersScreen : ScreenDriver {
    LayersScreen() {
        window().addSubview(panel);
        wait(0);
    }
    CGPoint handleOf(const char* name) {
        const auto label = find(QString::fromUtf8(name));
        // The handle is aimed at by position: 22 is the middle of the 44 points left of the row's
        // content, and the height is that of the label's middle in the window.
        return {panel->frame().minX() + 22, label->convertTo(nullptr, CGPoint{0, label->bounds().midY()}).y};
    }
    // Made before the constructor's body runs, which adds it to the window.
    const Ref<LayersPanel> panel = make<LayersPanel>();
};

} // namespace

TEST(TableViewTest, layersAreDraggedInAndOutOfAFolder) {
    LayersScreen screen;
    auto& panel = *screen.panel;
    screen.drag(screen.handleOf("Title"), {0, -110});
    screen.wait(0.5);
    EXPECT_EQ(panel.rows(), "Folder (Sun) (Title) (Cloud) Star Photo");
    // "3>2" is a place proposed on the way and "3=2" the move made on release. Brackets in rows()
    // mark layers that are in the folder.
    EXPECT_EQ(panel.said(), "3>2 3=2");
    EXPECT_EQ(screen.text(), "Folder\nSun\nTitle\nCloud\nStar\nPhoto");

    // Four rows of 55 points down from row 1. Sun comes to rest at row 4, above Photo, and is out
    // of the folder.
    screen.drag(screen.handleOf("Sun"), {0, 220});
    screen.wait(0.5);
    EXPECT_EQ(panel.rows(), "Folder (Title) (Cloud) Star Sun Photo");
    EXPECT_EQ(screen.text(), "Folder\nTitle\nCloud\nStar\nSun\nPhoto");
    // One undo for each drag, which brings back the order from before the first.
    panel.undo->undo();
    panel.undo->undo();
    screen.wait(0);
    EXPECT_EQ(panel.rows(), "Folder (Sun) (Cloud) Title Star Photo");
    EXPECT_EQ(screen.text(), "Folder\nSun\nCloud\nTitle\nStar\nPhoto");
}

TEST(TableViewTest, aRowThatComesBackToItsPlaceIsMovedToo) {
    LayersScreen screen;
    auto& panel = *screen.panel;
    // Taken once, while the row is at rest, so that the finger can come back to exactly this
    // point.
    const CGPoint handle = screen.handleOf("Title");
    screen.touchDown(handle);
    screen.moveTo(handle - CGPoint{0, 80});
    screen.wait(0.3);
    screen.save("list-dragged-row");
    screen.moveTo(handle);
    screen.wait(0.3);
    screen.touchUp();
    screen.wait(0.5);
    // The move is reported although both indices are 3, because its place can mean something new:
    // Title was below the folder and is now its last layer.
    EXPECT_EQ(panel.said(), "3>2 3>3 3=3");
    EXPECT_EQ(panel.rows(), "Folder (Sun) (Cloud) (Title) Star Photo") << "the same row, but in the folder now";

    // Touching a handle without moving it must neither propose nor move anything.
    screen.tap(screen.handleOf("Star"));
    screen.wait(0.5);
    EXPECT_EQ(panel.said(), "") << "nothing was proposed";
    EXPECT_EQ(screen.text(), "Folder\nSun\nCloud\nTitle\nStar\nPhoto");
}

// The table moves the folder. The rows of its layers follow in a turn of their own.
TEST(TableViewTest, aFolderTakesItsLayersAlong) {
    struct Folders : Object, UITableViewDataSource {
        int numberOfRows(UITableView&, int) override { return int(names.size()); }
        Ref<UITableViewCell> cellForRow(UITableView& table, IndexPath row) override {
            const auto cell = table.dequeueReusableCell<LayerRow>(u"Layer"_s);
            cell->label->setText(names[row.item]);
            return cell;
        }
        // Called when the table has already moved the folder's row. The names take on their final
        // order at once, while the rows of the two layers are still in their old places on screen
        // until the queued block runs.
        void moveRow(UITableView& table, IndexPath from, IndexPath to) override {
            const bool isUp = to < from;
            names = isUp ? QStringList{"Folder", "Sun", "Cloud", "Title", "Star"}
                         : QStringList{"Title", "Star", "Folder", "Sun", "Cloud"};
            // The block runs after this call has returned, so it takes copies of the indices and
            // holds a reference to the table.
            DispatchQueue::main().async([table = Ref<UITableView>(&table), from, to, isUp] {
                table->performBatchUpdates([&] {
                    for (int i = 0; i < 2; ++i) {
                        // Downwards, from 0 to 4, the table shows Sun Cloud Title Star Folder;
                        // rows 0 and 1 go to 3 and 4, which gives Title Star Folder Sun Cloud.
                        // Upwards, from 2 to 0, rows 3 and 4 go to 1 and 2. Going down needs row -
                        // 1 because the folder has left its place above its layers.
                        const int row = from.item + 1 + i;
                        table->moveItem(IndexPath(isUp ? row : row - 1),
                                        IndexPath(isUp ? to.item + i + 1 : to.item + i - 1));
                    }
                });
            });
        }
        QStringList names{"Folder", "Sun", "Cloud", "Title", "Star"};
    };
    ScreenDriver screen;
    const auto folders = make<Folders>();
    const auto table = make<UITableView>(CGRect(0, 0, 390, 400));
    table->registerCell<LayerRow>(u"Layer"_s);
    table->dataSource = folders;
    table->setEditing(true);
    screen.window().addSubview(table);
    screen.wait(0);
    // Four rows of 52 points down and then two up. The second drag starts from the order that the
    // first one left.
    for (const double way : {4 * 52, -2 * 52}) {
        // Looked up anew for each way, as the folder has moved by then.
        const double start = screen.find("Folder")->convertTo(nullptr, CGPoint{0, 10}).y;
        screen.drag({370, start}, {0, way});
        screen.wait(0.6);
        EXPECT_EQ(screen.text(), folders->names.join(u'\n'));
    }
}

TEST(TableViewTest, onlyRowsThatCanMoveHaveAHandle) {
    LayersScreen screen;
    auto& table = *screen.panel->table;
    const auto cell = [&](int row) { return as<UITableViewCell>(table.cellForItem(IndexPath(row))); };
    EXPECT_TRUE(cell(1)->hasReorderHandle());
    // The handle takes 44 of the 300 points, and the content gets the remaining 256.
    EXPECT_EQ(cell(1)->contentView()->frame(), CGRect(44, 0, 256, 55));
    EXPECT_FALSE(cell(5)->hasReorderHandle());
    EXPECT_EQ(cell(5)->contentView()->frame(), CGRect(0, 0, 300, 55));
    screen.tap("Star");
    EXPECT_EQ(screen.panel->said(), "Star");
    // Affects taps only while the table is being edited: the next tap selects nothing, but the one
    // after editing has ended does, with this still false.
    table.allowsSelectionDuringEditing = false;
    screen.tap("Sun");
    EXPECT_EQ(screen.panel->said(), "");
    table.setEditing(false);
    EXPECT_FALSE(cell(1)->hasReorderHandle());
    screen.tap("Sun");
    EXPECT_EQ(screen.panel->said(), "Sun");
}

TEST(TableViewTest, aFolderOpensAndCloses) {
    LayersScreen screen;
    auto& panel = *screen.panel;
    // A copy of all the layers, to put back when the folder opens again.
    const std::vector<Layer> open = panel.layers;
    // Takes out rows 1 and 2, Sun and Cloud. The data changes before the table is told, so that
    // its row count fits the deletions.
    panel.layers.erase(panel.layers.begin() + 1, panel.layers.begin() + 3);
    panel.table->performBatchUpdates([&] {
        panel.table->reloadItems({IndexPath(0)});
        panel.table->deleteItems({IndexPath(1), IndexPath(2)});
    });
    screen.wait(0.1);
    // The content already has the height of the four remaining rows a tenth of a second after the
    // change.
    EXPECT_NEAR(panel.table->contentSize().height, 4 * 55, 1e-6);
    screen.wait(0.4);
    EXPECT_EQ(screen.text(), "Folder\nTitle\nStar\nPhoto");
    panel.layers = open;
    panel.table->insertItems({IndexPath(1), IndexPath(2)}, ListView::ItemAnimation::bottom);
    screen.wait(0.15);
    screen.save("list-opening-folder");
    screen.wait(0.4);
    EXPECT_EQ(screen.text(), "Folder\nSun\nCloud\nTitle\nStar\nPhoto");
}

TEST(TableViewTest, aRowHasItsOwnMenu) {
    struct Menus : Object, UITableViewDelegate {
        Ref<UIContextMenuConfiguration> contextMenuForRow(UITableView&, IndexPath row, CGPoint) override {
            // No configuration means no menu for the folder's row.
            if (row.item == 0) return nullptr;
            // The menu is built only when it is asked for. The block and the action keep a plain
            // pointer to this delegate, so it has to outlive them.
            return make<UIContextMenuConfiguration>([this, row] {
                return make<UIMenu>(
                    UIMenuElements{make<UIAction>(u"Delete"_s, nullptr, [this, row] { chosen = row; })});
            });
        }
        void didSelectRow(UITableView&, IndexPath) override { ++taps; }
        std::optional<IndexPath> chosen;
        int taps = 0;
    };
    LayersScreen screen;
    const auto menus = make<Menus>();
    screen.panel->table->delegate = menus;
    screen.openMenu("Star");
    screen.save("list-row-menu");
    screen.tap("Delete");
    screen.wait(0.5);
    EXPECT_EQ(menus->chosen, IndexPath(4));
    // Holding for a second opens the menu with the finger still down. Lifting it afterwards must
    // not count as a tap, so taps stays 0.
    screen.touchDown("Title");
    screen.wait(1);
    EXPECT_TRUE(screen.shows(u"Delete"_s));
    screen.touchUp();
    screen.press(UIKey::Code::escape);
    screen.wait(0.5);
    EXPECT_EQ(menus->taps, 0);
    screen.hold("Folder", 1);
    EXPECT_EQ(menus->taps, 1) << "without a menu a long tap is a tap";

    screen.press(UIKey::Code::down);
    screen.press(UIKey::Code::menu);
    EXPECT_TRUE(screen.shows(u"Delete"_s)) << "the keys have a menu, too";
}
TEST(TableViewTest, rowsFillAPageThatSlidesIn) {
    ScreenDriver screen;
    const auto screens = make<UINavigationController>(make<UIViewController>());
    screen.window().setRootViewController(screens);
    const auto page = make<UIViewController>();
    const auto panel = make<LayersPanel>();
    page->view()->addSubview(panel);
    screens->pushViewController(page, true);
    for (int i = 0; i < 3; ++i) {
        // The first look comes right after the push, with no wait, and the next two 0.3 seconds
        // apart. The row must have its full width from the start and not grow while the page
        // slides.
        const auto cell = panel->table->cellForItem(IndexPath(1));
        // An assertion that stops the test, as the next line would use a null cell.
        ASSERT_TRUE(cell);
        EXPECT_EQ(cell->contentView()->frame(), CGRect(44, 0, 256, 55));
        screen.wait(0.3);
    }
}

TEST(TableViewTest, sectionsHaveViewsAboveAndBelowTheirRows) {
    struct Months : Object, UITableViewDataSource, UITableViewDelegate {
        int numberOfSections(UITableView&) override { return 30; }
        // The sections have 0, 1, 2, 0, 1, 2 and so on rows, so 30 sections hold 30 rows and a
        // third of them are empty.
        int numberOfRows(UITableView&, int section) override { return section % 3; }
        Ref<UITableViewCell> cellForRow(UITableView& table, IndexPath row) override {
            const auto cell = table.dequeueReusableCell<LayerRow>(u"Day"_s);
            cell->label->setText(u"%1.%2"_s.arg(row.section).arg(row.item));
            return cell;
        }
        // Section 0 has neither header nor rows, so nothing of it is seen.
        double heightForHeader(UITableView&, int section) override { return section == 0 ? 0 : 30; }
        Ref<UIView> viewForHeader(UITableView&, int section) override { return text(u'M', section); }
        double heightForFooter(UITableView&, int section) override { return section == 1 ? 20 : 0; }
        Ref<UIView> viewForFooter(UITableView&, int section) override { return text(u'F', section); }
        void didSelectRow(UITableView&, IndexPath row) override { chosen = row; }

        static Ref<UIView> text(QChar letter, int section) {
            const auto label = make<UILabel>();
            label->setText(letter + QString::number(section));
            return label;
        }
        IndexPath chosen;
    };
    ScreenDriver screen;
    const auto months = make<Months>();
    const auto table = make<UITableView>(CGRect(0, 0, 390, 300));
    table->registerCell<LayerRow>(u"Day"_s);
    table->dataSource = months;
    table->delegate = months;
    screen.window().addSubview(table);
    screen.wait(0);
    // What fits in 300 points: 30 + 52 + 20 for section 1, 30 + 104 for section 2, and two headers
    // of 30, 296 in all. The empty section 3 still has its header.
    EXPECT_EQ(screen.text(), "M1\n1.0\nF1\nM2\n2.0\n2.1\nM3\nM4");
    // 29 headers, the one footer, and 30 rows of 52 points: 870 + 20 + 1560 = 2450.
    EXPECT_EQ(table->contentSize().height, 29 * 30 + 20 + 30 * 52);
    screen.tap("2.1");
    // IndexPath takes the row first and the section second, while the labels read section.row:
    // "2.1" is IndexPath(1, 2).
    EXPECT_EQ(months->chosen, IndexPath(1, 2));
    // The last row of all cannot reach the top, as nothing follows it. The table stops at its end,
    // and the last 300 points are shown.
    table->scrollToItem(IndexPath(1, 29), ListView::ScrollPosition::top, false);
    screen.wait(0);
    EXPECT_EQ(screen.text(), "26.1\nM27\nM28\n28.0\nM29\n29.0\n29.1");
}
