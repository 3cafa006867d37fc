#pragma once

#include "platform/graphics/Geometry.h"
#include "platform/ui/UIViewControllerTransitioning.h"

// Lets the editor grow out of the cell of its project.
class PresentProjectAnimator final : public Object, public UIViewControllerAnimatedTransitioning {
public:
    // The cell, as it lies on the screen.
    explicit PresentProjectAnimator(const CGRect& originFrame)
        : originFrame(originFrame) {}

    void animateTransition(const Ref<UIViewControllerContextTransitioning>& context) override;

private:
    const CGRect originFrame;
};
