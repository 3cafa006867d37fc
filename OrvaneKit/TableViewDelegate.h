#pragma once

#include "OrvaneKit/ScrollViewDelegate.h"
#include "platform/ui/IndexPath.h"
#include "platform/ui/SwipedCell.h"

#include <QString>

class UITableView;
class UITableViewCell;

// What a table tells and asks beside what every scroll view does.
struct TableViewDelegate : ScrollViewDelegate {
    // One, if there is no closure.
    std::function<int()> numberOfSections;
    std::function<int(int section)> numberOfRows;
    std::function<Ref<UITableViewCell>(IndexPath)> cellForRow;
    std::function<void(UITableViewCell&, IndexPath)> willDisplay;

    // Headers and footers are a view, or a title in the usual look. Without a height of their own they get what they
    // ask for.
    std::function<QString(int section)> titleForHeaderInSection;
    std::function<QString(int section)> titleForFooterInSection;
    std::function<Ref<UIView>(int section)> viewForHeaderInSection;
    std::function<Ref<UIView>(int section)> viewForFooterInSection;

    std::function<double(IndexPath)> heightForRowAt;
    std::function<double(int section)> heightForHeaderInSection;
    std::function<double(int section)> heightForFooterInSection;

    // Of a finger on the row. With no it cannot be chosen by it either.
    std::function<bool(IndexPath)> shouldHighlightRowAt;
    std::function<void(IndexPath)> didHighlightRowAt;
    std::function<void(IndexPath)> didUnhighlightRowAt;
    // The row that is taken in place of the one that was tapped. None stands for that one.
    std::function<std::optional<IndexPath>(IndexPath)> willSelectRowAt;
    std::function<std::optional<IndexPath>(IndexPath)> willDeselectRowAt;
    std::function<void(IndexPath)> didSelectRowAt;
    std::function<void(IndexPath)> didDeselectRowAt;

    // What a swipe to the left uncovers. Without actions of their own, rows that can be edited can be deleted, if there
    // is a closure for that.
    std::function<bool(IndexPath)> canEditRowAt;
    std::function<std::vector<UISwipeAction>(IndexPath)> editActionsForRowAt;
    std::function<void(IndexPath)> commitDeletion;

    // In editing mode.
    std::function<bool(IndexPath)> canMoveRowAt;
    std::function<IndexPath(IndexPath from, IndexPath proposed)> targetIndexPathForMoveFromRowAt;
    std::function<void(IndexPath from, IndexPath to)> moveRowAt;
};

// As for every scroll view. The table then loads anew.
UITableView& updateWithHandler(UITableView& table, const std::function<void(TableViewDelegate&)>& handler);
void clearClosureDelegates(UITableView& table);
