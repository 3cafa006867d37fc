#include "platform/declarative/TextField.h"

#include "platform/declarative/LeafPlace.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/ui/FocusRing.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UITextField.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double lineHeight = 44, frameMargin = 3, frameRadius = 10, frameWidth = 1.5, rowMargin = 16, gap = 12;

// In a row, whose frame tells of the focus.
class FramedField final : public UITextField {
public:
    bool isInRow = false;
    std::function<void()> reachedByKeys;

protected:
    std::unique_ptr<FocusRing> makeFocusRing() const override {
        if (!isInRow) return UITextField::makeFocusRing();
        if (hasKeyboardFocus(*this)) reachedByKeys();
        return nullptr;
    }
};

class FieldNode final : public Node {
public:
    FieldNode(const QString& name, const Binding<QString>& text, bool isSecure, std::function<void()> reachedByKeys)
        : name(name)
        , text(text)
        , isSecure(isSecure)
        , reachedByKeys(std::move(reachedByKeys)) {}
    std::unique_ptr<Place> makePlace() const override;
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const FieldNode*>(&former);
        return other && other->isSecure == isSecure;
    }

    const QString name;
    const Binding<QString> text;
    const bool isSecure;
    const std::function<void()> reachedByKeys;
};

class FieldPlace final : public LeafPlace<FramedField> {
public:
    FieldPlace()
        : LeafPlace(make<FramedField>()) {
        view->on(UIControlEvents::editingChanged, whileHere([this] {
                     const Binding<QString> text = as<FieldNode>().text;
                     text.set(view->text());
                 }));
        view->reachedByKeys = whileHere([this] { as<FieldNode>().reachedByKeys(); });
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
        view->isInRow = environment().isInRow;
        view->setPlaceholder(view->isInRow ? QString() : as<FieldNode>().name);
        view->setAccessibilityLabel(as<FieldNode>().name);
        view->setClearButtonMode(view->isInRow ? UITextField::ViewMode::whileEditing : UITextField::ViewMode::never);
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
        return {proposal.width.value_or(own.width), environment().isInRow ? lineHeight : own.height};
    }

private:
    void tellFocus(bool hasFocus) {
        const auto focus = environment().focus;
        if (focus && focus->get() != hasFocus) focus->set(hasFocus);
    }
    void followFocus() {
        const auto focus = environment().focus;
        if (!focus || focus->get() == view->isEditing()) return;
        if (!focus->get()) {
            view->resignFirstResponder();
        } else if (view->becomeFirstResponder() && !view->isInRow) {
            // Nobody has pointed at a place in the text, so what is typed replaces it.
            view->setSelectedRange({0, view->text().size()});
        }
    }
};

std::unique_ptr<Place> FieldNode::makePlace() const {
    return std::make_unique<FieldPlace>();
}

struct Field {
    QString name;
    Binding<QString> text;
    bool isSecure;
    std::optional<QString> error;

    struct State : ObservableObject {
        Published<bool> hasFocus = false, isReachedByKeys = false;
    };

    View body(const Ref<State>& s) const {
        const View field(std::make_shared<FieldNode>(name, text, isSecure, [s] { s->isReachedByKeys = true; }));
        return env().isInRow ? line(field, s) : field;
    }

    View line(const View& field, const Ref<State>& s) const {
        // Also told to whoever ties the focus to a value.
        const Binding<bool> focus([s, around = env().focus] { return around ? around->get() : s->hasFocus.get(); },
                                  [s, around = env().focus](bool hasFocus) {
                                      s->hasFocus = hasFocus;
                                      if (!hasFocus) s->isReachedByKeys = false;
                                      if (around) around->set(hasFocus);
                                  });
        const bool isFramed = error || s->isReachedByKeys;
        const UIColor red = UIColor::named(u"errorColor"_s);
        const View frame = when(isFramed, [&] {
            return RoundedRectangle(frameRadius)
                .fill(error ? red.withAlphaComponent(0.18) : UIColor::clear())
                .overlay(RoundedRectangle(frameRadius).strokeBorder(error ? red : env().tint, frameWidth))
                .padding(frameMargin - rowMargin, frameMargin);
        });
        const View title = Text(name)
                               .foreground(UIColor::named(u"secondaryLabel"_s))
                               .lineLimit(1)
                               .frame({}, lineHeight)
                               .padding({0, 0, 0, gap})
                               .onTapGesture([focus] { focus.set(true); });
        const View written = HStack(0, {title, field.textAlignment(NSTextAlignment::right).focused(focus)})
                                 .frame({}, lineHeight)
                                 .background(frame);
        const View complaint =
            when(error.has_value(), [&] { return Text(*error).font(Caption).foreground(red).padding({2, 0, 10, 0}); });
        return VStack(Leading, 0, {written, complaint})
            .listRowInsets({0, rowMargin, 0, rowMargin})
            .listRowLine(isFramed ? std::nullopt : std::optional(rowMargin));
    }
};

} // namespace

View TextField(const Words& name, const Binding<QString>& text, const std::optional<QString>& error) {
    return Field{name.text, text, false, error};
}

View SecureField(const Words& name, const Binding<QString>& text, const std::optional<QString>& error) {
    return Field{name.text, text, true, error};
}
