#pragma once

#include <bit>
#include <compare>
#include <concepts>
#include <cstdint>

// Tells apart what is painted: equal things have equal digests, and two different ones practically never.
class Digest {
public:
    template <std::integral T>
    void add(T value) {
        mix(std::uint64_t(value));
    }
    void add(double value) { mix(std::bit_cast<std::uint64_t>(value)); }
    void add(const Digest& other) {
        mix(other.first);
        mix(other.second);
    }

    std::uint64_t hash() const { return first; }
    bool operator==(const Digest&) const = default;

private:
    void mix(std::uint64_t value) {
        first = (std::rotl(first, 27) ^ value) * 0x9e3779b97f4a7c15u;
        second = (std::rotl(second, 31) + value) * 0xd6e8feb86659fd93u;
        first ^= first >> 32;
        second ^= second >> 29;
    }

    std::uint64_t first = 0x243f6a8885a308d3u;
    std::uint64_t second = 0x13198a2e03707344u;
};
