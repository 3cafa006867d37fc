/*
 * Works out where items and sections end up after removals, insertions and moves, and whether
 * these account for the counts before and after. What leaves is looked up by old numbers and what
 * comes by new ones, in ordered sets. A number is therefore first lowered by what left ahead of
 * it, then raised by what came at or ahead of it. A move is entered as leaving and as coming, so
 * it shifts the others too.
 */
#include "platform/ui/ListChange.h"

#include <algorithm>

namespace {

bool areWithin(const std::set<IndexPath>& places, const std::vector<int>& counts) {
    return std::all_of(places.begin(), places.end(), [&](IndexPath each) {
        return each.section >= 0 && each.section < int(counts.size()) && each.item >= 0 &&
               each.item < counts[std::size_t(each.section)];
    });
}

bool areWithin(const std::set<int>& sections, const std::vector<int>& counts) {
    // The set is ordered, so its two ends bound all the numbers in it.
    return sections.empty() || (*sections.begin() >= 0 && *sections.rbegin() < int(counts.size()));
}

} // namespace

void ListChange::move(IndexPath before, IndexPath after) {
    leaving.insert(before);
    coming.insert(after);
    moved[before] = after;
}

void ListChange::moveSection(int before, int after) {
    leavingSections.insert(before);
    comingSections.insert(after);
    movedSections[before] = after;
}

std::optional<int> ListChange::newSection(int before) const {
    if (const auto found = movedSections.find(before); found != movedSections.end()) return found->second;
    if (leavingSections.contains(before)) return std::nullopt;
    int after = before - int(std::distance(leavingSections.begin(), leavingSections.lower_bound(before)));
    // Must go upwards, as each new section pushes the number on before the next is compared. Old
    // section 2 with 0 removed becomes 1; new sections 1 and 2 then make it 2 and 3.
    for (auto each = comingSections.begin(); each != comingSections.end() && *each <= after; ++each)
        ++after;
    return after;
}

std::optional<IndexPath> ListChange::newPlace(IndexPath before) const {
    if (const auto found = moved.find(before); found != moved.end()) return found->second;
    const auto section = newSection(before.section);
    // Moved items have been answered above, so a move out of a renewed or removed section still
    // has a place.
    if (!section || leaving.contains(before) || renews(before.section)) return std::nullopt;
    IndexPath after(before.item, *section);
    after.item -= int(std::distance(leaving.lower_bound(IndexPath(0, before.section)), leaving.lower_bound(before)));
    for (auto each = coming.lower_bound(IndexPath(0, *section)); each != coming.end() && *each <= after; ++each)
        ++after.item;
    return after;
}

bool ListChange::leads(const std::vector<int>& before, const std::vector<int>& after) const {
    if (before.size() - leavingSections.size() + comingSections.size() != after.size()) return false;
    if (!areWithin(leavingSections, before) || !areWithin(renewedSections, before) ||
        !areWithin(comingSections, after) || !areWithin(leaving, before) || !areWithin(coming, after))
        return false;
    // Sections that are new, or as good as new, hold what they hold.
    std::vector<std::optional<int>> counts(after.size());
    for (int section = 0; section < int(before.size()); ++section) {
        if (const auto now = newSection(section); now && !renews(section))
            counts[std::size_t(*now)] = before[std::size_t(section)];
    }
    // Items that leave along with their section find no count here and change nothing.
    const auto add = [&](std::optional<int> section, int change) {
        if (section && counts[std::size_t(*section)]) *counts[std::size_t(*section)] += change;
    };
    for (const IndexPath each : leaving)
        add(newSection(each.section), -1);
    for (const IndexPath each : coming)
        add(each.section, 1);
    for (std::size_t section = 0; section < after.size(); ++section) {
        if (counts[section] && *counts[section] != after[section]) return false;
    }
    return true;
}
