#include "platform/ui/ReaderElement.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/MainLoop.h"
#include "platform/ui/ChoiceRow.h"
#include "platform/ui/ListCell.h"
#include "platform/ui/ReaderTree.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UIStepper.h"
#include "platform/ui/UISwitch.h"
#include "platform/ui/UIWindow.h"

#include <QGuiApplication>
#include <QWindow>

#include <algorithm>

const UISwitch* switchIn(const UIView& view) {
    if (const auto* toggle = dynamic_cast<const UISwitch*>(&view)) return toggle;
    for (const auto& child : view.subviews()) {
        if (const auto* toggle = switchIn(*child)) return toggle;
    }
    return nullptr;
}

ReaderElement::ReaderElement(ReaderTree& tree, const Ref<UIView>& view, QAccessible::Role role)
    : kind(role)
    , tree(tree)
    , shown(view) {}

// Place

QObject* ReaderElement::object() const {
    return kind == QAccessible::Window ? tree.surface : nullptr;
}

QWindow* ReaderElement::window() const {
    return tree.surface;
}

QAccessibleInterface* ReaderElement::parent() const {
    return above ? above : QAccessible::queryAccessibleInterface(qApp);
}

QAccessibleInterface* ReaderElement::child(int index) const {
    tree.answer();
    return index >= 0 && index < int(below.size()) ? below[std::size_t(index)] : nullptr;
}

int ReaderElement::childCount() const {
    tree.answer();
    return int(below.size());
}

int ReaderElement::indexOfChild(const QAccessibleInterface* child) const {
    const auto found = std::ranges::find(below, child);
    return found == below.end() ? -1 : int(found - below.begin());
}

QAccessibleInterface* ReaderElement::focusChild() const {
    tree.answer();
    return tree.focused();
}

QAccessibleInterface* ReaderElement::childAt(int x, int y) const {
    tree.answer();
    for (const ReaderElement* each : below) {
        if (!each->rect().contains(x, y)) continue;
        auto* deeper = each->childAt(x, y);
        return deeper ? deeper : const_cast<ReaderElement*>(each);
    }
    return nullptr;
}

QRect ReaderElement::rect() const {
    const auto seen = view();
    return seen ? tree.onDesktop(seen->convertTo(&tree.window, seen->bounds())) : QRect();
}

// What it is

QString ReaderElement::text(QAccessible::Text which) const {
    const auto seen = view();
    if (which == QAccessible::Name) return name;
    // Numbers and texts are told as such.
    const bool isToldApart = kind == QAccessible::EditableText || range();
    return seen && which == QAccessible::Description && !isToldApart ? seen->accessibilityValue() : QString();
}

QAccessible::State ReaderElement::state() const {
    tree.answer();
    QAccessible::State state;
    const auto seen = view();
    if (!seen) {
        state.invalid = true;
        return state;
    }
    const auto* control = dynamic_cast<const UIControl*>(seen.get());
    const bool isChosen = control && control->isSelected();
    state.disabled = control && !control->isEnabled();
    state.focusable = seen->canBecomeFirstResponder();
    state.focused = tree.focused() == this;
    state.offscreen = state.invisible = !isInSight;
    state.modal = kind == QAccessible::Dialog;
    state.active = kind == QAccessible::Window && tree.surface && tree.surface->isActive();
    if (const auto* toggle = kind == QAccessible::CheckBox ? switchIn(*seen) : nullptr) {
        state.checkable = true;
        state.checked = toggle->isOn();
    } else if (const auto* cell = dynamic_cast<const ListCell*>(seen.get())) {
        state.selectable = true;
        state.selected = cell->isSelected();
    } else if (const auto* choices = row()) {
        state.selectable = state.focusable = true;
        state.selected = choices->accessibilityChosen() == place();
    } else if (kind == QAccessible::ListItem) {
        const auto* holder = tree.holderOf(*seen);
        state.selectable = state.focusable = true;
        state.selected = holder && holder->chosenThing() == seen;
    } else if (kind == QAccessible::MenuItem) {
        state.selectable = true;
        state.selected = isChosen;
    } else if (isChosen) {
        state.checkable = state.checked = state.selected = true;
    }
    return state;
}

void* ReaderElement::interface_cast(QAccessible::InterfaceType type) {
    if (type == QAccessible::ActionInterface) return static_cast<QAccessibleActionInterface*>(this);
    if (type == QAccessible::ValueInterface && range()) return static_cast<QAccessibleValueInterface*>(this);
    return nullptr;
}

ChoiceRow* ReaderElement::row() const {
    return above && kind == QAccessible::PageTab ? dynamic_cast<ChoiceRow*>(above->view().get()) : nullptr;
}

int ReaderElement::place() const {
    const auto choices = row()->accessibilityChoices();
    return int(std::ranges::find(choices, view()) - choices.begin());
}

std::vector<HandledThings::Action> ReaderElement::handling() const {
    const auto seen = view();
    auto* holder = seen ? tree.holderOf(*seen) : nullptr;
    return holder ? holder->accessibilityActions(*seen) : std::vector<HandledThings::Action>();
}

// What can be done

QStringList ReaderElement::actionNames() const {
    const auto seen = view();
    if (!seen) return {};
    QStringList names;
    switch (kind) {
    case QAccessible::Window:
    case QAccessible::Dialog:
    case QAccessible::Pane:
    case QAccessible::PopupMenu:
    case QAccessible::StaticText:
    case QAccessible::Graphic:
    case QAccessible::ProgressBar:
    case QAccessible::PageTabList:
    case QAccessible::Notification:
        return names;
    case QAccessible::List:
        return {previousPageAction(), nextPageAction()};
    case QAccessible::Slider:
    case QAccessible::SpinBox:
        names = QStringList{increaseAction(), decreaseAction()};
        break;
    case QAccessible::CheckBox:
        names = QStringList{toggleAction(), pressAction()};
        break;
    default:
        names = QStringList{pressAction()};
    }
    const auto things = handling();
    for (std::size_t i = 1; i < things.size(); ++i)
        names.append(things[i].name);
    if (seen->canBecomeFirstResponder()) names.append(setFocusAction());
    if (!row()) names.append(showMenuAction());
    return names;
}

QString ReaderElement::localizedActionName(const QString& action) const {
    const auto things = handling();
    const bool isOurs = std::ranges::find(things, action, &HandledThings::Action::name) != things.end();
    return isOurs ? action : QAccessibleActionInterface::localizedActionName(action);
}

void ReaderElement::doAction(const QString& action) {
    DispatchQueue::main().async([tree = tree.weak(), seen = shown, action] {
        const auto view = seen.lock();
        if (!view || !*tree) return;
        if (ReaderElement* element = (*tree)->of(*view)) element->perform(action);
    });
}

void ReaderElement::perform(const QString& action) {
    const auto seen = view();
    const MainLoop::Turn turn;
    const auto things = handling();
    for (std::size_t i = 0; i < things.size(); ++i) {
        if (action == (i == 0 ? pressAction() : things[i].name)) return things[i].work();
    }
    if (action == pressAction() || action == toggleAction()) {
        if (auto* choices = row()) return choices->chooseByName(place());
        tree.press(*seen);
    } else if (action == setFocusAction()) {
        seen->becomeFirstResponder();
    } else if (action == showMenuAction()) {
        tree.window.openMenuAt(seen->convertTo(&tree.window, {seen->bounds().midX(), seen->bounds().midY()}));
    } else if (action == nextPageAction() || action == previousPageAction()) {
        turnPage(action == nextPageAction());
    } else if (seen->isFirstResponder() || seen->becomeFirstResponder()) {
        UIKey key;
        key.code = action == increaseAction() ? UIKey::Code::right : UIKey::Code::left;
        seen->keyPressed(key);
    }
}

void ReaderElement::turnPage(bool isForward) {
    // Some of the last page stays in sight.
    constexpr double part = 0.9;
    auto* list = dynamic_cast<UIScrollView*>(view().get());
    if (!list) return;
    const double way = isForward ? part : -part;
    const CGSize page = list->bounds().size;
    const CGPoint step = list->canMoveDown() ? CGPoint{0, page.height * way} : CGPoint{page.width * way, 0};
    list->setContentOffset(list->withinContents(list->contentOffset() + step));
}

// Numbers

std::optional<AdjustableValue::Range> ReaderElement::range() const {
    const auto seen = view();
    if (const auto* holder = dynamic_cast<const AdjustableValue*>(seen.get())) return holder->accessibilityRange();
    if (const auto* slider = dynamic_cast<const UISlider*>(seen.get()))
        return AdjustableValue::Range{slider->value(), slider->minimumValue(), slider->maximumValue()};
    if (const auto* stepper = dynamic_cast<const UIStepper*>(seen.get()))
        return AdjustableValue::Range{stepper->value(), 0, 0};
    return std::nullopt;
}

QVariant ReaderElement::currentValue() const {
    return range() ? range()->value : 0;
}

QVariant ReaderElement::minimumValue() const {
    return range() ? range()->lowest : 0;
}

QVariant ReaderElement::maximumValue() const {
    return range() ? range()->highest : 0;
}

QVariant ReaderElement::minimumStepSize() const {
    // As the arrows go.
    constexpr int steps = 20;
    return range() ? (range()->highest - range()->lowest) / steps : 0;
}

void ReaderElement::setCurrentValue(const QVariant& value) {
    const auto slider = as<UISlider>(view());
    if (!slider) return;
    const MainLoop::Turn turn;
    slider->setValue(value.toDouble());
    slider->sendActions(UIControlEvents::valueChanged);
}
