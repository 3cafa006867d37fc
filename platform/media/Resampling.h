#pragma once

// Reads sound at another speed, and so at another pitch: each result is worked out from the samples around its place.
// Nothing is kept from one place to the next, so speed may change at any of them without a click.
namespace Resampling {

// How many samples before and after a place are looked at.
int reach(double speed);

// One sample for each channel. `samples` begins `reach` samples before the whole part of the place; `fraction` is the
// rest of it.
void read(const float* samples, double fraction, double speed, int channels, float* result);

} // namespace Resampling
