#pragma once

#include "platform/layers/CAMediaTimingFunction.h"

#include <functional>

// What changes in a scene between `begin` and `commit` goes there over a duration. Beyond that, changes are there at
// once.
namespace SCNTransaction {

struct Movement {
    double duration = 0;
    CAMediaTimingFunction timingFunction;
};

void begin();
void setAnimationDuration(double seconds);
void setAnimationTimingFunction(const CAMediaTimingFunction& function);
// When the duration is over: the place for the next transaction.
void setCompletionBlock(std::function<void()> block);
void commit();

const Movement& current();

} // namespace SCNTransaction
