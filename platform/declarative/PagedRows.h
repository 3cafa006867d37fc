#pragma once

#include "platform/declarative/ForEach.h"
#include "platform/declarative/Stack.h"

#include <optional>

// How far a list has come that gets its rows page by page.
struct Paging {
    bool isLoading = false;
    // What went wrong with the last page.
    std::optional<QString> error = {};
    // Shown in place of rows.
    const char* emptyText = "";
    QString emptySymbol = {};
    // Called when the last row comes into sight.
    Action loadMore = {};
    Action retry = {};
};

// What stands after the rows: a ring, an error with a way on, or that there is nothing.
View PagingFooter(const Paging& paging, bool isEmpty);

// For a Section or a lazy column: PagedRows(m.tags(), paging, [](const Tag& tag) { return TagRow{tag}; })
template <class List, class Build>
View PagedRows(const List& items, const Paging& paging, Build build) {
    using Item = typename List::value_type;
    if (items.empty()) return PagingFooter(paging, true);
    const auto last = items.back().id;
    return Group({ForEach(items,
                          [build, last, more = paging.loadMore](const Item& item) {
                              // A row stays the same view when others come behind it.
                              const bool isLast = item.id == last;
                              const Action next = isLast ? more : Action();
                              return build(item).onAppear(next).onChange(isLast, next);
                          }),
                  PagingFooter(paging, false)});
}
