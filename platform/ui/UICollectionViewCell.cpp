/*
 * Changes a cell's pressed look just when its highlight really changes; a repeated call does
 * nothing.
 */
#include "platform/ui/UICollectionViewCell.h"

#include "platform/ui/ControlLook.h"

void UICollectionViewCell::setHighlighted(bool isHighlighted) {
    if (isHighlighted == this->isHighlighted()) return;
    ListCell::setHighlighted(isHighlighted);
    showPressed(*layer(), *layer(), isHighlighted);
}
