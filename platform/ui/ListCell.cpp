/*
 * Gives each cell a content view that fills it and changes size with it.
 */
#include "platform/ui/ListCell.h"

ListCell::ListCell(const CGRect& frame)
    : UIView(frame)
    , contents(make<UIView>(bounds())) {
    contents->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(contents);
}
