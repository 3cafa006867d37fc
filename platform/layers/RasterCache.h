#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/layers/Digest.h"

#include <list>
#include <mutex>
#include <optional>
#include <unordered_map>

// Keeps finished pixels of what is drawn again and again: the still parts of a film, and all but the one thing that a
// finger moves. It is asked by what is painted, so it can never be out of date, and a picture comes out the same with
// and without it.
class RasterCache {
public:
    static RasterCache& shared();

    explicit RasterCache(std::size_t byteLimit)
        : byteLimit(byteLimit) {}

    // A bitmap that holds the area, and perhaps more.
    std::optional<Bitmap> find(const Digest& digest, const QRect& area);
    // Only what comes again within a few pictures is worth its memory: what moves looks different each time, and a film
    // that is played again comes too late. What no picture has shown for long, such as a project that was closed, goes.
    void beginPicture();
    bool isWorthKeeping(const Digest& digest);
    void keep(const Digest& digest, const Bitmap& bitmap);
    std::size_t byteCount() const;

private:
    struct Entry {
        Digest digest;
        Bitmap bitmap;
        // The picture that showed it last.
        std::uint64_t picture;
    };
    struct Hash {
        std::size_t operator()(const Digest& digest) const { return digest.hash(); }
    };
    void remove(std::list<Entry>::iterator entry);

    mutable std::mutex lock;
    const std::size_t byteLimit;
    std::size_t bytes = 0;
    // The last used one comes first.
    std::list<Entry> entries;
    std::unordered_map<Digest, std::list<Entry>::iterator, Hash> places;
    // What was painted lately, forgotten as other things fall into the same slot.
    struct Sighting {
        std::uint64_t hash = 0;
        std::uint64_t picture = 0;
    };
    std::array<Sighting, 4096> sightings;
    std::uint64_t picture = 0;
};
