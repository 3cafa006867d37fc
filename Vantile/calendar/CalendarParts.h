#pragma once

#include "platform/declarative/View.h"

// What the pages of the calendar's toolbar are made of.

UIColor accentColor();
UIFont sectionFont();
View sectionTitle(const char* key);
// Rows on a ground of their own, parted by lines.
View card(const View& rows);
View cardDivider();
