/*
 * Adds, weighs and compares rows of floats, the inner loops of filters that go through an image
 * line by line. Most functions are compiled twice, for Haswell and for any other processor, and
 * the fitting one is chosen when the program runs. They check no bounds: the caller provides all
 * the values that a window or a step reaches.
 */
#include "platform/filters/Rows.h"

#include <algorithm>

namespace filters {

namespace {

// Eight numbers in one register, or in two where the computer has no wide ones.
using Eight = float __attribute__((vector_size(32)));

// Always inlined, so that it is compiled with the instructions of the clone that calls it. Copying
// with memcpy allows rows at any address.
[[gnu::always_inline]] inline void add(Eight& sum, const float* values, float weight) {
    Eight loaded;
    __builtin_memcpy(&loaded, values, sizeof loaded);
    sum += loaded * weight;
}

// These sums stay in registers while the weights go by.
constexpr int block = 32;

[[gnu::always_inline]] inline void convolveBlock(float* results, const float* values, int step, const float* weights,
                                                 int weightCount) {
    Eight a{}, b{}, c{}, d{};
    for (int tap = 0; tap < weightCount; ++tap, values += step) {
        add(a, values, weights[tap]);
        add(b, values + 8, weights[tap]);
        add(c, values + 16, weights[tap]);
        add(d, values + 24, weights[tap]);
    }
    __builtin_memcpy(results, &a, sizeof a);
    __builtin_memcpy(results + 8, &b, sizeof b);
    __builtin_memcpy(results + 16, &c, sizeof c);
    __builtin_memcpy(results + 24, &d, sizeof d);
}

} // namespace

[[gnu::target_clones("arch=haswell", "default")]]
void addRow(float* __restrict sums, const float* values, float weight, int count) {
    for (int i = 0; i < count; ++i)
        sums[i] += values[i] * weight;
}

[[gnu::target_clones("arch=haswell", "default")]]
void convolve(float* results, const float* values, int step, const float* weights, int weightCount, int count) {
    int done = 0;
    for (; done + block <= count; done += block)
        convolveBlock(results + done, values + done, step, weights, weightCount);
    // What is left after the last full block, fewer than 32 results, is summed one by one.
    for (; done < count; ++done) {
        float sum = 0;
        for (int tap = 0; tap < weightCount; ++tap)
            sum += values[done + tap * step] * weights[tap];
        results[done] = sum;
    }
}

void addUp(float* values, int count) {
    float sum = 0;
    for (int i = 0; i < count; ++i)
        values[i] = sum += values[i];
}

[[gnu::target_clones("arch=haswell", "default")]]
void addWindow(float* __restrict results, const float* sums, int reach, float part, float weight, int count) {
    // The difference of two running sums is the sum of what lies between. With reach 1 and part
    // 0.25, result i gets values i - 1 to i + 1 in full and a quarter of i - 2 and i + 2. So
    // `sums` must be readable from -reach - 2 up to count + reach.
    const float *right = sums + reach, *left = sums - reach - 1;
    const float ofInner = (1 - part) * weight, ofOuter = part * weight;
    for (int i = 0; i < count; ++i)
        results[i] += (right[i] - left[i]) * ofInner + (right[i + 1] - left[i - 1]) * ofOuter;
}

[[gnu::target_clones("arch=haswell", "default")]]
void largestOfTwo(float* __restrict results, const float* a, const float* b, int count) {
    for (int i = 0; i < count; ++i)
        results[i] = std::max(a[i], b[i]);
}

[[gnu::target_clones("arch=haswell", "default")]]
void keepLargest(float* __restrict results, const float* a, const float* b, float weight, int count) {
    // Weighing after the choice gives the same as weighing both, as long as the weight is not
    // negative.
    for (int i = 0; i < count; ++i)
        results[i] = std::max(results[i], std::max(a[i], b[i]) * weight);
}

} // namespace filters
