#pragma once

#include <cstdint>
#include <limits>

// The system's random source, for std::shuffle and the distributions. Any thread.
struct SystemRandomNumberGenerator {
    using result_type = std::uint64_t;

    static constexpr result_type min() { return 0; }
    static constexpr result_type max() { return std::numeric_limits<result_type>::max(); }
    result_type operator()() const;

    // From now on the same numbers follow for the same seed.
    static void seed(std::uint64_t seed);
};
