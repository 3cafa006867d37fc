#pragma once

#include "platform/declarative/Lazy.h"

// Rows in groups with rounded corners, under titles: List({Section("admin.tags.list", {ForEach(tags, …)})}). A form is
// the same with controls in it. A tap anywhere in a row does what its only button does.
View List(Views views);
inline View Form(Views views) {
    return List(std::move(views));
}
