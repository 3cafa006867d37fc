#pragma once

#include "platform/ui/UIGestureRecognizer.h"

// The bits add up.
namespace UISwipeDirection {
constexpr unsigned right = 1, left = 2, up = 4, down = 8;
}

// One quick stroke.
class UISwipeGestureRecognizer : public UIGestureRecognizer {
public:
    using UIGestureRecognizer::UIGestureRecognizer;

    unsigned direction = UISwipeDirection::right;
    int numberOfTouchesRequired = 1;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
    void touchesMoved(const UITouches& touches, const UIEvent& event) override;

private:
    double began = 0;
};
