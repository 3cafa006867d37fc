#pragma once

#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"

// A list, and beside it what was chosen in it, where the screen has room for both. Elsewhere the links in the list open
// their screens on top of it. `hint` stands there before anything is chosen.
View ListAndDetail(const View& list, const Words& hint);
