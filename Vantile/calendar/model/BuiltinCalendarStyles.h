#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class CalendarStyleInfo;

// The styles that the program ships, made anew.
std::vector<Ref<CalendarStyleInfo>> builtinCalendarStyles();
