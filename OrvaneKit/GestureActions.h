#pragma once

#include "platform/foundation/Object.h"

#include <concepts>
#include <functional>

class UIGestureRecognizer;
class UILongPressGestureRecognizer;
class UIPanGestureRecognizer;
class UIPinchGestureRecognizer;
class UIRotationGestureRecognizer;
class UIScreenEdgePanGestureRecognizer;
class UISwipeGestureRecognizer;
class UITapGestureRecognizer;
class UIView;

// Calls back each time that the recogniser begins, changes or ends. A later closure takes the place of an earlier one.
void onGestureRecognized(UIGestureRecognizer& recognizer, std::function<void(UIGestureRecognizer&)> callback);

// A recogniser with a closure, for a view still to be chosen.
template <std::derived_from<UIGestureRecognizer> Recognizer>
Ref<Recognizer> gesture(std::function<void(Recognizer&)> callback) {
    const auto recognizer = make<Recognizer>();
    onGestureRecognized(*recognizer, [callback = std::move(callback)](UIGestureRecognizer& recognized) {
        callback(static_cast<Recognizer&>(recognized));
    });
    return recognizer;
}

// The same, added to a view. That must take touches; for taps it is made to.
Ref<UITapGestureRecognizer> addTapGesture(UIView& view, std::function<void(UITapGestureRecognizer&)> callback,
                                          int taps = 1, int touches = 1);
Ref<UILongPressGestureRecognizer> addLongPressGesture(UIView& view,
                                                      std::function<void(UILongPressGestureRecognizer&)> callback,
                                                      double minimumPressDuration = 0.5, double allowableMovement = 10,
                                                      int touches = 1, int tapsBefore = 0);
// For the direction see UISwipeDirection.
Ref<UISwipeGestureRecognizer> addSwipeGesture(UIView& view, unsigned direction,
                                              std::function<void(UISwipeGestureRecognizer&)> callback, int touches = 1);
Ref<UIPanGestureRecognizer> addPanGesture(UIView& view, std::function<void(UIPanGestureRecognizer&)> callback,
                                          int minimumTouches = 1, int maximumTouches = 1);
// For the edges see UIRectEdge.
Ref<UIScreenEdgePanGestureRecognizer>
addScreenEdgePanGesture(UIView& view, unsigned edges, std::function<void(UIScreenEdgePanGestureRecognizer&)> callback);
Ref<UIPinchGestureRecognizer> addPinchGesture(UIView& view, std::function<void(UIPinchGestureRecognizer&)> callback);
Ref<UIRotationGestureRecognizer> addRotationGesture(UIView& view,
                                                    std::function<void(UIRotationGestureRecognizer&)> callback);
