#pragma once

#include "platform/declarative/View.h"

// The row above a wall: its name, the tabs in the middle or as near to it as the others let them be, and buttons at the
// right. The tabs take what room there is, the name gives way to them.
View TopRow(const View& name, const View& tabs, const View& buttons);
