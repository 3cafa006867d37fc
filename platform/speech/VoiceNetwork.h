#pragma once

#include <array>
#include <vector>

class QUrl;

// A small network that hears whether somebody speaks. It looks at 32 ms at a time and remembers what came before, so
// one listens to one recording, from its beginning to its end.
class VoiceNetwork {
public:
    static constexpr int sampleRate = 16000;
    static constexpr int step = 512;
    // How many samples before those of a step it also needs.
    static constexpr int before = 64;

    // Throws when the file cannot be read. All networks share its numbers.
    explicit VoiceNetwork(const QUrl& file);

    // How sure it is, from 0 to 1, that somebody speaks during the last `step` of `before + step` samples.
    float hear(const float* sound);

private:
    std::shared_ptr<const std::vector<float>> numbers;
    std::array<float, 128> state{}, memory{};
};
