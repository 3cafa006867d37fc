#pragma once

#include "platform/declarative/View.h"

// The entries of a list, each known by an identity of its own, so that its state moves with it.
struct ListEntries {
    std::vector<Identity> ids;
    // Reads what it needs of the entry by itself, and is built anew alone.
    std::function<View(std::size_t index)> build;
};
View ForEach(ListEntries entries);

// ForEach(tags, [](const Tag& tag) { return TagRow{tag}; }) knows the entries by their `id`; another member or function
// that tells them apart comes second: ForEach(texts, &Text::key, …).
template <class List, class Id, class Build>
View ForEach(const List& list, const Id& id, Build build) {
    auto items = std::make_shared<const std::vector<typename List::value_type>>(list.begin(), list.end());
    std::vector<Identity> ids;
    ids.reserve(items->size());
    for (const auto& item : *items)
        ids.emplace_back(std::invoke(id, item));
    return ForEach({std::move(ids),
                    [items, build = std::move(build)](std::size_t index) -> View { return build((*items)[index]); }});
}

template <class List, class Build>
View ForEach(const List& list, Build build) {
    return ForEach(list, [](const auto& item) { return item.id; }, std::move(build));
}

// By their number: 0, 1, … count - 1.
View ForEach(int count, std::function<View(int index)> build);
