#pragma once

#include "platform/foundation/Error.h"

#include <functional>

// What nobody caught, in an event handler or in a task that nobody awaits: it is logged, and told to whoever has asked
// for it, later and on the main loop. The work goes on.
void reportUncaught(const std::exception_ptr& error);

void tellUncaughtErrors(std::function<void(const Error&)> tell);
