#include "PellamComponents/PassThroughView.h"

#include <algorithm>

namespace {

bool isOnSubview(const UIView& view, CGPoint point) {
    return std::any_of(view.subviews().begin(), view.subviews().end(), [&](const Ref<UIView>& each) {
        return !each->isHidden() && each->alpha() > 0 && each->isUserInteractionEnabled() &&
               each->pointInside(view.convertTo(each.get(), point));
    });
}

} // namespace

bool PassThroughView::pointInside(CGPoint point) const {
    return isOnSubview(*this, point);
}

bool PassThroughStackView::pointInside(CGPoint point) const {
    return isOnSubview(*this, point);
}
