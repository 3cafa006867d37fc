/*
 * Flies one image between two places over a black backdrop, whether a screen comes or goes. The
 * real screen is hidden during the flight, while a temporary backdrop and image view move in its
 * place. They are set to `from`, animated to `to` and removed before the transition is reported
 * complete.
 */
#include "OrvaneKit/KbImageViewerTransition.h"

#include "platform/ui/UIImageView.h"

void KbImageViewerTransition::animateTransition(const Ref<UIViewControllerContextTransitioning>& context) {
    const auto backdrop = make<UIView>(context->containerView()->bounds());
    backdrop->setBackgroundColor(UIColor::black());
    const auto flying = make<UIImageView>(image.image);
    flying->setContentMode(image.imageMode == KbImageInfo::ImageMode::aspectFit ? UIViewContentMode::scaleAspectFit
                                                                                : UIViewContentMode::scaleAspectFill);
    flying->setClipsToBounds(true);
    flying->layer()->setCornerRadius(cornerRadius);
    const auto stand = [=](const Place& place) {
        backdrop->setAlpha(place.darkness);
        flying->setFrame(place.frame);
    };

    // The screen itself shows only while nothing moves.
    const Ref<UIView> screen = context->toView() ? context->toView() : context->fromView();
    UIView::performWithoutAnimation([&] {
        screen->setHidden(true);
        // The start has to stand before the animation begins, since that runs from these values to
        // those of `to`.
        stand(from);
        context->containerView()->addSubview(backdrop);
        context->containerView()->addSubview(flying);
    });
    UIView::animate(
        duration, [&] { stand(to); },
        [=](bool) {
            screen->setHidden(false);
            // One that leaves must not flash up before it is taken away.
            if (!context->toView()) screen->setAlpha(0);
            backdrop->removeFromSuperview();
            flying->removeFromSuperview();
            // Comes last, when the screen has its final state and both temporary views are gone.
            context->completeTransition();
        });
}
