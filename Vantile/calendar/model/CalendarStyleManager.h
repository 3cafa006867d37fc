#pragma once

#include "platform/foundation/Published.h"
#include "platform/foundation/TolerantList.h"

class CalendarStyleInfo;

// The calendar styles that a person can choose: their own, which the settings keep, before those that the program
// ships.
class CalendarStyleManager final : public ObservableObject {
public:
    static const Ref<CalendarStyleManager>& shared();
    // For tests: reads everything anew.
    static void replaceShared(Ref<CalendarStyleManager> manager);

    CalendarStyleManager();

    // Never empty. The objects are those that the store keeps: whatever is changed in one of the person's own is saved.
    Published<std::vector<Ref<CalendarStyleInfo>>> styles;

    // Becomes the first.
    void addStyle(const Ref<CalendarStyleInfo>& style);
    // Does nothing for a built-in one.
    void deleteStyle(const CalendarStyleInfo& style);

private:
    void localStylesChanged();
    void saveLocalStyles() const;

    TolerantList<Ref<CalendarStyleInfo>> localStyles;
    std::vector<Ref<CalendarStyleInfo>> builtinStyles;
    Tokens changes;
};
