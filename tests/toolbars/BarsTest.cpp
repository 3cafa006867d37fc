/*
 * Checks three parts that toolbars are built from: a bar of titles, a row of views chosen by
 * scrolling, and a sheet that rests at set heights. A real screen is driven by touch, wheel and
 * code, with waits that let movements come to rest before positions are read. Callbacks are
 * collected in lists, so a test sees both what was told and what was not. The screen is 390 wide,
 * hence 195 for its middle.
 */
#include "Vantile/toolbars/base/CenteredSelectionScroller.h"
#include "Vantile/toolbars/base/SegmentedCollectionView.h"
#include "Vantile/toolbars/base/ToolbarController.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

class Bars : public testing::Test {
protected:
    Bars() { screen.window().setRootViewController(root); }

    void show(const Ref<UIView>& view, const CGRect& frame) {
        view->setFrame(frame);
        root->view()->addSubview(view);
        screen.wait(0.1);
    }

    ScreenDriver screen;
    const Ref<UIViewController> root = make<UIViewController>();
    std::vector<int> chosen;
};

// Converts to the coordinates of the window, so that the scroll offset of the bar or row around
// the view is taken into account.
double middleOf(ScreenDriver& screen, const QString& text) {
    const Ref<UIView> view = screen.find(text);
    return view->convertTo(nullptr, view->bounds()).midX();
}

// A sheet that is its own delegate. It can rest at 250 and at its full 400, besides the height it
// is shown with. Only animated moves are noted, which leaves out the steps that follow the finger.
struct Sheet final : BasePullUpSheetController, PullUpSheetControllerDelegate {
    Sheet() { pullUpDelegate = this; }
    CGSize preferredSize() const override { return {390, 400}; }
    std::vector<double> middleStickyPoints() const override { return {250}; }
    void pullUpSheetControllerDidMove(double height, bool animated) override {
        if (animated) rests.push_back(height);
    }
    std::vector<double> rests;
};

} // namespace

TEST_F(Bars, TitlesComeToTheMiddle) {
    const auto bar = make<SegmentedCollectionView>();
    bar->itemSelected = [this](int index) { chosen.push_back(index); };
    bar->setAvailableItems({"Fonts", "Color", "Format", "Shape", "Shadow"});
    show(bar, {0, 700, 390, 44});
    EXPECT_NEAR(middleOf(screen, "Fonts"), 195, 0.5);
    screen.tap("Format");
    screen.wait(1);
    screen.save("toolbar-bar");
    EXPECT_NEAR(middleOf(screen, "Format"), 195, 0.5);
    // A tap on the title already chosen tells nothing, so 2 is in the list only once.
    screen.tap("Format");
    // Fifty points a title, and every one on the way is told.
    screen.drag({195, 722}, {-120, 0});
    screen.wait(1);
    // 120 points at fifty a title are 2.4 titles: from 2 past 3 to 4, and then the bar settles on
    // the nearest one.
    EXPECT_EQ(chosen, (std::vector{2, 3, 4}));
    EXPECT_NEAR(middleOf(screen, "Shadow"), 195, 0.5);
    // An index beyond the last title does no harm, and a choice made by code is not told, so the
    // list still has 3 entries.
    bar->selectItem(9, false);
    bar->selectItem(1, false);
    EXPECT_EQ(bar->selectedIndex(), 1);
    EXPECT_EQ(chosen.size(), 3u);
    screen.wheel({195, 722}, {0, 60});
    EXPECT_EQ(bar->selectedIndex(), 2) << "a notch is a title";
}

TEST_F(Bars, TheViewUnderTheFrameIsChosenAndCanBeCarried) {
    const auto row = make<CenteredSelectionScroller>();
    std::vector<std::pair<int, int>> moves;
    // Choices made by code are told here too, but with isByHand false, and only those by hand are
    // collected.
    row->onSelectionChanged = [this](int index, bool isByHand) {
        if (isByHand) chosen.push_back(index);
    };
    row->onReorder = [&](int from, int to) { moves.emplace_back(from, to); };
    row->setReorders(true);
    std::vector<Ref<UIView>> items;
    for (int i = 0; i < 5; ++i) {
        const auto item = make<UIView>();
        item->setBackgroundColor(UIColor::gray(0.3));
        item->setAccessibilityLabel(u"item %1"_s.arg(i));
        items.push_back(item);
    }
    row->setItems(items);
    show(row, {0, 300, 390, 120});
    screen.drag({195, 360}, {-130, 0});
    screen.wait(1);
    EXPECT_EQ(chosen, std::vector{1});
    EXPECT_NEAR(middleOf(screen, "item 1"), 195, 0.5);
    screen.wheel({195, 360}, {0, 60});
    screen.wait(1);
    EXPECT_EQ(chosen, (std::vector{1, 2}));
    EXPECT_NEAR(middleOf(screen, "item 2"), 195, 0.5);
    // There are five items, so 7 is limited to the last one, 4.
    row->selectItem(7, true);
    screen.wait(1);
    EXPECT_EQ(row->selectionIndex(), 4);
    row->selectItem(1, false);
    screen.touchDown({195, 360});
    // Holding still for this long picks the item up. Without the wait the same movement would
    // scroll the row.
    screen.wait(0.4);
    // Moves in steps of 31 from 195 to 319, 124 points in all, which carries the item one place,
    // from 1 to 2. The selection goes with it.
    for (int x = 195; x <= 319; x += 31)
        screen.moveTo({double(x), 360});
    screen.touchUp();
    screen.wait(0.6);
    EXPECT_EQ(moves, (std::vector<std::pair<int, int>>{{1, 2}}));
    EXPECT_EQ(row->selectionIndex(), 2);
    // By keys, the others may go meanwhile.
    screen.touchDown({195, 360});
    screen.wait(0.4);
    screen.moveTo({220, 360});
    // The items are replaced while one is being carried. The carry has to end without telling a
    // move, as its indices belong to items that are gone, and the row must still take a drag
    // afterwards.
    row->setItems({items[0]});
    screen.moveTo({319, 360});
    screen.touchUp();
    screen.wait(0.6);
    EXPECT_EQ(moves.size(), 1u);
    screen.drag({195, 360}, {-130, 0});
    screen.wait(1);
    EXPECT_EQ(row->selectionIndex(), 0);
}

TEST_F(Bars, ASheetRestsAtItsHeights) {
    const auto sheet = make<Sheet>();
    addPullUpSheetController(*root, sheet, 150, true);
    screen.wait(0.5);
    sheet->view()->setBackgroundColor(UIColor::gray(0.2));
    // The sheet stands on the lower edge: 844 - 150 = 694.
    EXPECT_EQ(sheet->view()->frame(), CGRect(0, 694, 390, 150));
    // Takes hold 20 points below the upper edge, wherever that is now, and returns the height at
    // which the sheet comes to rest. A negative way makes it taller.
    const auto dragBy = [&](double way) {
        screen.drag({195, sheet->view()->frame().minY() + 20}, {0, way}, 1);
        screen.wait(0.5);
        return sheet->currentPointOffset();
    };
    // 150 + 120 = 270 rests at 250, the nearest height. Another 20 points also lead back to 250,
    // and 400 points more stop at the full 400.
    EXPECT_EQ(dragBy(-120), 250);
    EXPECT_EQ(dragBy(-20), 250);
    EXPECT_EQ(dragBy(-400), 400);
    EXPECT_EQ(sheet->rests, (std::vector<double>{250, 250, 400}));
    // 40 points down from 400 would be nearer to 400 than to 250. It is the speed, 40 points in
    // 0.04 s, that takes the sheet to the next height.
    screen.fling({195, sheet->view()->frame().minY() + 20}, {0, 40}, 0.04);
    screen.wait(0.5);
    EXPECT_EQ(sheet->currentPointOffset(), 250);
    screen.resize({390, 700});
    sheet->placeAgain();
    EXPECT_EQ(sheet->view()->frame().maxY(), 700) << "also when the window has become lower";
    removePullUpSheetController(sheet, true);
    const double leaving = sheet->view()->frame().minY();
    // Placing a sheet that is on its way out must not bring it back, so its frame stays as it is
    // until the movement ends and the view is removed.
    sheet->placeAgain();
    EXPECT_EQ(sheet->view()->frame().minY(), leaving);
    screen.wait(0.5);
    EXPECT_FALSE(sheet->view()->superview());
}
