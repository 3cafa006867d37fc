#pragma once

#include "OrvaneKit/ScrollViewDelegate.h"
#include "platform/ui/IndexPath.h"
#include "platform/ui/SwipedCell.h"
#include "platform/ui/UIEditAction.h"
#include "platform/ui/UITableViewCell.h"

#include <QString>

class UITableView;

// What a table tells and asks beside what every scroll view does.
struct TableViewDelegate : ScrollViewDelegate {
    // One, if there is no closure.
    std::function<int()> numberOfSections;
    std::function<int(int section)> numberOfRows;
    std::function<Ref<UITableViewCell>(IndexPath)> cellForRow;
    // A cell or another view comes into sight, and leaves it.
    std::function<void(UITableViewCell&, IndexPath)> willDisplay;
    std::function<void(UIView&, int section)> willDisplayHeaderView;
    std::function<void(UIView&, int section)> willDisplayFooterView;
    std::function<void(UITableViewCell&, IndexPath)> didEndDisplaying;
    std::function<void(UIView&, int section)> didEndDisplayingHeaderView;
    std::function<void(UIView&, int section)> didEndDisplayingFooterView;

    // Headers and footers are a view, or a title in the usual look. Without a height of their own they get what they
    // ask for.
    std::function<QString(int section)> titleForHeaderInSection;
    std::function<QString(int section)> titleForFooterInSection;
    std::function<Ref<UIView>(int section)> viewForHeaderInSection;
    std::function<Ref<UIView>(int section)> viewForFooterInSection;

    std::function<double(IndexPath)> heightForRowAt;
    std::function<double(int section)> heightForHeaderInSection;
    std::function<double(int section)> heightForFooterInSection;
    // Count until the real height is needed. That is then asked for, and what is in sight stays where it is.
    std::function<double(IndexPath)> estimatedHeightForRowAt;
    std::function<double(int section)> estimatedHeightForHeaderInSection;
    std::function<double(int section)> estimatedHeightForFooterInSection;

    // Moves the contents to the right by 10 points each.
    std::function<int(IndexPath)> indentationLevelForRowAt;
    // Of a cell with a detail button.
    std::function<void(IndexPath)> accessoryButtonTappedForRowWith;

    // Of a finger on the row. With no it cannot be chosen by it either.
    std::function<bool(IndexPath)> shouldHighlightRowAt;
    std::function<void(IndexPath)> didHighlightRowAt;
    std::function<void(IndexPath)> didUnhighlightRowAt;
    // The row that is taken in place of the one that was tapped. None stands for that one.
    std::function<std::optional<IndexPath>(IndexPath)> willSelectRowAt;
    std::function<std::optional<IndexPath>(IndexPath)> willDeselectRowAt;
    std::function<void(IndexPath)> didSelectRowAt;
    std::function<void(IndexPath)> didDeselectRowAt;

    // What a swipe to the right and to the left uncovers.
    std::function<std::vector<UISwipeAction>(IndexPath)> leadingSwipeActionsConfigurationForRowAt;
    std::function<std::vector<UISwipeAction>(IndexPath)> trailingSwipeActionsConfigurationForRowAt;
    // The same to the left, for rows that can be edited. Without actions of their own they can be deleted, if there is
    // `commit`.
    std::function<bool(IndexPath)> canEditRowAt;
    std::function<std::vector<UISwipeAction>(IndexPath)> editActionsForRowAt;
    // None stands for the usual word.
    std::function<std::optional<QString>(IndexPath)> titleForDeleteConfirmationButtonForRowAt;
    // Actions are uncovered, and covered again; by then the row may have gone.
    std::function<void(IndexPath)> willBeginEditingRowAt;
    std::function<void(std::optional<IndexPath>)> didEndEditingRowAt;

    // In editing mode. Rows have a round minus before them, or what the first closure says, if there is `commit`, and a
    // handle, if there is `moveRowAt`.
    std::function<UITableViewCell::EditingStyle(IndexPath)> editingStyleForRowAt;
    std::function<bool(IndexPath)> shouldIndentWhileEditingRowAt;
    std::function<void(UITableViewCell::EditingStyle, IndexPath)> commit;
    std::function<bool(IndexPath)> canMoveRowAt;
    std::function<IndexPath(IndexPath from, IndexPath proposed)> targetIndexPathForMoveFromRowAt;
    std::function<void(IndexPath from, IndexPath to)> moveRowAt;

    // A menu with those of cut, copy and paste that can be done to a row.
    std::function<bool(IndexPath)> shouldShowMenuForRowAt;
    std::function<bool(UIEditAction, IndexPath)> canPerformAction;
    std::function<void(UIEditAction, IndexPath)> performAction;

    // The way of the keys through the rows. None is outside of the table.
    std::function<bool(IndexPath)> canFocusRowAt;
    std::function<bool(std::optional<IndexPath> from, std::optional<IndexPath> to)> shouldUpdateFocus;
    std::function<void(std::optional<IndexPath> from, std::optional<IndexPath> to)> didUpdateFocus;
    // Where the Tab key arrives.
    std::function<std::optional<IndexPath>()> indexPathForPreferredFocusedView;

    // Short titles at the right edge. Without the second closure each goes to the section of its number.
    std::function<QStringList()> sectionIndexTitles;
    std::function<int(const QString& title, int index)> sectionForSectionIndexTitle;

    // Whether a drag with two fingers, or the middle button, selects all rows that it passes.
    std::function<bool(IndexPath)> shouldBeginMultipleSelectionInteractionAt;
    std::function<void(IndexPath)> didBeginMultipleSelectionInteractionAt;
    std::function<void()> didEndMultipleSelectionInteraction;
};

// As for every scroll view. The table then loads anew.
UITableView& updateWithHandler(UITableView& table, const std::function<void(TableViewDelegate&)>& handler);
void clearClosureDelegates(UITableView& table);
