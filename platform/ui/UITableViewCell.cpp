#include "platform/ui/UITableViewCell.h"

namespace {

constexpr double lineWidth = 0.5, handleWidth = 44;

} // namespace

UITableViewCell::UITableViewCell(const CGRect& frame)
    : ListCell(frame) {
    using namespace UIViewAutoresizing;
    setClipsToBounds(true);
    for (const auto& view : {state, line}) {
        view->setUserInteractionEnabled(false);
        view->setBackgroundColor(UIColor::gray(1, 0.08));
    }
    state->setAutoresizingMask(flexibleSize);
    state->setHidden(true);
    insertSubview(state, 0);
    line->setAutoresizingMask(flexibleWidth | flexibleTopMargin);
    addSubview(line);
    place();
}

void UITableViewCell::setSelectionStyle(SelectionStyle next) {
    style = next;
    showState();
}

void UITableViewCell::setSeparatorInset(const UIEdgeInsets& insets) {
    lineInset = insets;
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
    state->setHidden(style == SelectionStyle::none || !(isSelected() || isHighlighted()));
}

void UITableViewCell::setReorderHandle(const Ref<UIView>& next, bool isLeft) {
    using namespace UIViewAutoresizing;
    if (handle == next && isHandleLeft == isLeft) return;
    if (handle && handle != next) handle->removeFromSuperview();
    handle = next;
    isHandleLeft = isLeft;
    if (handle) {
        handle->setAutoresizingMask(flexibleHeight | (isLeft ? 0 : flexibleLeftMargin));
        addSubview(handle);
    }
    place();
}

void UITableViewCell::place() {
    const CGSize size = bounds().size;
    const double left = handle && isHandleLeft ? handleWidth : 0, right = handle && !isHandleLeft ? handleWidth : 0;
    if (handle) handle->setFrame({isHandleLeft ? 0 : size.width - handleWidth, 0, handleWidth, size.height});
    contentView()->setFrame({left, 0, size.width - left - right, size.height});
    state->setFrame({{}, size});
    const double from = left + lineInset.left;
    line->setFrame({from, size.height - lineWidth, std::max(size.width - lineInset.right - from, 0.0), lineWidth});
}
