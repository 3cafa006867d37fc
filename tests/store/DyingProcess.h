#pragma once

#include <functional>

// Does the work in a copy of this process, which dies at its nth change of the disk, in the middle of it. The changes
// count from `beginToDie` on, which the work calls once it is ready. False when the work got through. This process must
// not have any threads yet.
//
// In a power cut, what was written and not yet forced to the disk goes as well: of such files only the names are left.
enum class Death { killed, powerCut };
bool diesAtChange(int count, Death death, const std::function<void()>& work);
void beginToDie();
