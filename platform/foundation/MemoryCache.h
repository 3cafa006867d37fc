#pragma once

#include <QString>

#include <any>
#include <list>
#include <map>
#include <mutex>
#include <optional>

// The plain part of MemoryCache.
class AnyMemoryCache {
public:
    AnyMemoryCache(std::size_t countLimit, std::int64_t costLimit)
        : countLimit(countLimit)
        , costLimit(costLimit) {}

    void removeObject(const QString& key);
    void removeObjectsWithPrefix(const QString& prefix);

protected:
    ~AnyMemoryCache() = default;

    std::any find(const QString& key);
    void set(const QString& key, std::any object, std::int64_t cost);

private:
    struct Entry {
        QString key;
        std::any object;
        std::int64_t cost;
    };
    using Entries = std::list<Entry>; // the longest unused first

    void moveOut(Entries::iterator entry, Entries& removed);

    const std::size_t countLimit;
    const std::int64_t costLimit;

    std::mutex lock;
    Entries entries;
    std::map<QString, Entries::iterator> places;
    std::int64_t totalCost = 0;
};

// Keeps what is costly to make, up to a number of objects and a sum of costs. What was not used for longest goes first.
// Any thread.
template <class T>
class MemoryCache : public AnyMemoryCache {
public:
    using AnyMemoryCache::AnyMemoryCache;

    std::optional<T> object(const QString& key) {
        const std::any found = find(key);
        return found.has_value() ? std::optional(std::any_cast<const T&>(found)) : std::nullopt;
    }
    void setObject(const QString& key, T object, std::int64_t cost = 0) { set(key, std::move(object), cost); }
};
