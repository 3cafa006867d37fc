/*
 * Holds objects by key in a list ordered by use, with a map from each key to its place in the
 * list, so that finding and evicting need no walk through it. List, map and cost total change
 * together under one lock.
 */
#include "platform/foundation/MemoryCache.h"

// What leaves the cache ends outside of the lock: its destructor may use the cache.

std::any AnyMemoryCache::find(const QString& key) {
    const std::lock_guard guard(lock);
    const auto place = places.find(key);
    if (place == places.end()) return {};
    entries.splice(entries.end(), entries, place->second);
    return place->second->object;
}

void AnyMemoryCache::set(const QString& key, std::any object, std::int64_t cost) {
    // Declared before the guard and so destroyed after it, when the lock is free again.
    Entries removed;
    const std::lock_guard guard(lock);
    if (const auto place = places.find(key); place != places.end()) moveOut(place->second, removed);
    places[key] = entries.insert(entries.end(), Entry{key, std::move(object), cost});
    totalCost += cost;
    // With a cost limit of 10, adding a cost of 3 to 4 and 5 makes 12, so the oldest entry, the 4,
    // goes and 8 remain. An object that alone costs more than the limit ends up evicted too.
    while (!entries.empty() && (entries.size() > countLimit || totalCost > costLimit))
        moveOut(entries.begin(), removed);
}

void AnyMemoryCache::removeObject(const QString& key) {
    Entries removed;
    const std::lock_guard guard(lock);
    if (const auto place = places.find(key); place != places.end()) moveOut(place->second, removed);
}

void AnyMemoryCache::removeObjectsWithPrefix(const QString& prefix) {
    Entries removed;
    const std::lock_guard guard(lock);
    // Keys with the same prefix are neighbours in the sorted map. The iterator moves on before
    // moveOut erases the element that it pointed to.
    for (auto place = places.lower_bound(prefix); place != places.end() && place->first.startsWith(prefix);)
        moveOut((place++)->second, removed);
}

void AnyMemoryCache::moveOut(Entries::iterator entry, Entries& removed) {
    totalCost -= entry->cost;
    places.erase(entry->key);
    removed.splice(removed.end(), entries, entry);
}
