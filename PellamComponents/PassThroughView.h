#pragma once

#include "platform/ui/UIStackView.h"

// Holds floating controls. It takes no touches for itself: between the controls they go to what lies behind, and a
// control that sticks out gets its own.
class PassThroughView : public UIView {
public:
    using UIView::UIView;
    bool pointInside(CGPoint point) const override;
};

// The same for a row.
class PassThroughStackView : public UIStackView {
public:
    using UIStackView::UIStackView;
    bool pointInside(CGPoint point) const override;
};
