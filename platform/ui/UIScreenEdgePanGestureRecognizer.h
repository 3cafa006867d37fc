#pragma once

#include "platform/ui/UIPanGestureRecognizer.h"

// A drag that comes in from the left edge of the screen: the way back.
class UIScreenEdgePanGestureRecognizer : public UIPanGestureRecognizer {
public:
    using UIPanGestureRecognizer::UIPanGestureRecognizer;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
};
