#pragma once

#include <compare>

// The place of an item in a list: its section, and its number there. In a table an item is a row.
struct IndexPath {
    IndexPath() = default;
    constexpr explicit IndexPath(int item, int section = 0)
        : section(section)
        , item(item) {}

    int section = 0;
    int item = 0;

    auto operator<=>(const IndexPath&) const = default;
};
