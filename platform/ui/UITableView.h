#pragma once

#include "platform/ui/ListView.h"
#include "platform/ui/UITableViewCell.h"

class UITableView;

class UITableViewDataSource {
public:
    virtual int numberOfSections(UITableView&) { return 1; }
    virtual int numberOfRows(UITableView&, int section) = 0;
    virtual Ref<UITableViewCell> cellForRow(UITableView&, IndexPath row) = 0;

    // In editing mode.
    virtual bool canMoveRow(UITableView&, IndexPath) { return true; }
    // After each drag that got as far as a proposal, also when the row ends where it was.
    virtual void moveRow(UITableView&, IndexPath /*from*/, IndexPath /*to*/) {}

protected:
    ~UITableViewDataSource() = default;
};

class UITableViewDelegate : public virtual UIScrollViewDelegate {
public:
    virtual double heightForRow(UITableView& table, IndexPath row);
    // Sections have a view above and below their rows if it has a height.
    virtual double heightForHeader(UITableView&, int /*section*/) { return 0; }
    virtual Ref<UIView> viewForHeader(UITableView&, int /*section*/) { return nullptr; }
    virtual double heightForFooter(UITableView&, int /*section*/) { return 0; }
    virtual Ref<UIView> viewForFooter(UITableView&, int /*section*/) { return nullptr; }

    virtual void willDisplayCell(UITableView&, UITableViewCell&, IndexPath) {}
    // Of a finger on the row. With no it cannot be chosen by it either.
    virtual bool shouldHighlightRow(UITableView&, IndexPath) { return true; }
    virtual void didHighlightRow(UITableView&, IndexPath) {}
    virtual void didUnhighlightRow(UITableView&, IndexPath) {}
    // The answer is selected in the place of the row that was tapped; none leaves all as it is.
    virtual std::optional<IndexPath> willSelectRow(UITableView&, IndexPath row) { return row; }
    // By a tap, where several can be selected.
    virtual std::optional<IndexPath> willDeselectRow(UITableView&, IndexPath row) { return row; }
    // Again each time that a selected row is tapped, unless several can be selected.
    virtual void didSelectRow(UITableView&, IndexPath) {}
    virtual void didDeselectRow(UITableView&, IndexPath) {}
    virtual Ref<UIContextMenuConfiguration> contextMenuForRow(UITableView&, IndexPath, CGPoint) { return nullptr; }
    // What a swipe to the left uncovers, from the right.
    virtual std::vector<UISwipeAction> swipeActionsForRow(UITableView&, IndexPath) { return {}; }
    // While a row is dragged, each time that it comes to another place. It is shown at the answer,
    // which lies in the same section.
    virtual IndexPath targetForMove(UITableView&, IndexPath /*from*/, IndexPath proposed) { return proposed; }

protected:
    ~UITableViewDelegate() = default;
};

// Rows below each other. The delegate is that of the scroll view.
class UITableView : public ListView {
public:
    explicit UITableView(const CGRect& frame = {});

    Weak<UITableViewDataSource> dataSource;
    // What `delegate` is, if it answers for tables.
    Ref<UITableViewDelegate> tableDelegate() const;

    // Of rows for which the delegate does not answer.
    double rowHeight() const { return height; }
    void setRowHeight(double height);

    // Rows that can be moved have a handle.
    bool isEditing() const { return editing; }
    void setEditing(bool isEditing);
    bool allowsSelectionDuringEditing = false;
    bool showsHandlesOnLeft() const { return handlesOnLeft; }
    void setShowsHandlesOnLeft(bool areLeft);

protected:
    int askNumberOfSections() override;
    int askNumberOfItems(int section) override;
    Ref<ListCell> askForCell(IndexPath row) override;
    Ref<UIView> askForSectionView(const ListElement& element) override;
    CGSize arrange() override;
    std::vector<ListElement> elementsIn(const CGRect& rect) override;
    CGRect frameOfPlace(IndexPath place) override;
    bool mustArrangeFor(CGSize before, CGSize now) const override { return before.width != now.width; }
    bool maySelect() const override;
    void willDisplay(ListCell& cell, IndexPath row) override;
    bool mayHighlight(IndexPath row) override;
    void didHighlight(IndexPath row, bool isHighlighted) override;
    std::optional<IndexPath> willSelect(IndexPath row) override;
    std::optional<IndexPath> willDeselect(IndexPath row) override;
    void didSelect(IndexPath row) override;
    void didDeselect(IndexPath row) override;
    Ref<UIContextMenuConfiguration> menuFor(IndexPath row, CGPoint place) override;
    std::vector<UISwipeAction> swipeActionsFor(IndexPath row) override;
    void carriedItemMoved() override;

private:
    friend class ReorderHandle;
    void dragged(const UITableViewCell& cell, UILongPressGestureRecognizer& recognizer);
    void propose(IndexPath place);
    void showHandle(UITableViewCell& cell, IndexPath row);

    double height = 52;
    bool editing = false;
    bool handlesOnLeft = false;
    // From top to bottom.
    std::vector<ListElement> elements;
    // The one that is dragged, whose cell may serve another row meanwhile.
    Ref<UIView> handle;
    std::optional<IndexPath> proposed;
    IndexPath answer;
};
