/*
 * Turns a choice into a node with two faces: a view for the screen and a list of entries for a
 * menu. On the screen its place shows the view; inside a menu the node adds one action for each
 * entry instead. The switch and the segments wrap native controls: their places copy the value
 * from the node into the control, and a change by a person goes back through the binding or the
 * option's action. A picker in menu style shows the chosen title and puts the same entries into
 * the menu that it opens.
 */
#include "platform/declarative/Choice.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Controls.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/LeafPlace.h"
#include "platform/declarative/ListRow.h"
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/symbolBox.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UISwitch.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// What one sees on a screen stands in `shown`; a menu gets entries instead.
class EntriesNode final : public Node {
public:
    EntriesNode(const View& shown, const std::vector<PickerOption>& entries)
        : shown(shown)
        , entries(entries) {}
    std::unique_ptr<Place> makePlace() const override;
    // Whether an entry is checked was settled when the view was built, but whether it can be used
    // depends on the environment of the menu that takes it.
    void addTo(MenuContents& menu) const override {
        for (const PickerOption& entry : entries) {
            const auto action = make<UIAction>(
                entry.title, entry.symbol.isEmpty() ? nullptr : UIImage::system(entry.symbol), entry.choose);
            action->isOn = entry.isChosen;
            action->isDisabled = !menu.environment.isEnabled;
            menu.add(action);
        }
    }

    const View shown;
    const std::vector<PickerOption> entries;
};

class EntriesPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override { show(as<EntriesNode>().shown, surroundings); }
};

std::unique_ptr<Place> EntriesNode::makePlace() const {
    return std::make_unique<EntriesPlace>();
}

class SwitchNode final : public Node {
public:
    SwitchNode(const QString& title, const Binding<bool>& isOn)
        : title(title)
        , isOn(isOn) {}
    std::unique_ptr<Place> makePlace() const override;

    const QString title;
    const Binding<bool> isOn;
};

class SwitchPlace final : public LeafPlace<UISwitch> {
public:
    SwitchPlace()
        : LeafPlace(make<UISwitch>()) {
        view->on(UIControlEvents::valueChanged, whileHere([this] {
                     // A copy, so that the call does not lean on the node that holds the binding,
                     // should the change lead to a new one.
                     const Binding<bool> isOn = as<SwitchNode>().isOn;
                     isOn.set(view->isOn());
                 }));
    }

protected:
    void apply(const Node*) override { show(); }
    void refresh() override { show(); }
    void show() override {
        bool isOn = false;
        // The value is read inside the watching block, and a refresh runs the same code as a new
        // node does, so both ways bring the switch up to date.
        watching([&] { isOn = as<SwitchNode>().isOn.get(); });
        view->setAccessibilityLabel(as<SwitchNode>().title);
        view->setOnTintColor(environment().tint);
        view->setEnabled(environment().isEnabled);
        // After a person has flipped the switch both sides agree, and it is left alone. It only
        // moves visibly when it is in a window; before that it simply starts in the right
        // position.
        if (view->isOn() != isOn) view->setOn(isOn, view->window() != nullptr);
    }
    CGSize measure(const Proposal&) override { return view->intrinsicContentSize(); }
};

std::unique_ptr<Place> SwitchNode::makePlace() const {
    return std::make_unique<SwitchPlace>();
}

class SegmentsNode final : public Node {
public:
    explicit SegmentsNode(const std::vector<PickerOption>& options)
        : options(options) {}
    std::unique_ptr<Place> makePlace() const override;

    const std::vector<PickerOption> options;
};

class SegmentsPlace final : public LeafPlace<UISegmentedControl> {
public:
    SegmentsPlace()
        : LeafPlace(make<UISegmentedControl>()) {
        view->on(UIControlEvents::valueChanged, whileHere([this] {
                     // Segments are inserted in the order of the options, so the index of one is
                     // the index of the other. The node is asked at the moment of the change, so
                     // the action is the current one even when the segments were not built anew.
                     const Action choose = as<SegmentsNode>().options[view->selectedSegmentIndex()].choose;
                     choose();
                 }));
    }

protected:
    void show() override {
        const auto& options = as<SegmentsNode>().options;
        QStringList titles;
        for (const PickerOption& option : options)
            titles.append(option.title);
        // Segments are rebuilt only when a title changes. Which one is chosen, and whether the
        // control can be used, is set each time below.
        if (shown != titles) {
            view->removeAllSegments();
            for (int i = 0; i < titles.size(); ++i)
                view->insertSegment(titles[i], i);
            shown = titles;
        }
        // If several options say they are chosen, the first one counts; if none does, no segment
        // is selected.
        const auto chosen = std::find_if(options.begin(), options.end(), [](const auto& one) { return one.isChosen; });
        view->setSelectedSegmentIndex(chosen == options.end() ? UISegmentedControl::noSegment
                                                              : int(chosen - options.begin()));
        view->setEnabled(environment().isEnabled);
        // On a ground that is nearer, track and thumb are nearer, too.
        if (!environment()[rowSurface]) return;
        view->setBackgroundColor(UIColor::named(u"toolbarSelectionColor"_s));
        view->setSelectedSegmentTintColor({0x6A / 255.0, 0x66 / 255.0, 0x5E / 255.0});
    }
    // Takes all the width it is offered, and its own width only where none is proposed. The height
    // is always its own.
    CGSize measure(const Proposal& proposal) override {
        const CGSize own = view->intrinsicContentSize();
        return {proposal.width.value_or(own.width), own.height};
    }

private:
    QStringList shown;
};

std::unique_ptr<Place> SegmentsNode::makePlace() const {
    return std::make_unique<SegmentsPlace>();
}

// What was chosen, and the menu behind it.
struct ChosenValue {
    QString name, value;
    View entries;

    View body() const {
        const View label = HStack(8, {Text(value).foreground(UIColor::named(u"label"_s)).lineLimit(1),
                                      Symbol(u"chevron.up.chevron.down"_s)
                                          .font(UIFont::system(symbolBox(18).pointSize))
                                          .foreground(UIColor::named(u"secondaryLabel"_s))});
        // The menu's builder keeps its own copy of the entries, so it does not depend on this
        // value still being there when the menu opens.
        const View menu = Menu(label, [entries = entries] { return Views{entries}; }).accessibilityLabel(name);
        // The name stands in front only in a row. Elsewhere it is still given as the accessibility
        // label.
        return env().isInRow && !name.isEmpty() ? LabeledContent(name, menu) : menu;
    }
};

} // namespace

View Toggle(const Words& title, const Binding<bool>& isOn) {
    const View row = HStack({Text(title.text), Spacer(), View(std::make_shared<SwitchNode>(title.text, isOn))});
    // The check mark shows the value as it was when the view was built, while the action reads it
    // again when chosen, so it flips what holds then.
    return View(std::make_shared<EntriesNode>(
        row, std::vector<PickerOption>{{title.text, isOn.get(), [isOn] { isOn.set(!isOn.get()); }}}));
}

View Picker(const Words& title, const std::vector<PickerOption>& options, PickerStyle style) {
    // This one has nothing to show on a screen; it only carries the options into the menu that the
    // chosen value opens.
    const View entries(std::make_shared<EntriesNode>(View(), options));
    const auto chosen = std::find_if(options.begin(), options.end(), [](const auto& one) { return one.isChosen; });
    // With options A and B, of which B is chosen, the menu style shows B. With none chosen it
    // shows the title in place of a value.
    const View shown =
        style == PickerStyle::segmented
            ? View(std::make_shared<SegmentsNode>(options))
            : View(ChosenValue{title.text, chosen == options.end() ? title.text : chosen->title, entries});
    // The options are given once more, so that a picker inside a menu adds them there directly,
    // whatever its style.
    return View(std::make_shared<EntriesNode>(shown, options));
}
