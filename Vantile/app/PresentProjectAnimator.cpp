/*
 * Places the new view, shrunk, over the cell it came from, then animates it to full size and
 * reports the end of the transition.
 */
#include "Vantile/app/PresentProjectAnimator.h"

#include "platform/ui/UIView.h"

namespace {

constexpr double duration = 0.3;

} // namespace

void PresentProjectAnimator::animateTransition(const Ref<UIViewControllerContextTransitioning>& context) {
    const auto& view = context->toView();
    // Read before the transform is set, because a transform changes what frame returns.
    const CGRect target = view->frame();
    view->setTransform(
        CGAffineTransform::scale(originFrame.width() / target.width(), originFrame.height() / target.height()));
    view->setCenter({originFrame.midX(), originFrame.midY()});
    view->setClipsToBounds(true);
    context->containerView()->addSubview(view);
    // The end handler runs later, so it holds its own copy of the context, not a reference to the
    // local one.
    UIView::animate(
        duration,
        [&] {
            view->setTransform({});
            view->setCenter({target.midX(), target.midY()});
        },
        [context](bool) { context->completeTransition(); });
}
