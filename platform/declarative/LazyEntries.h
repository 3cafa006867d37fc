#pragma once

#include "platform/declarative/ForEach.h"
#include "platform/declarative/Place.h"

#include <limits>

// What tells one entry of a lazy list from the others: where it is written, and in a ForEach its identity.
struct LazyKey {
    quint64 path = 0;
    Identity id = 0;

    bool operator==(const LazyKey&) const = default;
    bool operator<(const LazyKey& other) const { return path == other.path ? id < other.id : path < other.path; }
};

struct LazyEntry {
    enum class Role { row, header, footer };
    static constexpr std::size_t itself = std::numeric_limits<std::size_t>::max();

    LazyKey key;
    // The view, or the ForEach that builds it.
    View source;
    std::size_t index = itself;
    Role role = Role::row;
    // 0 for what stands in no section.
    int section = 0;
    // How many columns of a grid it takes.
    int columns = 1;

    View build() const { return index == itself ? source : source.node()->listEntries()->build(index); }
};

// The entries of a lazy list in their order, none of them built.
class LazyEntries {
public:
    explicit LazyEntries(const Views& views) { add(views, 1); }

    void add(const Views& views, quint64 path);
    void add(const View& view, quint64 path);
    void addSection(const View& header, const Views& views, const View& footer, quint64 path);

    std::vector<LazyEntry> all;

private:
    int section = 0;
    int sections = 0;
    LazyEntry::Role role = LazyEntry::Role::row;
};
