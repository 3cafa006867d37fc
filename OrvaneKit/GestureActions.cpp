/*
 * Lets gesture recognisers call closures, and puts such recognisers on views. Each of the
 * functions for one kind of gesture goes through add, which builds the recogniser with gesture,
 * adds it to the view and returns it, so that the caller can set more on it. gesture in turn
 * relies on onGestureRecognized, which keeps the closure in a GestureAction.
 */
#include "OrvaneKit/GestureActions.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "platform/ui/UILongPressGestureRecognizer.h"
#include "platform/ui/UIPinchGestureRecognizer.h"
#include "platform/ui/UIRotationGestureRecognizer.h"
#include "platform/ui/UIScreenEdgePanGestureRecognizer.h"
#include "platform/ui/UISwipeGestureRecognizer.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "platform/ui/UIView.h"

namespace {

struct GestureAction : Object {
    std::function<void(UIGestureRecognizer&)> run;
};

// The kind of recogniser is deduced from the closure's parameter, so callers need not name it.
template <class Recognizer>
Ref<Recognizer> add(UIView& view, std::function<void(Recognizer&)> callback) {
    const auto recognizer = gesture<Recognizer>(std::move(callback));
    view.addGestureRecognizer(recognizer);
    return recognizer;
}

} // namespace

// The attached action looks up run only when the recogniser fires. So run may be filled in after
// attaching, and a new closure replaces the old one without a second action. The Ref in the
// capture keeps the GestureAction alive as long as the action itself.
void onGestureRecognized(UIGestureRecognizer& recognizer, std::function<void(UIGestureRecognizer&)> callback) {
    const auto attach = [&](GestureAction& action) {
        recognizer.addAction([held = Ref(&action)](UIGestureRecognizer& recognized) { tell(held->run, recognized); });
    };
    DelegateWrapper<UIGestureRecognizer, GestureAction>::obtain(recognizer, attach)->run = std::move(callback);
}

Ref<UITapGestureRecognizer> addTapGesture(UIView& view, std::function<void(UITapGestureRecognizer&)> callback, int taps,
                                          int touches) {
    // Some views, such as UILabel and UIImageView, ignore touches until this is set.
    view.setUserInteractionEnabled(true);
    const auto recognizer = add(view, std::move(callback));
    recognizer->numberOfTapsRequired = taps;
    recognizer->numberOfTouchesRequired = touches;
    return recognizer;
}

Ref<UILongPressGestureRecognizer> addLongPressGesture(UIView& view,
                                                      std::function<void(UILongPressGestureRecognizer&)> callback,
                                                      double minimumPressDuration, double allowableMovement,
                                                      int touches, int tapsBefore) {
    const auto recognizer = add(view, std::move(callback));
    // Counts the taps that come before the press: 0 means press and hold at once, 1 means tap,
    // then hold.
    recognizer->numberOfTapsRequired = tapsBefore;
    recognizer->minimumPressDuration = minimumPressDuration;
    recognizer->allowableMovement = allowableMovement;
    recognizer->numberOfTouchesRequired = touches;
    return recognizer;
}

Ref<UISwipeGestureRecognizer> addSwipeGesture(UIView& view, unsigned direction,
                                              std::function<void(UISwipeGestureRecognizer&)> callback, int touches) {
    const auto recognizer = add(view, std::move(callback));
    recognizer->direction = direction;
    recognizer->numberOfTouchesRequired = touches;
    return recognizer;
}

Ref<UIPanGestureRecognizer> addPanGesture(UIView& view, std::function<void(UIPanGestureRecognizer&)> callback,
                                          int minimumTouches, int maximumTouches) {
    const auto recognizer = add(view, std::move(callback));
    // The minimum must not exceed the maximum, or no number of fingers would fit. With 1 and 1 a
    // drag begins with one finger only.
    recognizer->minimumNumberOfTouches = minimumTouches;
    recognizer->maximumNumberOfTouches = maximumTouches;
    return recognizer;
}

Ref<UIScreenEdgePanGestureRecognizer>
addScreenEdgePanGesture(UIView& view, unsigned edges, std::function<void(UIScreenEdgePanGestureRecognizer&)> callback) {
    const auto recognizer = add(view, std::move(callback));
    // Set here because the recogniser starts out with no edge to begin from.
    recognizer->edges = edges;
    return recognizer;
}

// Pinching takes two fingers by its nature, as does rotating, so neither has a number of touches
// to set.
Ref<UIPinchGestureRecognizer> addPinchGesture(UIView& view, std::function<void(UIPinchGestureRecognizer&)> callback) {
    return add(view, std::move(callback));
}

Ref<UIRotationGestureRecognizer> addRotationGesture(UIView& view,
                                                    std::function<void(UIRotationGestureRecognizer&)> callback) {
    return add(view, std::move(callback));
}
