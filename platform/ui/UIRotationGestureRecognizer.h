#pragma once

#include "platform/ui/UIGestureRecognizer.h"

// Two fingers that turn around each other, by more than 3 degrees.
class UIRotationGestureRecognizer : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    // Radians, clockwise, since the fingers came down or since it was last set.
    double rotation() const { return turned; }
    void setRotation(double rotation) { turned = rotation; }

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void reset() override;

private:
    double angle() const;

    double turned = 0;
    double lastAngle = 0;
};
