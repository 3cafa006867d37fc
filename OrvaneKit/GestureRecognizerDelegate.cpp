/*
 * Answers a recogniser's delegate questions with closures. updateWithHandler obtains a
 * GestureRecognizerAnswers for the recogniser and lets the handler fill in its closures, which are
 * asked whenever a question comes.
 */
#include "OrvaneKit/GestureRecognizerDelegate.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "platform/ui/UIGestureRecognizer.h"

namespace {

using Recognizer = const UIGestureRecognizer&;

class GestureRecognizerAnswers : public Object, public UIGestureRecognizerDelegate {
public:
    GestureRecognizerDelegate on;

    // The second argument is the answer without a closure. Here and for touches it is true, for
    // the three questions about other recognisers false, as UIKit has it without a delegate.
    bool gestureRecognizerShouldBegin(Recognizer) override { return ask(on.shouldBegin, true); }
    bool shouldReceiveTouch(Recognizer, const UITouch& touch) override {
        return ask(on.shouldReceiveTouch, true, touch);
    }
    bool shouldRecognizeSimultaneously(Recognizer, Recognizer other) override {
        return ask(on.shouldRecognizeSimultaneouslyWith, false, other);
    }
    bool shouldRequireFailureOf(Recognizer, Recognizer other) override {
        return ask(on.shouldRequireFailureOf, false, other);
    }
    bool shouldBeRequiredToFailBy(Recognizer, Recognizer other) override {
        return ask(on.shouldBeRequiredToFailBy, false, other);
    }
};

using Wrapper = DelegateWrapper<UIGestureRecognizer, GestureRecognizerAnswers>;

} // namespace

UIGestureRecognizer& updateWithHandler(UIGestureRecognizer& recognizer,
                                       const std::function<void(GestureRecognizerDelegate&)>& handler) {
    // The handler gets the stored closures themselves, not a copy, so it need only touch those it
    // changes.
    handler(Wrapper::obtain(recognizer, [&](auto& delegate) { recognizer.delegate = &delegate; })->on);
    return recognizer;
}

void clearClosureDelegates(UIGestureRecognizer& recognizer) {
    Wrapper::remove(recognizer);
    recognizer.delegate = nullptr;
}
