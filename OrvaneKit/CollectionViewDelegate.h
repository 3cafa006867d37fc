#pragma once

#include "OrvaneKit/ScrollViewDelegate.h"
#include "platform/ui/IndexPath.h"

class UICollectionView;
class UICollectionViewCell;

// What a collection view tells and asks beside what every scroll view does.
struct CollectionViewDelegate : ScrollViewDelegate {
    // One, if there is no closure.
    std::function<int()> numberOfSectionsIn;
    std::function<int(int section)> numberOfItemsInSection;
    std::function<Ref<UICollectionViewCell>(IndexPath)> cellForItemAt;
    std::function<Ref<UIView>(int section)> viewForHeaderInSection;
    std::function<void(UICollectionViewCell&, IndexPath)> willDisplay;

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

    // In place of what a flow layout says for all.
    std::function<CGSize(IndexPath)> sizeForItemAt;
    std::function<UIEdgeInsets(int section)> insetForSectionAt;
    std::function<double(int section)> minimumLineSpacingForSectionAt;
    std::function<double(int section)> minimumInteritemSpacingForSectionAt;
    std::function<CGSize(int section)> referenceSizeForHeaderInSection;
};

// As for every scroll view. The collection view then loads anew.
UICollectionView& updateWithHandler(UICollectionView& collection,
                                    const std::function<void(CollectionViewDelegate&)>& handler);
void clearClosureDelegates(UICollectionView& collection);
