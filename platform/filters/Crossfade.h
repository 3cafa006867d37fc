#pragma once

#include "platform/filters/Recipe.h"

namespace filters {

// From one input to the other, as far as the alpha of `parts` says. Where only one of them is seen, it is handed on as
// it is.
Pixels crossfade(const Sources& sources, std::size_t from, std::size_t to, const Pixels& parts);

} // namespace filters
