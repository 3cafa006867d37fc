#pragma once

#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UIView.h"

// Shade over a photo, from its top to its bottom, so that what stands on it can be read. Clear until it is needed.
inline Ref<UIView> scrim(double topAlpha, double bottomAlpha) {
    const auto gradient = make<CAGradientLayer>();
    gradient->setColors({UIColor::gray(0, topAlpha), UIColor::gray(0, bottomAlpha)});
    const auto view = make<UIView>(CGRect(), gradient);
    view->setUserInteractionEnabled(false);
    view->setAlpha(0);
    return view;
}
