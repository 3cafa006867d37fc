#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <optional>
#include <set>
#include <vector>

// Small questions to lists whose answer may be that there is nothing.

template <class Element>
std::optional<Element> elementAt(const std::vector<Element>& list, std::ptrdiff_t index) {
    if (index < 0 || index >= std::ptrdiff_t(list.size())) return {};
    return list[std::size_t(index)];
}

// Places outside of the list, and those that are named twice, do no harm.
template <class Element>
void removeAtIndices(std::vector<Element>& list, std::vector<std::ptrdiff_t> indices) {
    std::sort(indices.begin(), indices.end(), std::greater());
    indices.erase(std::unique(indices.begin(), indices.end()), indices.end());
    for (const std::ptrdiff_t index : indices)
        if (index >= 0 && index < std::ptrdiff_t(list.size())) list.erase(list.begin() + index);
}

// Adds the element at the end, or takes its first occurrence out.
template <class Element>
void toggle(std::vector<Element>& list, const Element& element) {
    const auto found = std::find(list.begin(), list.end(), element);
    if (found == list.end()) {
        list.push_back(element);
    } else {
        list.erase(found);
    }
}
template <class Element>
void toggle(std::set<Element>& set, const Element& element) {
    if (!set.erase(element)) set.insert(element);
}

// Nothing changes if none matches.
template <class Element, class Matches>
void replaceFirst(std::vector<Element>& list, const Element& with, const Matches& matches) {
    const auto found = std::find_if(list.begin(), list.end(), matches);
    if (found != list.end()) *found = with;
}

template <class List>
bool isEmptyOrNil(const std::optional<List>& list) {
    return !list || list->empty();
}
