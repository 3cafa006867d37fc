#pragma once

#include <compare>
#include <cstdint>
#include <optional>

struct OperatingSystemVersion {
    int major = 0;
    int minor = 0;
    int patch = 0;

    auto operator<=>(const OperatingSystemVersion&) const = default;
};

// The device that the app runs on. Values that are set hold in place of the computer's own.
class ProcessInfo {
public:
    static ProcessInfo& processInfo();

    OperatingSystemVersion operatingSystemVersion{18, 5, 0};
    std::optional<std::int64_t> assumedPhysicalMemory;
    std::optional<std::int64_t> assumedFreeMemory;

    // Bytes.
    std::int64_t physicalMemory() const;
    std::int64_t freeMemory() const;
};
