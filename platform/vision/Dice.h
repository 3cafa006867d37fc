#pragma once

#include <cstdint>

namespace patches {

// The same every time: a photo is always cleaned in the same way.
class Dice {
public:
    explicit Dice(std::uint32_t seed)
        : state(seed * 2654435761u + 1) {
        next();
    }
    std::uint32_t next() {
        state ^= state << 13;
        state ^= state >> 17;
        return state ^= state << 5;
    }
    int upTo(int reach) { return int(next() % std::uint32_t(2 * reach + 1)) - reach; }

private:
    std::uint32_t state;
};

} // namespace patches
