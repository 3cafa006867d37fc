#pragma once

#include "platform/ui/UIGestureRecognizer.h"

// Two or more fingers that move apart or together, by at least 8 points.
class UIPinchGestureRecognizer : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    // Since the fingers came down, or since it was last set.
    double scale() const { return factor; }
    void setScale(double scale);

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void reset() override;

private:
    double spread() const;

    double factor = 1;
    double firstSpread = 0;
    // The spread at which the scale is 1.
    double unit = 0;
};
