#pragma once

#include "platform/ui/UIPanGestureRecognizer.h"

// Of the screen. The bits add up.
namespace UIRectEdge {
constexpr unsigned top = 1, left = 2, bottom = 4, right = 8, all = 15;
}

// A drag that comes in from an edge of the screen. From the left it is the way back.
class UIScreenEdgePanGestureRecognizer : public UIPanGestureRecognizer {
public:
    using UIPanGestureRecognizer::UIPanGestureRecognizer;

    unsigned edges = UIRectEdge::left;

protected:
    void touchesBegan(const UITouches& touches, const UIEvent& event) override;
};
