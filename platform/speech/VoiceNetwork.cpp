#include "platform/speech/VoiceNetwork.h"

#include "platform/foundation/Error.h"
#include "platform/foundation/FileManager.h"

#include <algorithm>
#include <cmath>
#include <cstring>

using namespace Qt::StringLiterals;

namespace {

constexpr int window = 256;
constexpr int pitches = 129;
constexpr int moments = 4;
constexpr int cells = 128;

struct Convolution {
    int inputs, outputs, stride;

    constexpr int weights() const { return inputs * outputs * 3; }
};
constexpr Convolution convolutions[] = {{pitches, 128, 1}, {128, 64, 2}, {64, 64, 2}, {64, cells, 1}};

constexpr int gates = 4 * cells;
constexpr std::size_t numberCount = [] {
    std::size_t count = 2 * pitches * window;
    for (const Convolution& each : convolutions)
        count += std::size_t(each.weights() + each.outputs);
    return count + 2 * gates * cells + 2 * gates + cells + 1;
}();

// Eight sums side by side are what processors do fastest.
float product(const float* a, const float* b, int count) {
    constexpr int lanes = 8;
    float sums[lanes] = {};
    for (int i = 0; i < count; i += lanes) {
        for (int lane = 0; lane < lanes; ++lane)
            sums[lane] += a[i + lane] * b[i + lane];
    }
    float sum = 0;
    for (const float each : sums)
        sum += each;
    return sum;
}

float sigmoid(float x) {
    return 1 / (1 + std::exp(-x));
}

// So many values at each of a few moments.
struct Frames {
    int channels, length;
    std::array<float, std::size_t(pitches) * moments> values{};

    float& at(int channel, int moment) { return values[std::size_t(channel * length + moment)]; }
};

// How loud each pitch is.
Frames pitchesOf(const float* sound, const float* waves) {
    Frames frames{pitches, moments};
    for (int moment = 0; moment < moments; ++moment) {
        const float* const part = sound + moment * window / 2;
        for (int pitch = 0; pitch < pitches; ++pitch) {
            const float cosine = product(waves + pitch * window, part, window);
            const float sine = product(waves + (pitch + pitches) * window, part, window);
            frames.at(pitch, moment) = std::hypot(cosine, sine);
        }
    }
    return frames;
}

Frames convolved(Frames& in, const Convolution& by, const float* weights) {
    Frames out{by.outputs, (in.length - 1) / by.stride + 1};
    const float* const bias = weights + by.weights();
    for (int output = 0; output < by.outputs; ++output) {
        for (int moment = 0; moment < out.length; ++moment) {
            float sum = bias[output];
            for (int input = 0; input < by.inputs; ++input) {
                for (int tap = 0; tap < 3; ++tap) {
                    const int from = moment * by.stride + tap - 1;
                    if (from < 0 || from >= in.length) continue;
                    sum += weights[(output * by.inputs + input) * 3 + tap] * in.at(input, from);
                }
            }
            out.at(output, moment) = std::max(0.0f, sum);
        }
    }
    return out;
}

std::shared_ptr<const std::vector<float>> readNumbers(const QUrl& file) {
    const QByteArray bytes = FileManager::read(file);
    if (std::size_t(bytes.size()) != numberCount * sizeof(float))
        throw Error(u"VoiceNetwork"_s, 1, u"This file holds no network that hears voices."_s);
    const auto numbers = std::make_shared<std::vector<float>>(numberCount);
    std::memcpy(numbers->data(), bytes.constData(), std::size_t(bytes.size()));
    return numbers;
}

} // namespace

VoiceNetwork::VoiceNetwork(const QUrl& file)
    : numbers(readNumbers(file)) {}

float VoiceNetwork::hear(const float* sound) {
    // The end is mirrored, so that the last window is full.
    std::array<float, std::size_t(before + step + window / 4)> padded;
    constexpr int given = before + step;
    std::copy_n(sound, given, padded.begin());
    for (int i = 0; std::size_t(given + i) < padded.size(); ++i)
        padded[std::size_t(given + i)] = sound[given - 2 - i];

    const float* place = numbers->data();
    Frames frames = pitchesOf(padded.data(), place);
    place += 2 * pitches * window;
    for (const Convolution& each : convolutions) {
        frames = convolved(frames, each, place);
        place += each.weights() + each.outputs;
    }

    const float* const inputs = place;
    const float* const memories = inputs + gates * cells;
    const float* const biases = memories + gates * cells;
    const float* const answers = biases + 2 * gates;
    std::array<float, gates> gate;
    for (int i = 0; i < gates; ++i) {
        gate[std::size_t(i)] = product(inputs + i * cells, frames.values.data(), cells) +
                               product(memories + i * cells, state.data(), cells) + biases[i] + biases[gates + i];
    }
    float answer = answers[cells];
    for (std::size_t i = 0; i < cells; ++i) {
        memory[i] = sigmoid(gate[cells + i]) * memory[i] + sigmoid(gate[i]) * std::tanh(gate[2 * cells + i]);
        state[i] = sigmoid(gate[3 * cells + i]) * std::tanh(memory[i]);
        answer += answers[i] * std::max(0.0f, state[i]);
    }
    return sigmoid(answer);
}
