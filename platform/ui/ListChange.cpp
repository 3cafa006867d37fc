#include "platform/ui/ListChange.h"

#include <algorithm>

void ListChange::move(IndexPath before, IndexPath after) {
    leaving.insert(before);
    coming.insert(after);
    moved[before] = after;
}

std::optional<IndexPath> ListChange::newPlace(IndexPath before) const {
    if (const auto found = moved.find(before); found != moved.end()) return found->second;
    if (leaving.contains(before)) return std::nullopt;
    IndexPath after = before;
    after.item -= int(std::distance(leaving.lower_bound(IndexPath(0, before.section)), leaving.lower_bound(before)));
    for (auto each = coming.lower_bound(IndexPath(0, before.section)); each != coming.end() && *each <= after; ++each)
        ++after.item;
    return after;
}

bool ListChange::leads(const std::vector<int>& before, const std::vector<int>& after) const {
    if (before.size() != after.size()) return false;
    const auto fit = [](const std::set<IndexPath>& places, const std::vector<int>& counts) {
        return std::all_of(places.begin(), places.end(), [&](IndexPath each) {
            return each.section >= 0 && each.section < int(counts.size()) && each.item >= 0 &&
                   each.item < counts[std::size_t(each.section)];
        });
    };
    if (!fit(leaving, before) || !fit(coming, after)) return false;
    std::vector<int> counts = before;
    for (const IndexPath each : leaving)
        --counts[std::size_t(each.section)];
    for (const IndexPath each : coming)
        ++counts[std::size_t(each.section)];
    return counts == after;
}
