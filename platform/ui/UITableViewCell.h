#pragma once

#include "platform/ui/ListCell.h"

#include <limits>

// A row of a table. In editing mode one that can be moved has a handle beside its contents.
class UITableViewCell : public ListCell {
public:
    enum class SelectionStyle { none, default_ };

    explicit UITableViewCell(const CGRect& frame = {});

    // Whether the row itself shows that it is pressed or chosen.
    void setSelectionStyle(SelectionStyle style);
    // Where the line below the contents begins and ends.
    void setSeparatorInset(const UIEdgeInsets& insets);
    // Of a high row: only its upper part has the handle.
    void setHandleHeight(double height);
    bool hasReorderHandle() const { return handle != nullptr; }

    void setSelected(bool isSelected) override;
    void setHighlighted(bool isHighlighted) override;
    void setFrame(const CGRect& frame) override;
    void setBounds(const CGRect& bounds) override;

private:
    friend class UITableView;
    void setReorderHandle(const Ref<UIView>& handle, bool isLeft);
    void showState();
    void place();

    const Ref<UIView> state = make<UIView>();
    const Ref<UIView> line = make<UIView>();
    SelectionStyle selectionStyle = SelectionStyle::default_;
    UIEdgeInsets lineInset{0, 16, 0, 0};
    Ref<UIView> handle;
    bool isHandleLeft = false;
    double handleHeight = std::numeric_limits<double>::infinity();
};
