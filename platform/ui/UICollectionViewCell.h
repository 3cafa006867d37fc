#pragma once

#include "platform/ui/ListCell.h"

// Shows one item of a collection view, and gives way a little under a finger.
class UICollectionViewCell : public ListCell {
public:
    using ListCell::ListCell;

    void setHighlighted(bool isHighlighted) override;
};
