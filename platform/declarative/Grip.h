#pragma once

#include "platform/declarative/View.h"

// A handle by which a person carries its row through the list. `move` is told -1 or 1 whenever the row is to change
// places with the one above or below it.
View Grip(std::function<void(int way)> move);
