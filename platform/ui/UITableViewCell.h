#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/ui/ListCell.h"

#include <limits>
#include <optional>

class RowMark;
class UIButton;
class UIImageView;

// The line below a row.
struct UITableViewSeparator {
    bool isShown = true;
    UIColor color = UIColor::gray(1, 0.08);
    // Where it begins and ends.
    UIEdgeInsets inset{0, 16, 0, 0};

    bool operator==(const UITableViewSeparator&) const = default;
};

// A row of a table. In editing mode the table puts what can be done to the row beside its contents.
class UITableViewCell : public ListCell {
public:
    enum class SelectionStyle { none, default_ };
    // What stands at the right edge: there is more behind the row; a button that tells about it; the row is chosen.
    enum class AccessoryType { none, disclosure, detailButton, checkmark };
    // In editing mode: whether the row can be deleted, or a new one be put in its place.
    enum class EditingStyle { none, delete_, insert };

    explicit UITableViewCell(const CGRect& frame = {});
    ~UITableViewCell() override;

    // Whether the row itself shows that it is pressed or chosen.
    void setSelectionStyle(SelectionStyle style);
    // Out of sight in editing mode.
    AccessoryType accessoryType() const { return accessoryKind; }
    void setAccessoryType(AccessoryType type);
    // Where the line below the contents begins and ends, if not as in the whole table.
    void setSeparatorInset(const UIEdgeInsets& insets);
    // Of a high row: only its upper part has the handle.
    void setHandleHeight(double height);
    bool hasReorderHandle() const { return handle != nullptr; }

    void setSelected(bool isSelected) override;
    void setHighlighted(bool isHighlighted) override;
    void shiftContents(double way) override;
    void setFrame(const CGRect& frame) override;
    void setBounds(const CGRect& bounds) override;

private:
    friend class UITableView;
    // What the table puts around the contents.
    struct Surroundings {
        bool isEditing = false;
        EditingStyle style = EditingStyle::none;
        // A circle in its place tells whether the row is chosen.
        bool hasChoice = false;
        bool isIndented = true;
        Ref<UIView> handle;
        bool isHandleLeft = false;
        int indentation = 0;
        UITableViewSeparator separator;
    };
    void surround(const Surroundings& next, bool animated = false);
    void putIn(const Ref<UIView>& part, bool isLeft);
    void takeOut(const Ref<UIView>& part, bool isLeft, bool animated);
    void showState();
    void place();

    const Ref<UIView> state = make<UIView>();
    const Ref<UIView> line = make<UIView>();
    SelectionStyle selectionStyle = SelectionStyle::default_;
    UITableViewSeparator separator;
    std::optional<UIEdgeInsets> lineInset;
    int indentation = 0;
    bool editing = false;
    Ref<UIView> handle;
    bool isHandleLeft = false;
    double handleHeight = std::numeric_limits<double>::infinity();
    Ref<RowMark> mark;
    bool isMarkIndented = true;
    AccessoryType accessoryKind = AccessoryType::none;
    Ref<UIView> accessory;
};
