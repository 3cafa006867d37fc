#pragma once

#include "platform/declarative/View.h"

// A word on a tint of its colour.
View StatusChip(const QString& text, const UIColor& color);

// Views in a line that goes on below when it is full.
View WrappingRow(double gap, double lineGap, Views views);
inline View ChipRow(Views chips) {
    return WrappingRow(8, 6, std::move(chips));
}

// Small buttons with signs, each of which opens a menu. One that is lit changes what the list shows.
struct FilterTile {
    const char* name;
    QString symbol;
    bool isLit;
    std::function<Views()> menu;
};
View FilterBar(std::vector<FilterTile> tiles);
