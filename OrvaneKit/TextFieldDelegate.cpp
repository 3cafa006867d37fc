/*
 * Lets closures answer for a text field. The field calls an adapter object, which hands questions
 * to the closures in `on` with yes as the fallback, and passes news on to them. Callers fill `on`
 * through a handler. The question about whole texts goes the same way, as a closure in the place
 * of `shouldChangeCharacters`.
 */
#include "OrvaneKit/TextFieldDelegate.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "platform/ui/UITextField.h"

namespace {

class TextFieldAnswers : public Object, public UITextFieldDelegate {
public:
    TextFieldDelegate on;

    bool textFieldShouldBeginEditing(UITextField&) override { return ask(on.shouldBeginEditing, true); }
    void textFieldDidBeginEditing(UITextField&) override { tell(on.didBeginEditing); }
    bool textFieldShouldEndEditing(UITextField&) override { return ask(on.shouldEndEditing, true); }
    void textFieldDidEndEditing(UITextField&) override { tell(on.didEndEditing); }
    bool textFieldShouldChangeCharacters(UITextField&, NSRange range, const QString& replacement) override {
        return ask(on.shouldChangeCharacters, true, range, replacement);
    }
    bool textFieldShouldClear(UITextField&) override { return ask(on.shouldClear, true); }
    bool textFieldShouldReturn(UITextField&) override { return ask(on.shouldReturn, true); }
};

using Wrapper = DelegateWrapper<UITextField, TextFieldAnswers>;

} // namespace

UITextField& updateWithHandler(UITextField& field, const std::function<void(TextFieldDelegate&)>& handler) {
    handler(Wrapper::obtain(field, [&](auto& delegate) { field.delegate = &delegate; })->on);
    return field;
}

void clearClosureDelegates(UITextField& field) {
    Wrapper::remove(field);
    field.delegate = nullptr;
}

// The closure is kept for the field's sake, so it holds the field only weakly. Once the field is
// gone, the answer is yes.
UITextField& shouldChangeText(UITextField& field, std::function<bool(const QString&, const QString&)> question) {
    return updateWithHandler(field, [&](TextFieldDelegate& on) {
        on.shouldChangeCharacters = [asked = Weak<UITextField>(&field),
                                     question = std::move(question)](NSRange range, const QString& replacement) {
            const auto self = asked.lock();
            if (!self) return true;
            const QString current = self->text();
            // `replace` changes its own string, hence the copy. "cat" with location 1, length 1
            // and "u" asks about "cat" and "cut".
            return question(current, QString(current).replace(range.location, range.length, replacement));
        };
    });
}
