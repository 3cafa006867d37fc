#pragma once

#include "platform/foundation/Object.h"
#include "platform/ui/AdjustableValue.h"
#include "platform/ui/HandledThings.h"

#include <QAccessible>

#include <optional>
#include <vector>

class ChoiceRow;
class ReaderTree;
class UISwitch;
class UIView;

// The switch that a row turns on and off as a whole, or the view itself.
const UISwitch* switchIn(const UIView& view);

// One thing on the screen as screen readers know it: its name, kind and state, and what can be done with it. The tree
// says where it stands.
class ReaderElement : public QAccessibleInterface, public QAccessibleActionInterface, public QAccessibleValueInterface {
public:
    ReaderElement(ReaderTree& tree, const Ref<UIView>& view, QAccessible::Role role);

    Ref<UIView> view() const { return shown.lock(); }
    const QAccessible::Role kind;

    // Kept by the tree.
    ReaderElement* above = nullptr;
    std::vector<ReaderElement*> below;
    QString name;
    bool isInSight = true;
    // When the tree was last made with it.
    unsigned pass = 0;

    bool isValid() const override { return !shown.isGone(); }
    QObject* object() const override;
    QWindow* window() const override;
    QAccessibleInterface* parent() const override;
    QAccessibleInterface* child(int index) const override;
    int childCount() const override;
    int indexOfChild(const QAccessibleInterface* child) const override;
    QAccessibleInterface* focusChild() const override;
    QAccessibleInterface* childAt(int x, int y) const override;
    QRect rect() const override;
    QAccessible::Role role() const override { return kind; }
    QString text(QAccessible::Text which) const override;
    void setText(QAccessible::Text, const QString&) override {}
    QAccessible::State state() const override;
    void* interface_cast(QAccessible::InterfaceType type) override;

    QStringList actionNames() const override;
    QString localizedActionName(const QString& action) const override;
    // The reader has its answer first, since what follows may take a while.
    void doAction(const QString& action) override;
    QStringList keyBindingsForAction(const QString&) const override { return {}; }

    QVariant currentValue() const override;
    void setCurrentValue(const QVariant& value) override;
    QVariant minimumValue() const override;
    QVariant maximumValue() const override;
    QVariant minimumStepSize() const override;

protected:
    ReaderTree& tree;

private:
    std::optional<AdjustableValue::Range> range() const;
    // The row in which this is a choice.
    ChoiceRow* row() const;
    int place() const;
    // Where this is a thing that a hand moves about.
    std::vector<HandledThings::Action> handling() const;
    void perform(const QString& action);
    void turnPage(bool isForward);

    const Weak<UIView> shown;
};
