// Text that is written and read: views, fields, keys, mouse, clipboard and input methods.

#include "platform/foundation/Text.h"

#include "platform/foundation/NotificationCenter.h"
#include "platform/foundation/UndoManager.h"
#include "platform/ui/UIPasteboard.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UITextView.h"
#include "tests/support/ScreenDriver.h"

namespace {

using Code = UIKey::Code;

// Writes down what it is told, one word each.
class Log : public Object, public UITextViewDelegate, public UITextFieldDelegate {
public:
    QStringList calls;
    bool allowsChanges = true;

    QString taken() { return std::exchange(calls, {}).join(u' '); }

    bool textViewShouldBeginEditing(UITextView&) override { return note("should-begin"); }
    void textViewDidBeginEditing(UITextView& view) override {
        note(view.isFirstResponder() ? "did-begin" : "did-begin-too-early");
    }
    void textViewDidEndEditing(UITextView&) override { note("did-end"); }
    bool textViewShouldChangeText(UITextView&, NSRange range, const QString& text) override {
        note(QStringLiteral("should(%1,%2,%3)").arg(range.location).arg(range.length).arg(text));
        return allowsChanges;
    }
    void textViewDidChange(UITextView&) override { note("did"); }
    void textViewDidChangeSelection(UITextView&) override { note("selection"); }

    void textFieldDidBeginEditing(UITextField&) override { note("field-begin"); }
    void textFieldDidEndEditing(UITextField&) override { note("field-end"); }

    bool note(const QString& call) {
        calls.append(call);
        return true;
    }
};

struct TextScreen : ScreenDriver {
    TextScreen() {
        window().addSubview(view);
        view->delegate = log;
    }

    Ref<UITextView> view = make<UITextView>(CGRect(20, 60, 350, 200));
    Ref<Log> log = make<Log>();
};

std::string text(const UITextView& view) {
    return view.text().toStdString();
}

TEST(TextView, AsksOnceForEachChangeAndTellsInOrder) {
    TextScreen screen;
    screen.tap(Ref<UIView>(screen.view));
    EXPECT_EQ(screen.log->taken(), "should-begin did-begin");
    screen.type("a");
    EXPECT_EQ(screen.log->taken(), "should(0,0,a) did selection");
    UIPasteboard::general().setString("b👩‍👧c");
    screen.shortcut('v');
    EXPECT_EQ(screen.log->taken(), "should(1,0,b👩‍👧c) did selection");
    EXPECT_EQ(screen.view->selectedRange(), (NSRange{8, 0}));

    screen.press(Code::left);
    screen.press(Code::backspace);
    EXPECT_EQ(text(*screen.view), "abc");
    EXPECT_EQ(screen.log->taken(), "selection should(2,5,) did selection");

    screen.log->allowsChanges = false;
    screen.type("x");
    EXPECT_EQ(text(*screen.view), "abc");
    EXPECT_EQ(screen.log->taken(), "should(2,0,x)");
}

} // namespace
