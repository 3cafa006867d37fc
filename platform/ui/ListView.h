#pragma once

#include "platform/ui/CellPool.h"
#include "platform/ui/ListChange.h"
#include "platform/ui/ListElement.h"
#include "platform/ui/SectionViewPool.h"
#include "platform/ui/SwipedCell.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScrollView.h"

class CarriedItem;
class EdgeScrolling;
class FocusRing;
class SectionIndexView;
class UIControl;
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

    // The same for the views around sections, by the kind of place that they take.
    template <class View>
    void registerSupplementary(const QString& kind, const QString& identifier) {
        sectionViews.add(kind, identifier, [] { return make<View>(); });
    }
    template <class View>
    Ref<View> dequeueReusableSupplementary(const QString& kind, const QString& identifier) {
        return as<View>(sectionViews.take(kind, identifier));
    }

    // Forgets the selection, and asks for everything again at the next layout.
    void reloadData();
    int numberOfSections();
    int numberOfItems(int section);
    // While a finger carries an item about, the others make room for it: which one stands at a place, and how many
    // places there are. For layouts.
    IndexPath itemAtPlace(IndexPath place) const;
    int numberOfPlaces(int section);

    // The data source changes within `changes`, which also tells what goes (by the old places) and what comes (by the
    // new ones). If that does not add up, the list loads anew.
    void performBatchUpdates(const std::function<void()>& changes, std::function<void(bool finished)> completion = {});
    void insertItems(const std::vector<IndexPath>& items, ItemAnimation animation = ItemAnimation::fade);
    void deleteItems(const std::vector<IndexPath>& items);
    void moveItem(IndexPath from, IndexPath to);
    void reloadItems(const std::vector<IndexPath>& items);
    void insertSections(const std::set<int>& sections);
    void deleteSections(const std::set<int>& sections);
    // The sections may hold another number of items then.
    void reloadSections(const std::set<int>& sections);
    void moveSection(int from, int to);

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

    // Fills the view behind the items, and stays where they scroll.
    const Ref<UIView>& backgroundView() const { return background; }
    void setBackgroundView(const Ref<UIView>& view);
    // An item lights up a moment after the finger has come, since it may be about to scroll. Off: at once.
    bool delaysContentTouches = true;
    // Asks for the titles at the edge again. So does `reloadData`.
    void reloadSectionIndexTitles();

    void setContentInset(const UIEdgeInsets& insets) override;
    void layoutSubviews() override;
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches& touches, const UIEvent& event) override;
    // While actions are uncovered, any other touch covers them again.
    Ref<UIView> hitTest(CGPoint point) override;
    bool gestureRecognizerShouldBegin(const UIGestureRecognizer& recognizer) override;

    // The Tab key leads here, and so does a tap on an item. Arrows go from item to item, Return chooses one. Whoever
    // comes back finds the item again from which he went, or else the chosen one.
    bool remembersLastFocusedIndexPath = true;
    Ref<ListCell> focusedCell() const { return focused ? cellForItem(*focused) : nullptr; }
    // The one with the line around it or around one of its buttons. There is none after a tap.
    std::optional<IndexPath> itemOfKeys() const;
    // Whoever is at a button of an item comes to the item itself.
    void focus(IndexPath item);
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
    // For a strip at the edge; each title leads to its place.
    virtual QStringList askForIndexTitles() { return {}; }
    virtual void goToIndexTitle(int /*number*/) {}
    virtual void didMakeSectionIndex(SectionIndexView&) {}
    const Ref<SectionIndexView>& sectionIndex() const { return indexStrip; }

    // The places of the items. `arrange` prepares them and answers how much room all take.
    virtual CGSize arrange() = 0;
    virtual std::vector<ListElement> elementsIn(const CGRect& rect) = 0;
    // Something in this part is about to be seen.
    virtual void settle(const CGRect& /*rect*/) {}
    virtual CGRect frameOfPlace(IndexPath place) = 0;
    // Of the room between the insets.
    virtual bool mustArrangeFor(CGSize before, CGSize now) const = 0;
    virtual CGPoint offsetAfterChange(CGPoint proposed) { return proposed; }
    void setNeedsArrangement();

    // What the hand does.
    virtual bool maySelect() const { return allowsSelection; }
    virtual bool maySelectSeveral() const { return allowsMultipleSelection; }
    virtual void willDisplay(ListCell&, IndexPath) {}
    virtual void didEndDisplaying(ListCell&, IndexPath) {}
    virtual void willDisplaySectionView(UIView&, ListElement::Kind, int /*section*/) {}
    virtual void didEndDisplayingSectionView(UIView&, ListElement::Kind, int /*section*/) {}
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
    // What a swipe to the right uncovers, from the left.
    virtual std::vector<UISwipeAction> leadingSwipeActionsFor(IndexPath) { return {}; }
    virtual void willUncover(IndexPath) {}
    // None if the item has gone meanwhile.
    virtual void didCover(std::optional<IndexPath>) {}
    // As if a hand had uncovered what lies on the right.
    void uncoverActions(IndexPath item);
    void coverActions();

    // Two fingers select all that they pass, if they may begin there.
    virtual bool mayGather(IndexPath) { return false; }
    virtual void didBeginGathering(IndexPath) {}
    virtual void didEndGathering() {}

    // What the keys do.
    virtual bool mayFocus(IndexPath) { return true; }
    virtual bool mayMoveFocus(std::optional<IndexPath> /*from*/, std::optional<IndexPath> /*to*/) { return true; }
    virtual void didMoveFocus(std::optional<IndexPath> /*from*/, std::optional<IndexPath> /*to*/) {}
    // Where they arrive, whatever the list remembers.
    virtual std::optional<IndexPath> preferredFocus() { return std::nullopt; }

    // A finger, whose places are in the window, carries an item.
    void lift(IndexPath item, CGPoint finger, const UIColor& surface, bool staysInColumn);
    const std::optional<IndexPath>& carriedItem() const { return carried; }
    const Ref<CarriedItem>& carriedPicture() const { return picture; }
    // By the finger, or because the list scrolls below it.
    virtual void carriedItemMoved() {}
    // The others stand as if it had been put down there.
    void makeRoomAt(IndexPath place);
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
    // A selection that grows and shrinks with the way of two fingers.
    struct Gathering {
        IndexPath first;
        std::set<IndexPath> before;
        CGPoint finger;
        Ref<EdgeScrolling> scrolling;
    };

    void askForCounts();
    bool exists(IndexPath item) const;
    void showElements();
    void show(const Key& key, const ListElement& element);
    void hide(const Key& key, const Ref<UIView>& view);
    void retire(const Key& key, const Ref<UIView>& view);
    void placeFixedViews();
    void followItems(const ListChange& change);
    void followViews(Batch& batch);
    void animateChanges(Batch& batch, std::function<void(bool)> completion);

    Ref<ListCell> cellUnder(const UITouches& touches) const;
    void press(const Ref<ListCell>& cell);
    void highlight(ListCell& cell, bool isHighlighted);
    void choose(IndexPath item);
    bool maySweep();
    void swept(UIPanGestureRecognizer& recognizer);
    bool uncover(IndexPath item, SwipedCell::Side side);
    void cover();
    void gathered(UIPanGestureRecognizer& recognizer);
    void gatherUpToFinger();
    std::optional<IndexPath> next(IndexPath item, int step) const;
    std::optional<IndexPath> neighbour(IndexPath item, UIKey::Code way);
    // By the keys, within an item.
    Ref<UIControl> reachedButton() const;
    bool goToSameButton(UIKey::Code way);
    bool goToNextList(const UIKey& key) const;
    void showFocus();
    IndexPath placeOf(IndexPath item) const;
    void land();
    void endCarrying();

    CellPool pool;
    SectionViewPool sectionViews;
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
    bool isFingerThere = false;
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
    const Ref<UIPanGestureRecognizer> gather;
    std::optional<Gathering> gathering;

    Ref<UIView> background;
    Ref<SectionIndexView> indexStrip;
};
