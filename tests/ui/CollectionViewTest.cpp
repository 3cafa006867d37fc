/*
 * Tests the collection view through a shelf of numbered tiles: layout, selection, reuse of cells,
 * batch updates, carrying, keys, prefetching and swipes. ShelfScreen puts a shelf into a window
 * and lets it lay itself out, so a test can begin with touches at once. The shelf also keeps a log
 * of selections, read through said(), where a leading minus marks an item that was deselected.
 * Places are worked out from a shelf that begins at y 300, is 544 high, and has a header of 68, a
 * foot of 52 and margins of 16 at the sides.
 */
#include "PellamFoundation/views/Views.h"
#include "platform/ui/UIButton.h"
#include "tests/support/ScreenDriver.h"
#include "tests/ui/Shelf.h"

using namespace Qt::StringLiterals;

namespace {

// Being a driver itself, it is used directly for touches. The base is ready before the shelf is
// made, and the final wait lets the first layout happen, without which there would be no cells to
// find.
struct ShelfScreen : ScreenDriver {
    explicit ShelfScreen(int count, CGSize itemSize = {100, 80})
        : shelf(make<Shelf>(count, itemSize)) {
        window().addSubview(shelf);
        wait(0);
    }
    const Ref<Shelf> shelf;
};

} // namespace

TEST(CollectionViewTest, linesFillTheWidthBetweenHeaderAndFoot) {
    struct Case {
        CGSize item;
        int columns;
        double gap;
        // Of the single item in the last line.
        double lastX;
    };
    // Between the side margins lie 390 - 32 = 358 points. Three items of 100 leave 58, shared as
    // two gaps of 29; two of 170 leave one gap of 18. The first width is chosen so that the gap is
    // exactly the minimum of 10: 358 - 20 = 338, divided by 3.
    for (const Case& each : std::vector<Case>{
             {{(390 - 52) / 3.0, 80}, 3, 10, 0},
             {{100, 80}, 3, 29, 0},
             {{170, 100}, 2, 18, 0},
             {{200, 100}, 1, 0, 79},
         }) {
        // Two full lines and one item more, so that the last line holds a single item.
        ShelfScreen screen(each.columns * 2 + 1, each.item);
        const auto frame = [&](int item) { return screen.shelf->collection->cellForItem(IndexPath(item))->frame(); };
        EXPECT_EQ(screen.find("0")->convertTo(nullptr, CGPoint()).y, 300 + 68);
        if (each.columns > 1) {
            EXPECT_NEAR(frame(1).minX() - frame(0).maxX(), each.gap, 1e-6);
            EXPECT_NEAR(frame(each.columns - 1).maxX(), 358, 1e-6);
        }
        EXPECT_EQ(frame(each.columns).minY(), each.item.height + 10);
        EXPECT_EQ(frame(each.columns * 2).minY(), 2 * each.item.height + 20);
        // A lone last item stays at the left under its column. Where only one column fits, each
        // item is centred: (358 - 200) / 2 = 79.
        EXPECT_EQ(frame(each.columns * 2).minX(), each.lastX);
    }
}

TEST(CollectionViewTest, aTapOnTheSelectedItemSelectsItAgain) {
    ShelfScreen screen(9);
    auto& collection = *screen.shelf->collection;
    screen.tap("4");
    screen.tap("4");
    screen.tap("2");
    // The second tap on 4 tells of it once more without deselecting it; going to 2 first gives up
    // 4. Reading the log also empties it, so each later check sees only what is new.
    EXPECT_EQ(screen.shelf->said(), "4 4 -4 2");
    collection.selectItem(IndexPath(5), false);
    EXPECT_EQ(screen.shelf->said(), "") << "what a program does is not told";
    EXPECT_EQ(collection.indexPathsForSelectedItems(), std::set{IndexPath(5)});

    // Item 5 is still selected from the call above, so a tap now adds 1 and takes 5 away.
    collection.allowsMultipleSelection = true;
    screen.tap("1");
    screen.tap("5");
    EXPECT_EQ(screen.shelf->said(), "1 -5");
    screen.drag("1", {0, 200});
    EXPECT_EQ(screen.shelf->said(), "") << "a drag is no tap";
    // Loading the data anew forgets the selection, since the old indices may stand for other
    // items.
    collection.reloadData();
    EXPECT_TRUE(collection.indexPathsForSelectedItems().empty());
    selectAllItems(collection, false);
    EXPECT_EQ(collection.indexPathsForSelectedItems().size(), 9u);
}

TEST(CollectionViewTest, aViewThatFillsAnotherGrowsWithIt) {
    const auto page = make<UIView>(), picture = make<UIView>();
    page->setFrame({10, 10, 100, 80});
    page->addSubview(picture);
    fillSuperview(*picture);
    page->setFrame({0, 0, 300, 20});
    // There is no window and no wait here, so the frame has to be right as soon as it is asked
    // for.
    EXPECT_EQ(picture->frame(), CGRect(0, 0, 300, 20));
}

TEST(CollectionViewTest, cellsServeAgainWithoutTheLooksOfTheirLastItem) {
    ShelfScreen screen(2000);
    auto& collection = *screen.shelf->collection;
    screen.tap("4");
    for (int i = 0; i < 10; ++i) {
        screen.fling({200, 700}, {0, -300});
        screen.wait(0.4);
        // Cells that scroll out are handed to other items. If one kept its selected look, an item
        // other than 4 would show it here.
        for (const IndexPath each : collection.indexPathsForVisibleItems())
            EXPECT_EQ(collection.cellForItem(each)->isSelected(), each == IndexPath(4));
    }
    // An item out of sight has no cell, though it is still selected.
    EXPECT_FALSE(collection.cellForItem(IndexPath(4)));
    // Lines are 90 points apart, so a shelf 544 high meets at most seven of them, or 21 cells. The
    // limit leaves room for one line more, far from the 2000 items.
    EXPECT_LE(screen.shelf->made.size(), 24u);
    collection.scrollToItem(IndexPath(4), ListView::ScrollPosition::top, false);
    screen.wait(0);
    // The selection is kept by item and not by cell, so whichever cell serves item 4 now gets the
    // look back.
    EXPECT_TRUE(collection.cellForItem(IndexPath(4))->isSelected());
}

TEST(CollectionViewTest, wishesBeforeTheFirstLayoutAreKept) {
    ScreenDriver screen;
    const auto shelf = make<Shelf>(300, CGSize{100, 80});
    // There is no window and no layout yet, so the view has to remember both the selection and the
    // scrolling and carry them out once it knows its size.
    shelf->collection->selectItem(IndexPath(150), false, ListView::ScrollPosition::centered);
    screen.window().addSubview(shelf);
    screen.wait(0);
    const auto cell = shelf->collection->cellForItem(IndexPath(150));
    // The next lines use the cell, so the test must stop here if there is none.
    ASSERT_TRUE(cell);
    EXPECT_TRUE(cell->isSelected());
    // Point 40 is the middle of a tile 80 high. It must stand in the middle between header and
    // foot: 544 - 68 - 52 = 424, half of that is 212, and with the header 280.
    EXPECT_EQ(cell->convertTo(shelf.get(), CGPoint{0, 40}).y, 68 + (544 - 68 - 52) / 2);
}

TEST(CollectionViewTest, aBatchMovesCellsToTheirNewPlaces) {
    ShelfScreen screen(7);
    auto& shelf = *screen.shelf;
    shelf.collection->selectItem(IndexPath(5), false);
    const auto five = shelf.collection->cellForItem(IndexPath(5));
    bool isDone = false;
    // Deletions and the start of a move count in the old order, insertions and the end of a move
    // in the new one. Once 1 and 4 are gone, new stands at 2 and 5 at 0, and the items not named,
    // 0 2 3 6, fill the places left over in their old order. The data must have changed by the
    // time the block ends.
    shelf.collection->performBatchUpdates(
        [&] {
            // 0 1 2 3 4 5 6 becomes 5 0 new 2 3 6.
            auto& items = shelf.items;
            const auto moved = items[5];
            items = {moved, items[0], make<Item>(u"new"_s), items[2], items[3], items[6]};
            shelf.collection->deleteItems({IndexPath(1), IndexPath(4)});
            shelf.collection->insertItems({IndexPath(2)});
            shelf.collection->moveItem(IndexPath(5), IndexPath(0));
        },
        [&](bool) { isDone = true; });
    EXPECT_EQ(shelf.collection->cellForItem(IndexPath(0)), five) << "the cell itself moves";
    // The selection travels with its item from index 5 to 0.
    EXPECT_EQ(shelf.collection->indexPathsForSelectedItems(), std::set{IndexPath(0)});
    EXPECT_EQ(shelf.order(), "5 0 new 2 3 6");
    // The new places hold at once, but completion waits for the movement: not yet after 0.2
    // seconds, done after 0.4.
    screen.wait(0.2);
    EXPECT_FALSE(isDone);
    screen.wait(0.2);
    EXPECT_TRUE(isDone);
    EXPECT_EQ(screen.text(), "5\n0\nnew\n2\n3\n6");

    // Who counts wrongly gets what the data source has.
    shelf.items.pop_back();
    // Six items less one are five, while the reported insertion would make seven. The view follows
    // the data source and shows the five.
    shelf.collection->insertItems({IndexPath(1)});
    screen.wait(1);
    EXPECT_EQ(screen.text(), "5\n0\nnew\n2\n3");
}

// A pager whose chosen item stands in the middle, and a grid of the same items.
TEST(CollectionViewTest, aPagerTurnsIntoAGridInOneMovement) {
    struct Viewer : Object, UICollectionViewDelegate {
        CGPoint targetContentOffset(UICollectionView& view, CGPoint) override {
            return isPager ? CGPoint{chosen * 290.0 - 60, 0}
                           : CGPoint{0, chosen / 3 * 90.0 - view.safeAreaInsets().top};
        }
        bool isPager = false;
        int chosen = 40;
    };
    ShelfScreen screen(60);
    auto& collection = *screen.shelf->collection;
    const auto viewer = make<Viewer>();
    collection.delegate = viewer;
    collection.scrollToItem(IndexPath(40), ListView::ScrollPosition::centered, false);
    screen.wait(0);
    const auto turn = [&](bool isPager) {
        viewer->isPager = isPager;
        // Direction, sizes and insets all change inside one batch, so that they run as a single
        // movement to the offset the delegate gives.
        collection.performBatchUpdates([&] {
            auto& layout = *screen.shelf->layout;
            layout.setScrollDirection(isPager ? UICollectionViewFlowLayout::ScrollDirection::horizontal
                                              : UICollectionViewFlowLayout::ScrollDirection::vertical);
            layout.setItemSize(isPager ? CGSize{270, 400} : CGSize{100, 80});
            layout.setMinimumLineSpacing(isPager ? 20 : 10);
            collection.setContentInset({0, isPager ? 60.0 : 16.0, 0, isPager ? 60.0 : 16.0});
        });
        // The first wait stops in the middle of the movement for the saved picture; the second
        // lets it finish before the place is measured.
        screen.wait(0.15);
        screen.save(isPager ? "list-to-pager" : "list-to-grid");
        screen.wait(0.5);
        return collection.cellForItem(IndexPath(40))->convertTo(screen.shelf.get(), CGPoint());
    };
    EXPECT_EQ(turn(true).x, 60);
    // Item 40 covers x 60 to 330 of the 390, so 40 points of each neighbour show at the edges
    // after the gaps of 20.
    EXPECT_EQ(screen.text(), "39\n40\n41");
    EXPECT_EQ(turn(false).y, 68);
    EXPECT_TRUE(screen.shows(u"50"_s));
}

TEST(CollectionViewTest, anItemIsCarriedToAnotherPlace) {
    ShelfScreen screen(9);
    auto& shelf = *screen.shelf;
    shelf.collection->dragDelegate = &shelf;
    shelf.collection->dropDelegate = &shelf;
    // The target is found before the touch begins, since cells make way once an item is carried.
    // The finger arrives in two moves, the first 5 points short, and rests a moment before it lets
    // go so that the others can settle.
    const auto carry = [&](const char* name, const char* to, double hold) {
        const auto place = screen.find(QString::fromUtf8(to));
        const CGPoint target = place->convertTo(nullptr, CGPoint{50, 40});
        screen.touchDown(name);
        screen.wait(hold);
        screen.moveTo(target - CGPoint{5, 5});
        screen.moveTo(target);
        screen.wait(0.3);
        if (QLatin1String(name) == QLatin1String("1")) screen.save("list-carried-item");
        screen.touchUp();
        screen.wait(0.5);
    };
    carry("1", "5", 0.35);
    // The carried item takes the index of the one it is dropped on: coming from before, 1 lands
    // behind 5; coming from behind, 8 lands in front of 2 below.
    EXPECT_EQ(shelf.order(), "0 2 3 4 5 1 6 7 8");
    EXPECT_EQ(screen.text(), "0\n2\n3\n4\n5\n1\n6\n7\n8");
    carry("8", "2", 0.35);
    EXPECT_EQ(shelf.order(), "0 8 2 3 4 5 1 6 7");
    carry("3", "0", 0.35);
    EXPECT_EQ(shelf.order(), "0 8 2 3 4 5 1 6 7") << "nothing goes before the first one";
    // Neither of these two changes the order: item 0 stays where it is, and a hold of 0.1 seconds
    // is too short to lift item 2.
    carry("0", "4", 0.35);
    carry("2", "6", 0.1);
    EXPECT_EQ(shelf.order(), "0 8 2 3 4 5 1 6 7");
    // Nothing was told in all five attempts, so carrying an item does not select it.
    EXPECT_EQ(shelf.said(), "");
}

TEST(CollectionViewTest, arrowsAndReturnChooseItems) {
    ShelfScreen screen(40);
    using Code = UIKey::Code;
    screen.press(Code::tab);
    ASSERT_TRUE(screen.shelf->collection->isFirstResponder());
    // With three columns the keys go 1, 4, 7, 6, 3. Arrows only move the mark; nothing is told
    // until Return selects the item under it.
    for (const Code code : {Code::right, Code::down, Code::down, Code::left, Code::up, Code::enter})
        screen.press(code);
    EXPECT_EQ(screen.shelf->said(), "3");
    // Ten lines down from 3 is 3 + 10 * 3 = 33, and the list must scroll to keep the marked item
    // in sight.
    for (int i = 0; i < 10; ++i)
        screen.press(Code::down);
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows(u"33"_s));
    screen.save("list-keyboard");
    screen.press(Code::enter);
    EXPECT_EQ(screen.shelf->said(), "-3 33");

    screen.tap("31");
    screen.press(Code::left);
    screen.press(Code::enter);
    EXPECT_EQ(screen.shelf->said(), "-33 31 -31 30") << "keys go on from where the finger was";
    screen.press(Code::pageUp);
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows(u"33"_s));
    for (const Code code : {Code::end, Code::enter, Code::home, Code::enter})
        screen.press(code);
    // End and Home go to the last and the first item, 39 and 0, wherever the mark was before.
    EXPECT_EQ(screen.shelf->said(), "-30 39 -39 0");
}

// Each item has a button, and a bar lies over the end of the list.
TEST(CollectionViewTest, tabLeadsPastTheButtonsOfOtherItems) {
    ShelfScreen screen(40);
    using Code = UIKey::Code;
    const auto add = [](UIView& parent, const CGRect& frame, const QString& name) {
        const auto button = make<UIButton>(frame);
        button->setAccessibilityLabel(name);
        parent.addSubview(button);
    };
    // Only cells now in sight get a button, each labelled with its item so that the test can tell
    // which one was reached.
    for (const auto& cell : screen.shelf->collection->visibleCells())
        add(*cell, {70, 50, 20, 20}, u"heart of "_s + as<Tile>(cell)->label->text());
    // This button is added first but lies lowest, over the end of the shelf. Being reached last,
    // it shows that Tab goes by place and not by the order of adding.
    add(screen.window(), {20, 780, 60, 44}, u"tab"_s);
    add(screen.window(), {20, 200, 60, 44}, u"search"_s);
    // Presses Tab once and names what has the keys now: the list itself, or the label of a button.
    const auto reached = [&](bool isBackwards) {
        screen.press(Code::tab, isBackwards);
        const auto view = as<UIView>(screen.window().firstResponder());
        return view == screen.shelf->collection ? u"list"_s : view->accessibilityLabel();
    };
    EXPECT_EQ(reached(false), "search");
    EXPECT_EQ(reached(false), "list");
    screen.press(Code::right);
    // The arrow has marked item 1, so of all the hearts only its own is a stop; the next Tab
    // leaves the list altogether.
    EXPECT_EQ(reached(false), "heart of 1");
    EXPECT_EQ(reached(false), "tab");
    EXPECT_EQ(reached(true), "heart of 1");
    // The offset is changed with animation and Tab pressed without a wait, so the way back must
    // work from cells that are still moving.
    screen.shelf->collection->setContentOffset({-16, 20}, true);
    EXPECT_EQ(reached(true), "list") << "while the contents move, too";
}

TEST(CollectionViewTest, whatComesSoonIsToldBefore) {
    // Keeps the items announced and not yet called off. Both methods check the agreement: no item
    // is announced again while it waits, and only a waiting one is cancelled.
    struct Cache : Object, UICollectionViewDataSourcePrefetching {
        void prefetchItems(UICollectionView&, const std::vector<IndexPath>& items) override {
            for (const IndexPath each : items)
                EXPECT_TRUE(wanted.insert(each).second) << "told twice";
        }
        void cancelPrefetchingForItems(UICollectionView&, const std::vector<IndexPath>& items) override {
            for (const IndexPath each : items)
                EXPECT_TRUE(wanted.erase(each));
        }
        std::set<IndexPath> wanted;
    };
    ShelfScreen screen(3000);
    const auto cache = make<Cache>();
    auto& collection = *screen.shelf->collection;
    collection.prefetchDataSource = cache;
    // The shelf was laid out before it had this source, so another pass is needed to announce
    // anything.
    collection.setNeedsLayout();
    screen.wait(0);
    // The list stands at its start, so the number of cells in sight is also the index of the first
    // item out of sight.
    const int next = int(collection.visibleCells().size());
    EXPECT_TRUE(cache->wanted.contains(IndexPath(next)));
    collection.scrollToItem(IndexPath(1500), ListView::ScrollPosition::top, false);
    screen.wait(0);
    // After the jump that item is far away and must have been called off. Items before the new
    // place are announced as well, such as 1490, while 1500 is in sight and no longer only
    // expected.
    EXPECT_FALSE(cache->wanted.contains(IndexPath(next)));
    EXPECT_TRUE(cache->wanted.contains(IndexPath(1490)));
    EXPECT_FALSE(cache->wanted.contains(IndexPath(1500)));
}

TEST(CollectionViewTest, aSwipeUncoversActions) {
    struct Swipes : Object, UICollectionViewDelegate {
        // Item 0 offers no actions and serves as the counterexample at the end. The handler keeps
        // the index of its item, so the list of deletions shows whose action ran.
        std::vector<UISwipeAction> swipeActionsForItem(UICollectionView&, IndexPath item) override {
            if (item.item == 0) return {};
            return {{.title = u"Delete"_s, .handler = [this, item] { deleted.push_back(item.item); }}};
        }
        void didSelectItem(UICollectionView&, IndexPath) override { ++taps; }
        std::vector<int> deleted;
        int taps = 0;
    };
    // At a width of 358 each line holds one item, and lines are 80 apart.
    ShelfScreen screen(40, {358, 70});
    const auto swipes = make<Swipes>();
    screen.shelf->collection->delegate = swipes;
    screen.drag("1", {-70, 5});
    screen.wait(0.5);
    screen.save("list-swipe");
    screen.tap("Delete");
    screen.wait(0.5);
    EXPECT_EQ(swipes->deleted, std::vector{1});
    EXPECT_FALSE(screen.shows(u"Delete"_s));

    screen.drag("2", {-70, 5});
    screen.wait(0.5);
    // The point falls on item 4, which covers y 688 to 758, so an ordinary tap would have selected
    // it.
    screen.tap({100, 700});
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows(u"Delete"_s));
    EXPECT_EQ(swipes->taps, 0) << "the tap only covers the actions";
    screen.drag("3", {-70, 5});
    screen.wait(0.5);
    // Scrolls far enough for the cell of item 3 to leave; its open actions must not come along
    // when it is used again.
    screen.wheel({200, 600}, {0, 900});
    screen.wait(1);
    EXPECT_FALSE(screen.shows(u"Delete"_s)) << "the cell serves another item now";

    // Back to the start: the offset there is minus the side margin and minus the header.
    screen.shelf->collection->setContentOffset({-16, -68});
    screen.wait(0);
    // At y 500 the finger is on item 1, from 448 to 518. Pulled 320 of its 358 points, it runs the
    // action without a tap on Delete, which adds the second 1. The drag on item 0 then adds
    // nothing.
    screen.drag({350, 500}, {-320, 0});
    screen.drag("0", {-70, 0});
    screen.wait(0.5);
    EXPECT_EQ(swipes->deleted, (std::vector{1, 1})) << "all the way does it at once";
    EXPECT_FALSE(screen.shows(u"Delete"_s));
}
