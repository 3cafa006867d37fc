#include "platform/ui/UIResponder.h"

#include "platform/foundation/UndoManager.h"
#include "platform/ui/KeyboardArea.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIWindow.h"

using namespace Qt::StringLiterals;

const QString UIResponder::keyboardWillShowNotification = u"UIKeyboardWillShowNotification"_s;
const QString UIResponder::keyboardWillHideNotification = u"UIKeyboardWillHideNotification"_s;
const QString UIResponder::keyboardFrameEndUserInfoKey = u"UIKeyboardFrameEndUserInfoKey"_s;

UIWindow* UIResponder::window() const {
    const UIResponder* next = nextResponder();
    return next ? next->window() : nullptr;
}

void UIResponder::touchesBegan(const UITouches& touches, const UIEvent& event) {
    if (UIResponder* next = nextResponder()) next->touchesBegan(touches, event);
}

void UIResponder::touchesMoved(const UITouches& touches, const UIEvent& event) {
    if (UIResponder* next = nextResponder()) next->touchesMoved(touches, event);
}

void UIResponder::touchesEnded(const UITouches& touches, const UIEvent& event) {
    if (UIResponder* next = nextResponder()) next->touchesEnded(touches, event);
}

void UIResponder::touchesCancelled(const UITouches& touches, const UIEvent& event) {
    if (UIResponder* next = nextResponder()) next->touchesCancelled(touches, event);
}

bool UIResponder::keyPressed(const UIKey& key) {
    UIResponder* next = nextResponder();
    return next && next->keyPressed(key);
}

bool UIResponder::isFirstResponder() const {
    const UIWindow* in = window();
    return in && in->firstResponder().get() == this;
}

bool UIResponder::becomeFirstResponder() {
    UIWindow* in = window();
    if (isFirstResponder()) return true;
    if (!in || !canBecomeFirstResponder()) return false;
    const KeyboardArea::FocusChange change(in->keyboardArea());
    if (const auto former = in->firstResponder(); former && !former->resignFirstResponder()) return false;
    in->setFirstResponder(this);
    didBecomeFirstResponder();
    return true;
}

bool UIResponder::resignFirstResponder() {
    if (!isFirstResponder()) return true;
    if (!canResignFirstResponder()) return false;
    const KeyboardArea::FocusChange change(window()->keyboardArea());
    window()->setFirstResponder(nullptr);
    didResignFirstResponder();
    return true;
}

void UIResponder::reloadInputViews() {
    if (UIWindow* in = window()) in->keyboardArea().reload();
}

Ref<UndoManager> UIResponder::undoManager() const {
    const UIResponder* next = nextResponder();
    return next ? next->undoManager() : nullptr;
}
