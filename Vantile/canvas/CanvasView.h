#pragma once

#include "platform/ui/UIView.h"

// The page. Fingers beside it are on it, too: so an item can be caught again that was dragged out.
class CanvasView final : public UIView {
public:
    using UIView::UIView;

    bool pointInside(CGPoint point) const override {
        return superview() && superview()->bounds().contains(convertTo(superview(), point));
    }
};
