#pragma once

#include "Vantile/backend/V2Gallery.h"
#include "Vantile/backend/V2Tag.h"

#include <variant>

// An entry of the home feed. It is only ever read.
using V2FeedItem = std::variant<V2Gallery, V2Tag>;

void fields(Coder& c, V2FeedItem& item);
