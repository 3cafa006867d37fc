#pragma once

#include "platform/ui/CellPool.h"
#include "platform/ui/ListChange.h"
#include "platform/ui/ListElement.h"
#include "platform/ui/SwipedCell.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScrollView.h"

class CarriedItem;
class FocusRing;
class UIPanGestureRecognizer;

// What tables and collections have in common: cells for the items in sight, which one is chosen, and how items come, go
// and are carried. In a table an item is a row.
class ListView : public UIScrollView, public UIContextMenuInteractionDelegate {
public:
    enum class ScrollPosition { none, top, left, centered };
    // How new items come and old ones go.
    enum class ItemAnimation { fade, bottom };

    explicit ListView(const CGRect& frame);
    ~ListView() override;

    template <class Cell>
    void registerCell(const QString& identifier) {
        pool.add(identifier, [] { return make<Cell>(); });
    }
    // For the data source: a cell that shows nothing at the moment, or a new one.
    template <class Cell>
    Ref<Cell> dequeueReusableCell(const QString& identifier) {
        return as<Cell>(pool.take(identifier));
    }

    // Forgets the selection, and asks for everything again at the next layout.
    void reloadData();
    int numberOfSections();
    int numberOfItems(int section);

    // The data source changes within `changes`, which also tells what goes (by the old places) and what comes (by the
    // new ones). If that does not add up, the list loads anew.
    void performBatchUpdates(const std::function<void()>& changes, std::function<void(bool finished)> completion = {});
    void insertItems(const std::vector<IndexPath>& items, ItemAnimation animation = ItemAnimation::fade);
    void deleteItems(const std::vector<IndexPath>& items);
    void moveItem(IndexPath from, IndexPath to);
    void reloadItems(const std::vector<IndexPath>& items);

    // Only items near the visible part have a cell.
    Ref<ListCell> cellForItem(IndexPath item) const;
    std::vector<Ref<ListCell>> visibleCells() const;
    std::vector<IndexPath> indexPathsForVisibleItems() const;
    std::optional<IndexPath> indexPathForCell(const ListCell& cell) const;
    std::optional<IndexPath> indexPathForItemAt(CGPoint point);

    // Before the list has its first layout, this and selecting are kept for then.
    void scrollToItem(IndexPath item, ScrollPosition position, bool animated);

    bool allowsSelection = true;
    // A tap on a selected item then deselects it. Otherwise it selects it once more, and the delegate hears so.
    bool allowsMultipleSelection = false;
    const std::set<IndexPath>& indexPathsForSelectedItems() const { return selected; }
    // None deselects everything.
    void selectItem(std::optional<IndexPath> item, bool animated, ScrollPosition position = ScrollPosition::none);
    void deselectItem(IndexPath item);

    void setContentInset(const UIEdgeInsets& insets) override;
    void layoutSubviews() override;
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;
    // While actions are uncovered, any other touch covers them again.
    Ref<UIView> hitTest(CGPoint point) override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

    // The Tab key leads here, and so does a tap on an item. Arrows go from item to item, Return chooses one.
    bool canBecomeFirstResponder() const override;
    bool becomeFirstResponder() override;
    bool resignFirstResponder() override;
    bool keyPressed(const UIKey& key) override;

    Ref<UIContextMenuConfiguration> configurationForMenu(UIContextMenuInteraction&, CGPoint location) final;
    Ref<UITargetedPreview> previewForHighlightingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) final;

protected:
    // The contents.
    virtual int askNumberOfSections() = 0;
    virtual int askNumberOfItems(int section) = 0;
    virtual Ref<ListCell> askForCell(IndexPath item) = 0;
    virtual Ref<UIView> askForSectionView(const ListElement& element) = 0;

    // Their places. `arrange` prepares these and answers how much room all take.
    virtual CGSize arrange() = 0;
    virtual std::vector<ListElement> elementsIn(const CGRect& rect) = 0;
    virtual CGRect frameOfPlace(IndexPath place) = 0;
    // Of the room between the insets.
    virtual bool mustArrangeFor(CGSize before, CGSize now) const = 0;
    virtual CGPoint offsetAfterChange(CGPoint proposed) { return proposed; }
    void setNeedsArrangement();

    // What the hand does.
    virtual bool maySelect() const { return allowsSelection; }
    virtual void willDisplay(ListCell&, IndexPath) {}
    // An item that may not light up under a finger cannot be chosen by it either.
    virtual bool mayHighlight(IndexPath) { return true; }
    virtual void didHighlight(IndexPath, bool /*isHighlighted*/) {}
    // What a tap on an item chooses, or takes from the chosen ones: perhaps another one, perhaps nothing.
    virtual std::optional<IndexPath> willSelect(IndexPath item) { return item; }
    virtual std::optional<IndexPath> willDeselect(IndexPath item) { return item; }
    virtual void didSelect(IndexPath) {}
    virtual void didDeselect(IndexPath) {}
    virtual Ref<UIContextMenuConfiguration> menuFor(IndexPath, CGPoint) { return nullptr; }
    // What a swipe to the left uncovers, from the right.
    virtual std::vector<UISwipeAction> swipeActionsFor(IndexPath) { return {}; }

    // A finger, whose places are in the window, carries an item within its section.
    void lift(IndexPath item, CGPoint finger, const UIColor& surface, bool staysInColumn);
    const std::optional<IndexPath>& carriedItem() const { return carried; }
    const Ref<CarriedItem>& carriedPicture() const { return picture; }
    // By the finger, or because the list scrolls below it.
    virtual void carriedItemMoved() {}
    // The others stand as if it had been put down there.
    void makeRoomAt(IndexPath place);
    IndexPath itemAtPlace(IndexPath place) const;
    // `drop` changes the data, and answers where the item is now if that is not where it was.
    void putDown(const std::function<std::optional<IndexPath>()>& drop);

    CGRect frameOfItem(IndexPath item);
    // Brings contents and places up to date.
    void load();

private:
    struct Shown {
        Ref<UIView> view;
        unsigned pass;
        double alpha = 1;
    };
    using Key = std::pair<ListElement::Kind, IndexPath>;
    struct Batch;

    void askForCounts();
    bool exists(IndexPath item) const;
    void showElements();
    void show(const Key& key, const ListElement& element);
    void hide(const Key& key, const Ref<UIView>& view);
    void retire(const Ref<UIView>& view);
    void animateChanges(Batch& batch, std::function<void(bool)> completion);

    Ref<ListCell> cellUnder(const UITouches& touches) const;
    void press(const Ref<ListCell>& cell);
    void highlight(ListCell& cell, bool isHighlighted);
    void choose(IndexPath item);
    bool maySweep();
    void swept(UIPanGestureRecognizer& recognizer);
    std::optional<IndexPath> neighbour(IndexPath item, UIKey::Code way);
    void focus(IndexPath item);
    void showFocus();
    IndexPath placeOf(IndexPath item) const;
    void land();
    void endCarrying();

    CellPool pool;
    std::map<Key, Shown> shown;
    unsigned pass = 0;
    std::vector<int> counts;
    bool isDataOutdated = true;
    bool isArrangementOutdated = true;
    CGSize arrangedFor;
    std::set<IndexPath> selected;
    struct Scroll {
        IndexPath item;
        ScrollPosition position;
        bool animated;
    };
    std::optional<Scroll> pendingScroll;
    Batch* batch = nullptr;

    Ref<ListCell> pressed;
    unsigned presses = 0;
    std::optional<IndexPath> focused;
    // Only keys need a line that tells where they are.
    bool isFocusSeen = false;
    Ref<ListCell> ringed;
    std::unique_ptr<FocusRing> focusRing;

    std::optional<IndexPath> carried, gap;
    Ref<CarriedItem> picture;
    Ref<ListCell> menuCell;

    const Ref<UIPanGestureRecognizer> sweep;
    Ref<SwipedCell> swiped;
    std::optional<IndexPath> swipedItem;
};
