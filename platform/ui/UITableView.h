#pragma once

#include "platform/ui/ListView.h"
#include "platform/ui/UITableViewCell.h"

class UITableView;

class UITableViewDataSource {
public:
    virtual int numberOfSections(UITableView&) { return 1; }
    virtual int numberOfRows(UITableView&, int section) = 0;
    virtual Ref<UITableViewCell> cellForRow(UITableView&, IndexPath row) = 0;

    // Short titles in a strip at the right edge. A finger on one goes to its section: without an answer, to that of the
    // same number.
    virtual QStringList sectionIndexTitles(UITableView&) { return {}; }
    virtual int sectionForSectionIndexTitle(UITableView&, const QString& /*title*/, int index) { return index; }

    // In editing mode.
    virtual bool canMoveRow(UITableView&, IndexPath) { return true; }
    // After each drag that got as far as a proposal, also when the row ends where it was.
    virtual void moveRow(UITableView&, IndexPath /*from*/, IndexPath /*to*/) {}
    // The round plus of a row was pressed. A minus uncovers what a swipe does.
    virtual void insertRow(UITableView&, IndexPath) {}

protected:
    ~UITableViewDataSource() = default;
};

class UITableViewDelegate : public virtual UIScrollViewDelegate {
public:
    virtual double heightForRow(UITableView& table, IndexPath row);
    // Sections have a view above and below their rows if it has a height.
    virtual double heightForHeader(UITableView& table, int section);
    virtual Ref<UIView> viewForHeader(UITableView&, int /*section*/) { return nullptr; }
    virtual double heightForFooter(UITableView& table, int section);
    virtual Ref<UIView> viewForFooter(UITableView&, int /*section*/) { return nullptr; }
    // What counts until the real height is needed. None: that is asked for at once.
    virtual std::optional<double> estimatedHeightForRow(UITableView& table, IndexPath row);
    virtual std::optional<double> estimatedHeightForHeader(UITableView& table, int section);
    virtual std::optional<double> estimatedHeightForFooter(UITableView& table, int section);

    virtual void willDisplayCell(UITableView&, UITableViewCell&, IndexPath) {}
    virtual void didEndDisplayingCell(UITableView&, UITableViewCell&, IndexPath) {}
    virtual void willDisplayHeaderView(UITableView&, UIView&, int /*section*/) {}
    virtual void willDisplayFooterView(UITableView&, UIView&, int /*section*/) {}
    virtual void didEndDisplayingHeaderView(UITableView&, UIView&, int /*section*/) {}
    virtual void didEndDisplayingFooterView(UITableView&, UIView&, int /*section*/) {}
    // Moves the contents to the right by 10 points each.
    virtual int indentationLevelForRow(UITableView&, IndexPath) { return 0; }
    virtual void accessoryButtonTapped(UITableView&, IndexPath) {}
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
    // The same to the right, from the left.
    virtual std::vector<UISwipeAction> leadingSwipeActionsForRow(UITableView&, IndexPath) { return {}; }
    // Actions are uncovered, and covered again; by then the row may have gone.
    virtual void willBeginEditingRow(UITableView&, IndexPath) {}
    virtual void didEndEditingRow(UITableView&, std::optional<IndexPath>) {}

    // What stands before a row in editing mode, and whether its contents make room for that.
    virtual UITableViewCell::EditingStyle editingStyleForRow(UITableView&, IndexPath) {
        return UITableViewCell::EditingStyle::none;
    }
    virtual bool shouldIndentWhileEditingRow(UITableView&, IndexPath) { return true; }
    // While a row is dragged, each time that it comes to another place. It is shown at the answer.
    virtual IndexPath targetForMove(UITableView&, IndexPath /*from*/, IndexPath proposed) { return proposed; }

    // Whether two fingers that begin at the row select all rows that they pass.
    virtual bool shouldBeginMultipleSelectionInteraction(UITableView&, IndexPath) { return false; }
    virtual void didBeginMultipleSelectionInteraction(UITableView&, IndexPath) {}
    virtual void didEndMultipleSelectionInteraction(UITableView&) {}

    // The way of the keys through the rows. None is outside of the table.
    virtual bool canFocusRow(UITableView&, IndexPath) { return true; }
    virtual bool shouldUpdateFocus(UITableView&, std::optional<IndexPath> /*from*/, std::optional<IndexPath> /*to*/) {
        return true;
    }
    virtual void didUpdateFocus(UITableView&, std::optional<IndexPath> /*from*/, std::optional<IndexPath> /*to*/) {}
    virtual std::optional<IndexPath> indexPathForPreferredFocusedView(UITableView&) { return std::nullopt; }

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

    // Heights for which the delegate does not answer. An estimate of 0 is none.
    double rowHeight() const { return height; }
    void setRowHeight(double height) { set(this->height, height); }
    double sectionHeaderHeight() const { return headerHeight; }
    void setSectionHeaderHeight(double height) { set(headerHeight, height); }
    double sectionFooterHeight() const { return footerHeight; }
    void setSectionFooterHeight(double height) { set(footerHeight, height); }
    double estimatedRowHeight() const { return rowEstimate; }
    void setEstimatedRowHeight(double height) { set(rowEstimate, height); }
    double estimatedSectionHeaderHeight() const { return headerEstimate; }
    void setEstimatedSectionHeaderHeight(double height) { set(headerEstimate, height); }
    double estimatedSectionFooterHeight() const { return footerEstimate; }
    void setEstimatedSectionFooterHeight(double height) { set(footerEstimate, height); }

    // Above the first section and below the last one. They scroll along, as high as they are or ask to be.
    const Ref<UIView>& tableHeaderView() const { return head.view; }
    void setTableHeaderView(const Ref<UIView>& view) { set(head, view); }
    const Ref<UIView>& tableFooterView() const { return foot.view; }
    void setTableFooterView(const Ref<UIView>& view) { set(foot, view); }

    // Below each row.
    const UITableViewSeparator& separator() const { return line; }
    void setSeparator(const UITableViewSeparator& separator);

    // In editing mode, rows that can be moved have a handle.
    bool isEditing() const { return editing; }
    void setEditing(bool isEditing, bool animated = false);
    bool allowsSelectionDuringEditing = false;
    // Circles before the rows then tell which are chosen.
    bool allowsMultipleSelectionDuringEditing() const { return selectsInEditing; }
    void setAllowsMultipleSelectionDuringEditing(bool allows);
    bool showsHandlesOnLeft() const { return handlesOnLeft; }
    void setShowsHandlesOnLeft(bool areLeft);

    // To the selected row that is nearest to the middle of what is in sight.
    void scrollToNearestSelectedRow(ScrollPosition position, bool animated);

    // The strip of titles at the right edge. Without a colour it has the tint of the table.
    void setSectionIndexColor(const std::optional<UIColor>& color);
    void setSectionIndexBackgroundColor(const UIColor& color);
    // While a finger is on it.
    void setSectionIndexTrackingBackgroundColor(const std::optional<UIColor>& color);
    // Shorter tables have none.
    void setSectionIndexMinimumDisplayRowCount(int count);

protected:
    int askNumberOfSections() override;
    int askNumberOfItems(int section) override;
    Ref<ListCell> askForCell(IndexPath row) override;
    Ref<UIView> askForSectionView(const ListElement& element) override;
    QStringList askForIndexTitles() override;
    void goToIndexTitle(int number) override;
    void didMakeSectionIndex(SectionIndexView& index) override;
    CGSize arrange() override;
    void settle(const CGRect& rect) override;
    std::vector<ListElement> elementsIn(const CGRect& rect) override;
    CGRect frameOfPlace(IndexPath place) override;
    bool mustArrangeFor(CGSize before, CGSize now) const override { return before.width != now.width; }
    bool maySelect() const override;
    bool maySelectSeveral() const override { return allowsMultipleSelection || (editing && selectsInEditing); }
    void willDisplay(ListCell& cell, IndexPath row) override;
    void didEndDisplaying(ListCell& cell, IndexPath row) override;
    void willDisplaySectionView(UIView& view, ListElement::Kind kind, int section) override;
    void didEndDisplayingSectionView(UIView& view, ListElement::Kind kind, int section) override;
    bool mayHighlight(IndexPath row) override;
    void didHighlight(IndexPath row, bool isHighlighted) override;
    std::optional<IndexPath> willSelect(IndexPath row) override;
    std::optional<IndexPath> willDeselect(IndexPath row) override;
    void didSelect(IndexPath row) override;
    void didDeselect(IndexPath row) override;
    Ref<UIContextMenuConfiguration> menuFor(IndexPath row, CGPoint place) override;
    std::vector<UISwipeAction> swipeActionsFor(IndexPath row) override;
    std::vector<UISwipeAction> leadingSwipeActionsFor(IndexPath row) override;
    void willUncover(IndexPath row) override;
    void didCover(std::optional<IndexPath> row) override;
    bool mayGather(IndexPath row) override;
    void didBeginGathering(IndexPath row) override;
    void didEndGathering() override;
    bool mayFocus(IndexPath row) override;
    bool mayMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) override;
    void didMoveFocus(std::optional<IndexPath> from, std::optional<IndexPath> to) override;
    std::optional<IndexPath> preferredFocus() override;
    void carriedItemMoved() override;

private:
    friend class ReorderHandle;
    friend class UITableViewCell;
    // A view of the whole table.
    struct End {
        Ref<UIView> view;
        // None if it goes by the width.
        double height = 0;
    };

    void set(double& measure, double next);
    void set(End& end, const Ref<UIView>& view);
    double place(const End& end, double top, double width) const;
    bool measure(const CGRect& rect);

    void dragged(const UITableViewCell& cell, UILongPressGestureRecognizer& recognizer);
    void propose(IndexPath place);
    void surround(UITableViewCell& cell, IndexPath row, bool animated = false);
    void surroundRows(bool animated = false);
    void accessoryTapped(const UITableViewCell& cell);
    void markTapped(const UITableViewCell& cell);

    double height = 52, headerHeight = 0, footerHeight = 0;
    double rowEstimate = 0, headerEstimate = 0, footerEstimate = 0;
    End head, foot;
    UITableViewSeparator line;
    bool editing = false;
    bool selectsInEditing = false;
    bool handlesOnLeft = false;
    // From top to bottom.
    std::vector<ListElement> elements;
    // Which of the elements have an estimated height.
    std::vector<bool> estimated;
    // What has been near sight keeps its real height when all is arranged anew.
    std::set<std::pair<ListElement::Kind, IndexPath>> measured;
    // The one that is dragged, whose cell may serve another row meanwhile.
    Ref<UIView> handle;
    std::optional<IndexPath> proposed;
    IndexPath answer;

    std::optional<UIColor> indexColor, indexTrackingBackground;
    UIColor indexBackground;
    int leastRowsForIndex = 0;
};
