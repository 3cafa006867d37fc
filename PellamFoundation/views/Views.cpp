#include "PellamFoundation/views/Views.h"

#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIView.h"

void fillSuperview(UIView& view) {
    view.setFrame(view.superview()->bounds());
    view.setAutoresizingMask(UIViewAutoresizing::flexibleSize);
}

void selectAllItems(UICollectionView& list, bool animated) {
    for (int section = 0; section < list.numberOfSections(); ++section) {
        for (int item = 0; item < list.numberOfItems(section); ++item)
            list.selectItem(IndexPath(item, section), animated);
    }
}
