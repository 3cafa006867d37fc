/*
 * Builds buttons, menus, dividers and labels, both as parts of the screen and as entries of a
 * menu. A ButtonNode with a menu function opens that menu, one without it runs its action. On the
 * screen its ButtonPlace wraps the label's views in one ButtonView, whose touches and state
 * changes come back to press() and showState(). The look is taken from the environment at each
 * build, partly as modifiers on the label and partly as colour and corners of the ButtonView
 * itself. Within a list row, a button of default look shares its touches, pressed state and focus
 * ring with the row.
 */
#include "platform/declarative/Button.h"

#include "platform/declarative/BuiltPlace.h"
#include "platform/declarative/ButtonView.h"
#include "platform/declarative/Chips.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/ListRow.h"
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/declarative/ViewTree.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UIButtonConfiguration.h"
#include "platform/ui/UIControl.h"

#include <algorithm>

namespace {

class ButtonNode final : public Node {
public:
    ButtonNode(const View& label, const Action& action, ButtonRole role, std::function<Views()> menu)
        : label(label)
        , action(action)
        , role(role)
        , menu(std::move(menu)) {}
    std::unique_ptr<Place> makePlace() const override;

    // The label is added to a separate MenuContents just to read title and image from it. With a
    // menu the entry becomes a submenu, whose children are those gathered in the same separate
    // contents; role and action then play no part.
    void addTo(MenuContents& contents) const override {
        MenuContents own(contents.environment);
        own.add(label);
        if (menu) {
            own.add(menu);
            return contents.add(make<UIMenu>(own.title, own.image, own.menu()->children));
        }
        const auto entry = make<UIAction>(own.title, own.image, action);
        entry->isDestructive = role == ButtonRole::destructive;
        entry->isCancel = role == ButtonRole::cancel;
        entry->isDisabled = !contents.environment.isEnabled;
        contents.add(entry);
    }

    const View label;
    const Action action;
    const ButtonRole role;
    // Opens in place of the action.
    const std::function<Views()> menu;
};

// The nearest row that holds the button, or null. The loop stops at null or at a RowView, so the
// static cast fits either way.
RowView* rowAround(const UIView& button) {
    UIView* view = button.superview();
    while (view && !dynamic_cast<RowView*>(view))
        view = view->superview();
    return static_cast<RowView*>(view);
}

class ButtonPlace final : public BuiltPlace {
public:
    ButtonPlace() {
        // Both handlers use the place, while the button is shared and can be held by others for
        // longer; hence whileHere around them.
        button->on(UIControlEvents::touchUpInside, whileHere([this] { press(); }));
        button->changed = whileHere([this] { showState(); });
    }

    // For the layout around it the button is a single item, however many views its label has.
    void collectItems(std::vector<LayoutItem*>& items) override { items.push_back(this); }
    void collectViews(std::vector<Ref<UIView>>& views) override {
        std::vector<Ref<UIView>> within;
        children.collectViews(within);
        // The label's views go into the button, and only the button is passed on to the outside.
        setSubviews(*button, within);
        views.push_back(button);
    }
    double firstBaseline(const Proposal& proposal) override { return children.bundle().firstBaseline(proposal); }
    Room roomForContents() const override { return room().within(frame(), *button); }

protected:
    void apply(const Node* former) override {
        button->setEnabled(environment().isEnabled);
        BuiltPlace::apply(former);
    }
    View contents() override {
        const ButtonNode& now = as<ButtonNode>();
        const ButtonLook& look = environment().button;
        // Any style or design that differs from the default look makes the button answer for
        // itself alone, even in a row.
        button->answersForRow = environment().isInRow && look == ButtonLook();
        button->focusColor = environment().tint;
        // The same ButtonView serves every build, so a surface left by an earlier style is cleared
        // first; onSurface() sets it again where it is needed.
        button->setBackgroundColor(UIColor());
        button->layer()->setCornerRadius(0);
        // A design of one's own goes before style and role. It is given the pressed state, which
        // is why showState() has to build anew for it.
        if (look.design) return (*look.design)(now.label, isPressed());
        const bool deletes = now.role == ButtonRole::destructive;
        switch (look.style) {
        case ButtonStyle::plain:
            break;
        case ButtonStyle::borderless:
            return now.label.foreground(deletes ? UIButtonConfiguration::danger().foregroundColor : environment().tint);
        case ButtonStyle::bordered:
            return onSurface(now.label, deletes ? UIButtonConfiguration::danger() : quiet());
        case ButtonStyle::tinted: {
            UIButtonConfiguration tinted = UIButtonConfiguration::quiet();
            // The surface is the tint at an opacity of 0.2, so the text gets a colour meant to
            // stand on that instead of the plain tint.
            tinted.backgroundColor = environment().tint.withAlphaComponent(0.2);
            tinted.foregroundColor = onOwnTint(environment().tint);
            return onSurface(now.label, tinted);
        }
        case ButtonStyle::prominent:
            UIButtonConfiguration shared = UIButtonConfiguration::nextStep();
            shared.backgroundColor = environment().tint;
            return onSurface(now.label, deletes ? UIButtonConfiguration::danger() : shared);
        }
        return now.label;
    }
    CGSize measure(const Proposal& proposal) override { return children.bundle().size(proposal); }
    void arrange(const CGRect& area, const Proposal& proposal) override {
        button->setFrame(area);
        // The label's views are subviews of the button, so they are placed from its own origin and
        // not from that of the area.
        children.bundle().place({}, proposal);
    }

private:
    // An open menu counts as pressed, though the finger has long been lifted.
    bool isPressed() const { return button->isHighlighted() || hasOpenMenu; }

    UIButtonConfiguration quiet() const {
        UIButtonConfiguration look = UIButtonConfiguration::quiet();
        if (environment().isInRow) look.backgroundColor = controlSurface();
        return look;
    }

    // Colour and corners go to the button's own view, the rest to the label. As the button is
    // measured by its children, the insets and the least size put on the label also widen the
    // surface. In a row, all but prominent buttons are made small, with 14 at either side and
    // nothing above or below.
    View onSurface(const View& label, UIButtonConfiguration look) {
        if (environment().isInRow && environment().button.style != ButtonStyle::prominent) {
            look = look.small();
            look.contentInsets = {0, 14, 0, 14};
        }
        button->setBackgroundColor(look.backgroundColor);
        button->layer()->setCornerRadius(look.cornerRadius);
        return label.font(look.font)
            .foreground(look.foregroundColor)
            .padding(look.contentInsets)
            .frame({.minWidth = look.minimumSize.width, .minHeight = look.minimumSize.height});
    }

    // Called whenever the control changes state and when a menu opens or closes. With a design,
    // everything is left to the rebuild. Otherwise the disabled look goes on the button, and the
    // pressed look on the row if the button answers for one, else on the button too.
    void showState() {
        if (environment().button.design) return refresh();
        showDisabled(*button->layer(), !button->isEnabled());
        if (button->answersForRow) {
            if (RowView* const row = rowAround(*button)) return row->setPressed(isPressed());
        }
        showPressed(*button->layer(), *button->layer(), isPressed());
    }

    void press() {
        const ButtonNode& now = as<ButtonNode>();
        // The action may bring about a new node in place of this one while it runs; the copy lasts
        // until it returns.
        if (!now.menu) return Action(now.action)();
        MenuContents contents(environment());
        contents.add(now.menu);
        const auto closed = whileHere([this] {
            hasOpenMenu = false;
            showState();
        });
        // If no menu opens, this is false and the button does not stay pressed.
        hasOpenMenu = bool(MenuView::open(contents.menu(), *button, button->bounds(), closed));
        showState();
    }

    const Ref<ButtonView> button = make<ButtonView>();
    // It stays pressed meanwhile.
    bool hasOpenMenu = false;
};

std::unique_ptr<Place> ButtonNode::makePlace() const {
    return std::make_unique<ButtonPlace>();
}

class DividerNode final : public Node {
public:
    std::unique_ptr<Place> makePlace() const override;
    // Dividers have nothing in which they could differ.
    bool equals(const Node&) const override { return true; }
    void addTo(MenuContents& menu) const override { menu.divide(); }
};

class DividerPlace final : public TransparentPlace {
protected:
    // Half a point high; the width is left open.
    void apply(const Node*) override { show(View(UIColor::gray(1, 0.08)).frame({}, 0.5), surroundings); }
};

// A label in one of three forms, chosen by the environment at the time its body is built.
struct SymbolLabel {
    QString title, symbol;
    static constexpr double signSize = 22;

    View body() const {
        // Asked before the row, so it holds in rows too. The title is not lost but becomes the
        // accessibility label.
        if (env().iconsOnly)
            return Symbol(symbol).font(UIFont::system(symbolBox(24).pointSize)).accessibilityLabel(title);
        if (env().isInRow) {
            // The sign lies over the padding of the title instead of beside it, so that the title
            // alone sets the height. The title starts at 22 + 12 = 34, and the row's line is given
            // 16 + 34 = 50.
            const View sign = Symbol(symbol).font(UIFont::system(symbolBox(signSize).pointSize)).frame(signSize);
            // Signs are of different heights, rows are not.
            return Text(title).padding({0, signSize + 12, 0, 0}).overlay(sign, Leading).listRowLine(16 + signSize + 12);
        }
        // Symbol and title share a baseline, as their heights may differ.
        return HStack(FirstTextBaseline, 8, {Symbol(symbol), Text(title)});
    }
    bool operator==(const SymbolLabel&) const = default;
};

std::unique_ptr<Place> DividerNode::makePlace() const {
    return std::make_unique<DividerPlace>();
}

} // namespace

// A finger that pressed it by its row may also be lifted anywhere there.
bool ButtonView::pointInside(CGPoint point) const {
    // A touch must begin on the button itself. Only once that has highlighted it do the bounds of
    // the row count, with the point converted to the row's coordinates.
    if (UIControl::pointInside(point)) return true;
    const RowView* const row = answersForRow && isHighlighted() ? rowAround(*this) : nullptr;
    return row && row->bounds().contains(convertTo(row, point));
}

std::unique_ptr<FocusRing> ButtonView::makeFocusRing() const {
    // Without a row to answer for, or when none is found, the ring is that of an ordinary control.
    const RowView* const row = answersForRow ? rowAround(*this) : nullptr;
    return row ? FocusRing::within(*row, 10, focusColor) : UIControl::makeFocusRing();
}

View Button(const View& label, const Action& action, ButtonRole role) {
    return View(std::make_shared<ButtonNode>(label, action, role, nullptr));
}

View Button(const char* title, const Action& action, ButtonRole role) {
    return Button(Text(title), action, role);
}

View Button(const char* title, const QString& symbol, const Action& action, ButtonRole role) {
    return Button(Label(title, symbol), action, role);
}

// The contents function is what makes press() open a menu; the empty action is only a filler.
View Menu(const View& label, std::function<Views()> contents) {
    return View(std::make_shared<ButtonNode>(label, Action(), ButtonRole::none, std::move(contents)));
}

View Menu(const char* title, std::function<Views()> contents) {
    return Menu(Text(title), std::move(contents));
}

View Divider() {
    return View(std::make_shared<DividerNode>());
}

View Label(const Words& title, const QString& symbol) {
    return SymbolLabel{title.text, symbol};
}
