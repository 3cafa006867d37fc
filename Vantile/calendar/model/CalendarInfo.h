#pragma once

#include "platform/foundation/Published.h"

#include <set>

class CalendarStyleInfo;
class Coder;

// What a calendar element shows: a month, its marked days, and the style in which it is drawn. Changes within the style
// are announced by the style alone.
class CalendarInfo : public ObservableObject {
public:
    CalendarInfo() = default; // to be read into
    // In the first style of the store.
    CalendarInfo(int month, int year);

    Ref<CalendarInfo> copy() const;
    void fields(Coder& c);

    Published<int> month = 1; // to 12
    Published<int> year = 2001;
    Published<Ref<CalendarStyleInfo>> style;
    Published<std::set<int>> selectedDays;
};
