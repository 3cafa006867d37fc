#include "platform/filters/Block.h"

#include <algorithm>
#include <mutex>
#include <new>
#include <vector>

namespace filters {

namespace {

constexpr std::align_val_t line{64};

class Shelf {
public:
    explicit Shelf(std::size_t capacity)
        : capacity(capacity) {}
    ~Shelf() {
        for (const Idle& each : idle)
            ::operator delete(each.values, line);
    }

    // The smallest that is large enough and not far too large.
    Block take(std::size_t count) {
        auto best = idle.end();
        for (auto each = idle.begin(); each != idle.end(); ++each) {
            if (each->size >= count && each->size <= 2 * count && (best == idle.end() || each->size < best->size))
                best = each;
        }
        if (best == idle.end()) return {};
        Block block(best->values, GiveBack{best->size});
        total -= best->size;
        idle.erase(best);
        return block;
    }

    // The oldest make room.
    void put(float* values, std::size_t size) {
        idle.push_back({values, size});
        total += size;
        while (total > capacity) {
            ::operator delete(idle.front().values, line);
            total -= idle.front().size;
            idle.erase(idle.begin());
        }
    }

private:
    struct Idle {
        float* values;
        std::size_t size;
    };
    const std::size_t capacity;
    std::size_t total = 0;
    std::vector<Idle> idle;
};

// Tiles are taken and given back by the thousand: each thread has its own.
constexpr std::size_t largestTile = 1 << 15;
thread_local Shelf tiles(8 * largestTile);

// For whole pictures. Never destroyed: threads of the pool may still give back when the program ends.
struct Pictures {
    std::mutex lock;
    Shelf shelf{std::size_t(160) << 18};
};
Pictures& pictures() {
    static Pictures& only = *new Pictures;
    return only;
}

} // namespace

Block newBlock(std::size_t count) {
    const auto known = [&] {
        if (count <= largestTile) return tiles.take(count);
        const std::lock_guard guard(pictures().lock);
        return pictures().shelf.take(count);
    };
    if (Block block = known()) return block;
    return Block(static_cast<float*>(::operator new(count * sizeof(float), line)), GiveBack{count});
}

void GiveBack::operator()(float* values) const {
    if (size <= largestTile) return tiles.put(values, size);
    const std::lock_guard guard(pictures().lock);
    pictures().shelf.put(values, size);
}

} // namespace filters
