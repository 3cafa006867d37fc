#pragma once

#include <functional>

class UIGestureRecognizer;
class UITouch;

// What a recogniser asks. Where there is no closure, it answers for itself.
struct GestureRecognizerDelegate {
    std::function<bool()> shouldBegin;
    std::function<bool(const UITouch&)> shouldReceiveTouch;
    std::function<bool(const UIGestureRecognizer& other)> shouldRecognizeSimultaneouslyWith;
    std::function<bool(const UIGestureRecognizer& other)> shouldRequireFailureOf;
    std::function<bool(const UIGestureRecognizer& other)> shouldBeRequiredToFailBy;
};

// Closures instead of a delegate, as for scroll views. What the recogniser does is another matter.
UIGestureRecognizer& updateWithHandler(UIGestureRecognizer& recognizer,
                                       const std::function<void(GestureRecognizerDelegate&)>& handler);
void clearClosureDelegates(UIGestureRecognizer& recognizer);
