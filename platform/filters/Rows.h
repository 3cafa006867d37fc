#pragma once

// Loops over rows of numbers in which the filters spend their time, for the widest registers that the computer has.
namespace filters {

// sums[i] += values[i] * weight
void addRow(float* sums, const float* values, float weight, int count);

// results[i] = values[i] * weights[0] + values[i + step] * weights[1] + …
void convolve(float* results, const float* values, int step, const float* weights, int weightCount, int count);

// Every number becomes the sum of all up to it.
void addUp(float* values, int count);

// Adds what lies around each pixel, up to `reach` on both sides and the next ones in part, out of the running sums of a
// row.
void addWindow(float* results, const float* sums, int reach, float part, float weight, int count);

// results[i] = max(a[i], b[i])
void largestOfTwo(float* results, const float* a, const float* b, int count);
// results[i] = max(results[i], a[i] * weight, b[i] * weight)
void keepLargest(float* results, const float* a, const float* b, float weight, int count);

} // namespace filters
