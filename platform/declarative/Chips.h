#pragma once

#include "platform/declarative/Choice.h"

// What is written on a tint of the colour is half white.
UIColor onOwnTint(const UIColor& color);
// A word on a tint of its colour.
View StatusChip(const QString& text, const UIColor& color);

// Views in a line that goes on below when it is full.
View WrappingRow(double gap, double lineGap, Views views);
inline View ChipRow(Views chips) {
    return WrappingRow(8, 6, std::move(chips));
}

// Small buttons with signs, each of which opens a menu. One that is lit changes what the list shows. Under the mouse a
// tip tells its name and what is chosen.
struct FilterTile {
    Words name;
    QString symbol;
    bool isLit;
    std::function<Views()> menu;
    QString value = {};
    bool isEnabled = true;
};
View FilterBar(std::vector<FilterTile> tiles);

// A tile that offers the options and bears the sign of the chosen one, which is lit if that is not the usual one.
template <class Value>
FilterTile filterTile(const Words& name, const Binding<Value>& chosen, const std::vector<TaggedOption<Value>>& options,
                      const Value& usual) {
    FilterTile tile{
        name, {}, !(chosen.get() == usual), [name, chosen, options] { return Views{Picker(name, chosen, options)}; }};
    for (const TaggedOption<Value>& option : options) {
        if (!(option.value == chosen.get())) continue;
        tile.symbol = option.symbol;
        tile.value = option.title;
    }
    return tile;
}
template <class Value>
FilterTile filterTile(const Words& name, Published<Value>& chosen, const std::vector<TaggedOption<Value>>& options,
                      const Value& usual) {
    return filterTile(name, Binding<Value>(chosen), options, usual);
}
