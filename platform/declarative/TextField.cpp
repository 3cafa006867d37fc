#include "platform/declarative/TextField.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UITextField.h"

#include <algorithm>

namespace {

class FieldNode final : public Node {
public:
    FieldNode(const QString& placeholder, const Binding<QString>& text, bool isSecure)
        : placeholder(placeholder)
        , text(text)
        , isSecure(isSecure) {}
    std::unique_ptr<Place> makePlace() const override;
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const FieldNode*>(&former);
        return other && other->isSecure == isSecure;
    }

    const QString placeholder;
    const Binding<QString> text;
    const bool isSecure;
};

class FieldPlace final : public LeafPlace<UITextField> {
public:
    FieldPlace()
        : LeafPlace(make<UITextField>()) {
        view->on(UIControlEvents::editingChanged, whileHere([this] {
                     const Binding<QString> text = as<FieldNode>().text;
                     text.set(view->text());
                 }));
        view->on(UIControlEvents::editingDidBegin, whileHere([this] { tellFocus(true); }));
        view->on(UIControlEvents::editingDidEnd, whileHere([this] { tellFocus(false); }));
        view->on(UIControlEvents::editingDidEndOnExit, whileHere([this] {
                     const SharedAction submit = environment().submit;
                     submit();
                 }));
    }

protected:
    void refresh() override { show(); }
    void show() override {
        QString text;
        std::optional<bool> hasFocus;
        watching([&] {
            text = as<FieldNode>().text.get();
            if (const auto& focus = environment().focus) hasFocus = focus->get();
        });
        view->setSecureTextEntry(as<FieldNode>().isSecure);
        view->setPlaceholder(as<FieldNode>().placeholder);
        view->setFont(environment().text.font);
        view->setTextColor(environment().foreground);
        view->setTextAlignment(environment().text.alignment);
        view->setTintColor(environment().tint);
        view->setEnabled(environment().isEnabled);
        // The caret and what an input method is composing belong to the text that is there.
        if (view->text() != text) {
            const NSRange selection = view->selectedRange();
            const bool isAtEnd = selection.location == view->text().size();
            view->setText(text);
            const qsizetype start = isAtEnd ? text.size() : std::min(selection.location, text.size());
            view->setSelectedRange({start, std::min(selection.length, text.size() - start)});
        }
        // A field that has just been made is not on the screen yet.
        if (hasFocus && *hasFocus != view->isEditing()) tree->afterUpdate(whileHere([this] { followFocus(); }));
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize own = view->intrinsicContentSize();
        return {proposal.width.value_or(own.width), own.height};
    }

private:
    void tellFocus(bool hasFocus) {
        const auto focus = environment().focus;
        if (focus && focus->get() != hasFocus) focus->set(hasFocus);
    }
    void followFocus() {
        const auto focus = environment().focus;
        if (!focus || focus->get() == view->isEditing()) return;
        if (focus->get()) {
            view->becomeFirstResponder();
        } else {
            view->resignFirstResponder();
        }
    }
};

std::unique_ptr<Place> FieldNode::makePlace() const {
    return std::make_unique<FieldPlace>();
}

View field(const char* placeholder, const Binding<QString>& text, bool isSecure) {
    return View(std::make_shared<FieldNode>(localized(QString::fromUtf8(placeholder)), text, isSecure));
}

} // namespace

View TextField(const char* placeholder, const Binding<QString>& text) {
    return field(placeholder, text, false);
}

View SecureField(const char* placeholder, const Binding<QString>& text) {
    return field(placeholder, text, true);
}
