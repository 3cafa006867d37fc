#pragma once

#include "platform/media/SoundOutput.h"

#include <algorithm>
#include <cmath>
#include <vector>

// A sound device that hears what the test lets through.
class Ear final : public SoundOutput {
public:
    Ear() { replace(this); }
    ~Ear() override { replace(nullptr); }

    double heard() const override { return double(samples.size()); }
    void listen(double seconds) {
        std::vector<float> block(std::size_t(seconds * format.sampleRate) * 2);
        mix(block.data(), int(block.size() / 2));
        // Of two channels, the left one.
        for (std::size_t i = 0; i < block.size(); i += 2)
            samples.push_back(block[i]);
    }
    double loudest() const {
        double peak = 0;
        for (const double sample : samples)
            peak = std::max(peak, std::abs(sample));
        return peak;
    }

    std::vector<double> samples;
};
