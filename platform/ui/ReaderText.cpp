#include "platform/ui/ReaderText.h"

#include "platform/foundation/MainLoop.h"
#include "platform/ui/ReaderTree.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UITextField.h"
#include "platform/ui/UITextInput.h"
#include "platform/ui/UITextView.h"

QString ReaderText::words() const {
    constexpr QChar dot(0x2022);
    const auto seen = view();
    if (const auto* field = dynamic_cast<const UITextField*>(seen.get()))
        return field->isSecureTextEntry() ? QString(field->text().size(), dot) : field->text();
    const auto* area = dynamic_cast<const UITextView*>(seen.get());
    return area ? area->text() : QString();
}

NSRange ReaderText::selected() const {
    const auto seen = view();
    if (const auto* field = dynamic_cast<const UITextField*>(seen.get())) return field->selectedRange();
    const auto* area = dynamic_cast<const UITextView*>(seen.get());
    return area ? area->selectedRange() : NSRange();
}

void ReaderText::select(NSRange range) {
    const auto seen = view();
    if (auto* field = dynamic_cast<UITextField*>(seen.get())) field->setSelectedRange(range);
    if (auto* area = dynamic_cast<UITextView*>(seen.get())) area->setSelectedRange(range);
}

void ReaderText::setText(QAccessible::Text which, const QString& text) {
    if (which == QAccessible::Value) replaceText(0, characterCount(), text);
}

QAccessible::State ReaderText::state() const {
    QAccessible::State state = ReaderElement::state();
    const auto seen = view();
    if (!seen) return state;
    const auto* field = dynamic_cast<const UITextField*>(seen.get());
    state.editable = !state.disabled;
    state.readOnly = state.disabled;
    state.passwordEdit = field && field->isSecureTextEntry();
    state.multiLine = !field;
    state.selectableText = true;
    return state;
}

void* ReaderText::interface_cast(QAccessible::InterfaceType type) {
    if (type == QAccessible::TextInterface) return static_cast<QAccessibleTextInterface*>(this);
    if (type == QAccessible::EditableTextInterface) return static_cast<QAccessibleEditableTextInterface*>(this);
    return ReaderElement::interface_cast(type);
}

void ReaderText::selection(int index, int* start, int* end) const {
    const NSRange range = index == 0 ? selected() : NSRange();
    *start = int(range.location);
    *end = int(range.location + range.length);
}

QRect ReaderText::characterRect(int) const {
    const auto seen = view();
    const auto* input = seen && seen->isFirstResponder() ? seen->textInput() : nullptr;
    return input ? tree.onDesktop(input->caretRectInWindow()) : rect();
}

QString ReaderText::attributes(int, int* start, int* end) const {
    *start = 0;
    *end = characterCount();
    return {};
}

// As it is typed, so that it can be taken back and everybody hears of it.
void ReaderText::replaceText(int start, int end, const QString& text) {
    const auto seen = view();
    if (!seen) return;
    const MainLoop::Turn turn;
    if (!seen->isFirstResponder()) seen->becomeFirstResponder();
    select({start, end - start});
    auto* input = seen->textInput();
    if (!text.isEmpty() && input) {
        input->insertText(text);
    } else if (text.isEmpty() && end > start) {
        UIKey key;
        key.code = UIKey::Code::backspace;
        seen->keyPressed(key);
    }
}
