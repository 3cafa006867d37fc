#pragma once

#include "platform/ui/IndexPath.h"

#include <map>
#include <optional>
#include <set>
#include <vector>

// What happens to the items of a list in one go. They leave by the numbers that they had before, and come by those that
// they have afterwards. So do whole sections.
class ListChange {
public:
    void remove(IndexPath before) { leaving.insert(before); }
    void insert(IndexPath after) { coming.insert(after); }
    void move(IndexPath before, IndexPath after);

    void removeSection(int before) { leavingSections.insert(before); }
    void insertSection(int after) { comingSections.insert(after); }
    void moveSection(int before, int after);
    // All its items leave, and others come.
    void renewSection(int before) { renewedSections.insert(before); }

    // None for an item that leaves.
    std::optional<IndexPath> newPlace(IndexPath before) const;
    std::optional<int> newSection(int before) const;
    bool renews(int section) const { return renewedSections.contains(section); }
    // Whether so many items in each section become so many.
    bool leads(const std::vector<int>& before, const std::vector<int>& after) const;

private:
    std::set<IndexPath> leaving, coming;
    std::map<IndexPath, IndexPath> moved;
    std::set<int> leavingSections, comingSections, renewedSections;
    std::map<int, int> movedSections;
};
