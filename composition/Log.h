#pragma once

#include <atomic>

class QString;

// What goes wrong in a film while it is put together or played. A program chooses what it wants to read.
namespace Log {

// The bits add up.
enum Output { info = 1, debug = 2, warnings = 4, errors = 8, all = 15 };
inline std::atomic<int> output = debug | warnings | errors;

void error(const QString& message);
void warning(const QString& message);

} // namespace Log
