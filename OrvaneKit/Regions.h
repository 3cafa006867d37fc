#pragma once

#include <QString>

#include <optional>

// The flag of a region: "DE" gives the German one. Without a code it is the region of the person; what is no region of
// two letters has none.
QString emojiFlag(const std::optional<QString>& regionCode = {});
