#pragma once

#include "platform/ui/UIView.h"

// Shows one item of a list. When that is out of sight, the cell serves for another one.
class ListCell : public UIView {
public:
    explicit ListCell(const CGRect& frame = {});

    // Fills the cell, but for what the list itself puts beside it.
    const Ref<UIView>& contentView() const { return contents; }

    // Set by the list: by its own record each time that the cell gets an item, and then by the hand.
    bool isSelected() const { return selected; }
    virtual void setSelected(bool isSelected) { selected = isSelected; }
    // A finger is on the cell.
    bool isHighlighted() const { return highlighted; }
    virtual void setHighlighted(bool isHighlighted) { highlighted = isHighlighted; }

    // All that the cell shows moves aside, as for the actions of a swipe.
    virtual void shiftContents(double way) { contents->setTransform(CGAffineTransform::translation(way, 0)); }

    // The mouse learns its accessibility label by resting there: for pictures that have a name.
    bool tellsName = false;

    // Forgets the last item.
    virtual void prepareForReuse() {}
    const QString& reuseIdentifier() const { return identifier; }

private:
    friend class CellPool;

    const Ref<UIView> contents;
    QString identifier;
    bool selected = false;
    bool highlighted = false;
};
