#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <iterator>
#include <optional>
#include <random>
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

template <class Element>
void safeRemove(std::vector<Element>& list, std::ptrdiff_t index) {
    removeAtIndices(list, {index});
}

// All, if there are not that many.
template <class Element>
std::vector<Element> firstElements(const std::vector<Element>& list, std::size_t count) {
    return {list.begin(), list.begin() + std::ptrdiff_t(std::min(count, list.size()))};
}

// One after the other. Where a change fails, those before it stay as they are then.
template <class Element, class Change>
void mutateEach(std::vector<Element>& list, const Change& change) {
    for (Element& element : list)
        change(element);
}

// Each is as likely.
template <class Element>
std::optional<Element> randomMember(const std::set<Element>& set) {
    if (set.empty()) return {};
    static thread_local std::mt19937 random{std::random_device{}()};
    return *std::next(set.begin(), std::uniform_int_distribution<std::ptrdiff_t>(0, std::ssize(set) - 1)(random));
}

template <class Element>
struct Insertion {
    bool isNew;
    Element member;
};
// One answer for each, in their order.
template <class Element>
std::vector<Insertion<Element>> insertContents(std::set<Element>& set, const std::vector<Element>& elements) {
    std::vector<Insertion<Element>> answers;
    for (const Element& element : elements) {
        const auto [place, isNew] = set.insert(element);
        answers.push_back({isNew, *place});
    }
    return answers;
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
