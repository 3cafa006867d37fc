#pragma once

#include "OrvaneKit/ScrollViewDelegate.h"
#include "platform/ui/IndexPath.h"
#include "platform/ui/UIEditAction.h"

#include <QStringList>

#include <optional>

class UICollectionView;
class UICollectionViewCell;

// What a collection view tells and asks beside what every scroll view does.
struct CollectionViewDelegate : ScrollViewDelegate {
    // One, if there is no closure.
    std::function<int()> numberOfSectionsIn;
    std::function<int(int section)> numberOfItemsInSection;
    std::function<Ref<UICollectionViewCell>(IndexPath)> cellForItemAt;
    // A header or footer: `UICollectionView` has the names of both kinds.
    std::function<Ref<UIView>(const QString& kind, IndexPath)> viewForSupplementaryElementOfKind;
    // A cell or another view comes into sight, and leaves it.
    std::function<void(UICollectionViewCell&, IndexPath)> willDisplay;
    std::function<void(const QString& kind, IndexPath)> willDisplaySupplementaryView;
    std::function<void(UICollectionViewCell&, IndexPath)> didEndDisplaying;
    std::function<void(const QString& kind, IndexPath)> didEndDisplayingSupplementaryView;

    // Of a finger on the item. With no it cannot be chosen by it either.
    std::function<bool(IndexPath)> shouldHighlightItemAt;
    std::function<void(IndexPath)> didHighlightItemAt;
    std::function<void(IndexPath)> didUnhighlightItemAt;
    std::function<bool(IndexPath)> shouldSelectItemAt;
    std::function<bool(IndexPath)> shouldDeselectItemAt;
    std::function<void(IndexPath)> didSelectItemAt;
    std::function<void(IndexPath)> didDeselectItemAt;
    // Where to scroll when items come and go or the layout changes.
    std::function<CGPoint(CGPoint proposed)> targetContentOffsetForProposedContentOffset;

    // A menu with those of cut, copy and paste that can be done to an item.
    std::function<bool(IndexPath)> shouldShowMenuForItemAt;
    std::function<bool(UIEditAction, IndexPath)> canPerformAction;
    std::function<void(UIEditAction, IndexPath)> performAction;

    // The way of the keys through the items. None is outside of the view.
    std::function<bool(IndexPath)> canFocusItemAt;
    std::function<bool(std::optional<IndexPath> from, std::optional<IndexPath> to)> shouldUpdateFocusIn;
    std::function<void(std::optional<IndexPath> from, std::optional<IndexPath> to)> didUpdateFocusIn;
    // Where the Tab key arrives.
    std::function<std::optional<IndexPath>()> indexPathForPreferredFocusedViewIn;

    // A hold lifts the items that can be moved, and the others make room.
    std::function<bool(IndexPath)> canMoveItemAt;
    std::function<IndexPath(IndexPath from, IndexPath proposed)> targetIndexPathForMoveFromItemAt;
    std::function<void(IndexPath from, IndexPath to)> moveItemAt;

    // Short titles at the right edge. Without the second closure each goes to the section of its number.
    std::function<QStringList()> indexTitlesFor;
    std::function<IndexPath(const QString& title, int index)> indexPathForIndexTitle;

    // In place of what a flow layout says for all.
    std::function<CGSize(IndexPath)> sizeForItemAt;
    std::function<UIEdgeInsets(int section)> insetForSectionAt;
    std::function<double(int section)> minimumLineSpacingForSectionAt;
    std::function<double(int section)> minimumInteritemSpacingForSectionAt;
    std::function<CGSize(int section)> referenceSizeForHeaderInSection;
    std::function<CGSize(int section)> referenceSizeForFooterInSection;
};

// As for every scroll view. The collection view then loads anew.
UICollectionView& updateWithHandler(UICollectionView& collection,
                                    const std::function<void(CollectionViewDelegate&)>& handler);
void clearClosureDelegates(UICollectionView& collection);
