#pragma once

#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"

// On or off: a switch behind its name, or an entry with a check mark in a menu.
View Toggle(const Words& title, const Binding<bool>& isOn);

// One of several values. By itself it shows the chosen one and opens a menu, in a list behind its name; within a menu
// its entries stand there.
enum class PickerStyle { menu, segmented };
struct PickerOption {
    QString title;
    bool isChosen;
    Action choose;
    QString symbol = {};
};
View Picker(const Words& title, const std::vector<PickerOption>& options, PickerStyle style = PickerStyle::menu);

// A value that can be chosen, and how it is shown.
template <class Value>
struct TaggedOption {
    Value value;
    QString title;
    QString symbol = {};
};
template <class Option, class Title>
TaggedOption<Option> taggedPickerOption(const Option& option, const Title& title) {
    return {option, title(option)};
}

template <class Selection, class Value>
std::vector<PickerOption> pickerOptions(const Binding<Selection>& selection,
                                        const std::vector<TaggedOption<Value>>& options) {
    std::vector<PickerOption> all;
    for (const auto& [value, title, symbol] : options)
        all.push_back({title, selection.get() == value, [selection, value = value] { selection.set(value); }, symbol});
    return all;
}

// Picker("admin.period", s->period, periods), where the selection may also be absent.
template <class Selection, class Value>
View Picker(const Words& title, const Binding<Selection>& selection, const std::vector<TaggedOption<Value>>& options,
            PickerStyle style = PickerStyle::menu) {
    return Picker(title, pickerOptions(selection, options), style);
}
template <class Selection, class Value>
View Picker(const Words& title, Published<Selection>& selection, const std::vector<TaggedOption<Value>>& options,
            PickerStyle style = PickerStyle::menu) {
    return Picker(title, Binding<Selection>(selection), options, style);
}
