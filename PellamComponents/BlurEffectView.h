#pragma once

#include "platform/foundation/Published.h"
#include "platform/ui/UIVisualEffectView.h"

// Glass that is as strong as one likes: at 0 it cannot be seen, at 1 it is that of its style.
class BlurEffectView final : public UIVisualEffectView {
public:
    using UIVisualEffectView::UIVisualEffectView;

    Published<double> radius = 0.5;
    Published<UIBlurEffect::Style> style = UIBlurEffect::Style::systemThickMaterialLight;

    void didMoveToSuperview() override;

private:
    void setupBlur(double radius, UIBlurEffect::Style style);

    Token changes;
};

// The glass behind panels that float.
class UIGlassBackdropView final : public UIVisualEffectView {
public:
    UIGlassBackdropView()
        : UIVisualEffectView(UIBlurEffect{UIBlurEffect::Style::dark}) {}
};
