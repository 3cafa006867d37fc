#pragma once

#include "platform/foundation/Coder.h"
#include "platform/foundation/Error.h"

#include <map>

// A list in which one damaged entry must not cost the others: it is kept as it is and written back at its place.
template <class T>
struct TolerantList {
    std::vector<T> entries;
    std::map<std::size_t, Value> unreadable; // by place in the whole list

    bool operator==(const TolerantList&) const = default;
};

template <class T>
void code(Coder& c, TolerantList<T>& list) {
    std::vector<Value> parts;
    if (c.isReading()) {
        c.value(parts);
        list = {};
        for (std::size_t place = 0; place < parts.size(); ++place) {
            try {
                list.entries.push_back(Coder::read<T>(parts[place], c.dates()));
            } catch (const Error&) {
                list.unreadable.emplace(place, parts[place]);
            }
        }
        return;
    }
    auto kept = list.unreadable.begin();
    const auto putBack = [&](bool all) {
        for (; kept != list.unreadable.end() && (all || kept->first <= parts.size()); ++kept)
            parts.push_back(kept->second);
    };
    for (const T& entry : list.entries) {
        putBack(false);
        parts.push_back(Coder::write(entry, c.dates()));
    }
    putBack(true);
    c.value(parts);
}
