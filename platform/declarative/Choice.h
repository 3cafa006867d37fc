#pragma once

#include "platform/declarative/View.h"
#include "platform/foundation/Localized.h"

// On or off: a switch behind its name, or an entry with a check mark in a menu.
View Toggle(const char* title, const Binding<bool>& isOn);

// One of several values. By itself it shows the chosen one and opens a menu; within a menu its entries stand there.
enum class PickerStyle { menu, segmented };
struct PickerOption {
    QString title;
    bool isChosen;
    Action choose;
};
View Picker(const QString& title, const std::vector<PickerOption>& options, PickerStyle style = PickerStyle::menu);

// Picker("admin.period", s->period, {{Period::week, "week"}, {Period::month, "month"}}), where the selection may also
// be absent.
template <class Selection, class Value>
View Picker(const char* title, Published<Selection>& selection, const std::vector<std::pair<Value, QString>>& options,
            PickerStyle style = PickerStyle::menu) {
    std::vector<PickerOption> all;
    for (const auto& [value, name] : options)
        all.push_back({name, selection.get() == value,
                       [binding = Binding<Selection>(selection), value = value] { binding.set(value); }});
    return Picker(localized(QString::fromUtf8(title)), all, style);
}
