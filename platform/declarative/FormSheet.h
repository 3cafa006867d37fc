#pragma once

#include "platform/declarative/View.h"

// The contents of a sheet in which something is made or changed: a way out, a title and the button that saves, over
// groups of rows. The sheet closes when `save` says that it has worked; until then nothing can be pressed.
View FormSheet(const char* title, bool canSave, std::function<Task<bool>()> save, Views sections);
