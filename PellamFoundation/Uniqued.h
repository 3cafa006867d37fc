#pragma once

#include <functional>
#include <type_traits>
#include <unordered_set>
#include <vector>

// The first element of each key, in order. Without a function the element is its own key.
template <class Element, class Key = std::identity>
std::vector<Element> uniqued(const std::vector<Element>& elements, Key keyOf = {}) {
    std::unordered_set<std::decay_t<std::invoke_result_t<Key&, const Element&>>> known;
    std::vector<Element> unique;
    for (const Element& element : elements) {
        if (known.insert(std::invoke(keyOf, element)).second) unique.push_back(element);
    }
    return unique;
}
