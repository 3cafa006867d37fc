#pragma once

#include <functional>
#include <vector>

// Some of the samples of a recording.
struct SoundPart {
    std::size_t start, end;

    bool operator==(const SoundPart&) const = default;
};

// Where somebody speaks, cut at pauses. `sound` has 16,000 samples a second. Ends early, with what there is, once
// `isCancelled` says so.
std::vector<SoundPart> spokenParts(const std::vector<float>& sound, const std::function<bool()>& isCancelled);
