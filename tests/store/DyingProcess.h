#pragma once

#include <functional>

// Does the work in a copy of this process, which dies at its nth change of the disk, in the middle of it. The changes
// count from `beginToDie` on, which the work calls once it is ready. False when the work got through. This process must
// not have any threads yet.
bool diesAtChange(int count, const std::function<void()>& work);
void beginToDie();
