#pragma once

#include "platform/declarative/AnyValue.h"
#include "platform/declarative/View.h"
#include "platform/declarative/Words.h"

// The contents of a sheet in which something is made or changed: a way out, a title and the button that saves, over
// groups of rows. The sheet closes when `save` says that it has worked; until then nothing can be pressed. Whoever
// saves by another way, such as the answer to a question, says so by `isBusy` and closes the sheet. Where the first
// choice ends everything, there is nothing to save.
//
// `typed` is all that a person can change here, as any one value. Once it is another one than at first, nothing closes
// the sheet without a question. While there is none, the form has nothing to lose.
View FormSheet(const Words& title, bool canSave, std::function<Task<bool>()> save, Views sections,
               const std::optional<AnyValue>& typed, bool isBusy = false);
