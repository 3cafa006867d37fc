#pragma once

#include "platform/declarative/View.h"

// What the sheets of the catalogue and of the console share at their top edge: a grabber, and, if it is wanted, a round
// cross that closes them.
View appSheetChrome(const View& sheet, bool showsCloseButton);
