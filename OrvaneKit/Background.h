#pragma once

#include <functional>

// Work on another thread for which nobody waits. An exception ends it with a line in the log.
void Background(std::function<void()> task);
