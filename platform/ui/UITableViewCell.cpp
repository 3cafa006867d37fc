/*
 * Lays out a table cell around its content view: a reorder handle and an editing mark at the
 * sides, an accessory at the right, a separator line below and a tint behind for selection.
 * Setters and `surround` only store what they are given and exchange views; `place` then computes
 * all frames anew from the stored values and the bounds. So whatever changes one of these values
 * has to end in `place`. Taps on the mark or the detail button go to the table, which is looked up
 * as the superview at that moment.
 */
#include "platform/ui/UITableViewCell.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/RowMark.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UITableView.h"

using namespace Qt::StringLiterals;

namespace {

// `handleWidth` is the width of the mark too, and the way that both travel when they come or go.
constexpr double lineWidth = 0.5, handleWidth = 44, partDuration = 0.25, indentationWidth = 10;
constexpr double accessoryWidth = 40;

Ref<UIView> symbol(const char* name, double size, const char* color) {
    const auto image = UIImage::system(QLatin1String(name));
    // The colour is drawn into the image, so the tint of the table does not change it.
    const auto view = make<UIImageView>(
        image->withTintColor(UIColor::named(QLatin1String(color)), UIImageRenderingMode::alwaysOriginal));
    view->setContentMode(UIViewContentMode::scaleAspectFit);
    view->setFrame({0, 0, size, size});
    return view;
}

} // namespace

UITableViewCell::UITableViewCell(const CGRect& frame)
    : ListCell(frame) {
    setClipsToBounds(true);
    // `place` alone decides the frame of the content view; resizing along with the cell would
    // interfere.
    contentView()->setAutoresizingMask(0);
    for (const auto& view : {state, line})
        view->setUserInteractionEnabled(false);
    state->setBackgroundColor(UIColor::gray(1, 0.08));
    line->setBackgroundColor(separator.color);
    state->setHidden(true);
    // At index 0 the tint lies behind the contents.
    insertSubview(state, 0);
    addSubview(line);
    // Virtual calls from the base constructor do not reach the overrides here, so the first layout
    // is done explicitly.
    place();
}

UITableViewCell::~UITableViewCell() = default;

void UITableViewCell::setSelectionStyle(SelectionStyle next) {
    selectionStyle = next;
    showState();
}

void UITableViewCell::setAccessoryType(AccessoryType type) {
    if (accessoryKind == type) return;
    accessoryKind = type;
    if (accessory) accessory->removeFromSuperview();
    accessory = nullptr;
    if (type == AccessoryType::disclosure) accessory = symbol("chevron.right", 16, "systemGray2");
    if (type == AccessoryType::checkmark) accessory = symbol("checkmark", 20, "systemYellow");
    if (type == AccessoryType::detailButton) {
        const auto button = make<UIButton>(CGRect(0, 0, accessoryWidth, accessoryWidth));
        button->setImage(UIImage::system(u"info.circle"_s));
        button->setTintColor(UIColor::named(u"systemYellow"_s));
        button->setAccessibilityLabel(localized("editor.more"));
        button->on(weakly(this, [](UITableViewCell& self) {
            // Does nothing while the cell is not directly inside a table.
            if (auto* table = dynamic_cast<UITableView*>(self.superview())) table->accessoryTapped(self);
        }));
        accessory = button;
    }
    if (accessory) addSubview(accessory);
    place();
}

void UITableViewCell::setSeparatorInset(const UIEdgeInsets& insets) {
    // From now on this wins over the inset that comes with the separator in `surround`.
    lineInset = insets;
    place();
}

void UITableViewCell::setHandleHeight(double height) {
    handleHeight = height;
    place();
}

void UITableViewCell::setSelected(bool isSelected) {
    ListCell::setSelected(isSelected);
    if (mark) mark->setChosen(isSelected);
    showState();
}

void UITableViewCell::setHighlighted(bool isHighlighted) {
    ListCell::setHighlighted(isHighlighted);
    showState();
}

void UITableViewCell::showState() {
    // Selection and highlight share one tint, so it goes only when both have ended, or at once
    // with style none.
    state->setHidden(selectionStyle == SelectionStyle::none || !(isSelected() || isHighlighted()));
}

void UITableViewCell::shiftContents(double way) {
    ListCell::shiftContents(way);
    for (const Ref<UIView>& part : {handle, Ref<UIView>(mark), accessory}) {
        // The transform is replaced, not added to, so `way` counts from the resting place and 0
        // brings the parts back. The line and the tint stay.
        if (part) part->setTransform(CGAffineTransform::translation(way, 0));
    }
}

// Editing

void UITableViewCell::surround(const Surroundings& next, bool animated) {
    // A choice circle takes precedence over the editing style. The kind matters only if `hasMark`
    // is true.
    const auto kind = next.hasChoice                        ? RowMark::Kind::choice
                      : next.style == EditingStyle::delete_ ? RowMark::Kind::delete_
                                                            : RowMark::Kind::insert;
    const bool hasMark = next.isEditing && (next.hasChoice || next.style != EditingStyle::none);
    const bool isSameMark = hasMark ? mark && mark->kind == kind : !mark;
    if (isSameMark && handle == next.handle && isHandleLeft == next.isHandleLeft && editing == next.isEditing &&
        isMarkIndented == next.isIndented && indentation == next.indentation && separator == next.separator)
        return;
    if (!isSameMark) {
        if (mark) takeOut(mark, true, animated);
        mark = hasMark ? make<RowMark>(kind, weakly(this,
                                                    [](UITableViewCell& self) {
                                                        if (auto* table = dynamic_cast<UITableView*>(self.superview()))
                                                            table->markTapped(self);
                                                    }))
                       : nullptr;
        if (mark) {
            // The row may have been selected before the mark existed.
            mark->setChosen(isSelected());
            putIn(mark, true);
        }
    }
    if (handle != next.handle) {
        // Leaves by the old side, so `isHandleLeft` may be updated only after this.
        if (handle) takeOut(handle, isHandleLeft, animated);
        handle = next.handle;
        if (handle) putIn(handle, next.isHandleLeft);
    }
    isHandleLeft = next.isHandleLeft;
    isMarkIndented = next.isIndented;
    editing = next.isEditing;
    indentation = next.indentation;
    separator = next.separator;
    line->setHidden(!separator.isShown);
    line->setBackgroundColor(separator.color);
    place();
}

// From beyond the edge, if its way to its place is shown.
void UITableViewCell::putIn(const Ref<UIView>& part, bool isLeft) {
    // The starting frame must not be animated itself. If `surround` runs inside an animation, the
    // later `place` makes the part slide in from here.
    performWithoutAnimation([&] {
        part->setFrame({isLeft ? -handleWidth : bounds().width(), 0, handleWidth, bounds().height()});
        addSubview(part);
    });
}

void UITableViewCell::takeOut(const Ref<UIView>& part, bool isLeft, bool animated) {
    if (!animated) return part->removeFromSuperview();
    // While it fades, the part is no longer the cell's handle or mark, so it must not take
    // touches. The completion holds a reference that keeps it until then.
    part->setUserInteractionEnabled(false);
    animate(
        partDuration,
        [&] {
            part->setFrame(part->frame().offsetBy(isLeft ? -handleWidth : handleWidth, 0));
            part->setAlpha(0);
        },
        [part](bool) { part->removeFromSuperview(); });
}

void UITableViewCell::setFrame(const CGRect& frame) {
    ListCell::setFrame(frame);
    place();
}

void UITableViewCell::setBounds(const CGRect& bounds) {
    ListCell::setBounds(bounds);
    place();
}

// Works inwards from both edges: `left` and `right` are the widths already taken. At a width of
// 320, with a handle on the right, an indented mark and indentation 1, `left` is 44 + 10 = 54 and
// `right` is 44, which leaves 222 for the contents.
void UITableViewCell::place() {
    const CGSize size = bounds().size;
    double left = 0, right = 0;
    if (handle) {
        (isHandleLeft ? left : right) = handleWidth;
        // In a cell higher than `handleHeight` the handle stays at the top.
        handle->setFrame(
            {isHandleLeft ? 0 : size.width - handleWidth, 0, handleWidth, std::min(size.height, handleHeight)});
    }
    if (mark) {
        mark->setFrame({left, 0, handleWidth, size.height});
        // Otherwise the contents do not make room and the mark overlaps their area.
        if (isMarkIndented) left += handleWidth;
    }
    if (accessory) {
        // In editing mode the accessory is only transparent and gives its room to the contents.
        accessory->setAlpha(editing ? 0 : 1);
        accessory->setCenter({size.width - right - accessoryWidth / 2, size.height / 2});
        if (!editing) right += accessoryWidth;
    }
    left += indentation * indentationWidth;
    contentView()->setFrame({left, 0, std::max(size.width - left - right, 0.0), size.height});
    state->setFrame({{}, size});
    const UIEdgeInsets& inset = lineInset ? *lineInset : separator.inset;
    const double from = left + inset.left;
    // Starts where the contents start but ignores `right`, so it runs on below a handle or
    // accessory at that side.
    line->setFrame({from, size.height - lineWidth, std::max(size.width - inset.right - from, 0.0), lineWidth});
}
