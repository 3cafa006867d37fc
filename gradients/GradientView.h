#pragma once

#include "platform/ui/UIView.h"

class CAGradientLayer;

// Two colours that run into one another behind the subviews.
class GradientView : public UIView {
public:
    explicit GradientView(const CGRect& frame = {});

    const UIColor& leftColor() const;
    void setLeftColor(const UIColor& color);
    const UIColor& rightColor() const;
    void setRightColor(const UIColor& color);

    // 0 runs to the right, 1 down, anything else from corner to corner.
    int leftToRight() const { return way; }
    void setLeftToRight(int way);

private:
    const Ref<CAGradientLayer> gradient;
    int way = 0;
};
