#include "platform/ui/UITableViewCell.h"

namespace {

constexpr double lineWidth = 0.5, handleWidth = 44;

} // namespace

UITableViewCell::UITableViewCell(const CGRect& frame)
    : ListCell(frame) {
    setClipsToBounds(true);
    contentView()->setAutoresizingMask(0);
    for (const auto& view : {state, line}) {
        view->setUserInteractionEnabled(false);
        view->setBackgroundColor(UIColor::gray(1, 0.08));
    }
    state->setHidden(true);
    insertSubview(state, 0);
    addSubview(line);
    place();
}

void UITableViewCell::setSelectionStyle(SelectionStyle next) {
    selectionStyle = next;
    showState();
}

void UITableViewCell::setSeparatorInset(const UIEdgeInsets& insets) {
    lineInset = insets;
    place();
}

void UITableViewCell::setHandleHeight(double height) {
    handleHeight = height;
    place();
}

void UITableViewCell::setSelected(bool isSelected) {
    ListCell::setSelected(isSelected);
    showState();
}

void UITableViewCell::setHighlighted(bool isHighlighted) {
    ListCell::setHighlighted(isHighlighted);
    showState();
}

void UITableViewCell::showState() {
    state->setHidden(selectionStyle == SelectionStyle::none || !(isSelected() || isHighlighted()));
}

void UITableViewCell::setReorderHandle(const Ref<UIView>& next, bool isLeft) {
    if (handle == next && isHandleLeft == isLeft) return;
    if (handle && handle != next) handle->removeFromSuperview();
    handle = next;
    isHandleLeft = isLeft;
    if (handle) addSubview(handle);
    place();
}

void UITableViewCell::setFrame(const CGRect& frame) {
    ListCell::setFrame(frame);
    place();
}

void UITableViewCell::setBounds(const CGRect& bounds) {
    ListCell::setBounds(bounds);
    place();
}

void UITableViewCell::place() {
    const CGSize size = bounds().size;
    const double left = handle && isHandleLeft ? handleWidth : 0, right = handle && !isHandleLeft ? handleWidth : 0;
    if (handle)
        handle->setFrame(
            {isHandleLeft ? 0 : size.width - handleWidth, 0, handleWidth, std::min(size.height, handleHeight)});
    contentView()->setFrame({left, 0, std::max(size.width - left - right, 0.0), size.height});
    state->setFrame({{}, size});
    const double from = left + lineInset.left;
    line->setFrame({from, size.height - lineWidth, std::max(size.width - lineInset.right - from, 0.0), lineWidth});
}
