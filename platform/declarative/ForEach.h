#pragma once

#include "platform/declarative/View.h"

// The entries of a list, each known by an identity of its own, so that its state moves with it.
class ListEntries {
public:
    virtual ~ListEntries() = default;
    // Reads what it needs of the entry by itself, and is built anew alone.
    virtual View build(std::size_t index) const = 0;

    std::vector<Identity> ids;
};
View ForEach(std::unique_ptr<ListEntries> entries);

template <class Item, class Build>
class ListEntriesOf final : public ListEntries {
public:
    ListEntriesOf(std::vector<Item> items, Build builder)
        : items(std::move(items))
        , builder(std::move(builder)) {}
    View build(std::size_t index) const override { return builder(items[index]); }

    const std::vector<Item> items;

private:
    const Build builder;
};

// ForEach(tags, [](const Tag& tag) { return TagRow{tag}; }) knows the entries by their `id`; another member or function
// that tells them apart comes second: ForEach(texts, &Text::key, …).
template <class List, class Id, class Build>
View ForEach(const List& list, const Id& id, Build build) {
    using Item = typename List::value_type;
    auto* entries = new ListEntriesOf<Item, Build>({list.begin(), list.end()}, std::move(build));
    std::unique_ptr<ListEntries> owned(entries);
    for (const Item& item : entries->items)
        entries->ids.push_back(std::invoke(id, item));
    return ForEach(std::move(owned));
}

template <class List, class Build>
    requires requires { typename List::value_type; }
View ForEach(const List& list, Build build) {
    return ForEach(list, [](const auto& item) { return item.id; }, std::move(build));
}

// By their number: 0, 1, … count - 1.
View ForEach(int count, std::function<View(int index)> build);
