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

    // Never empty. The objects are those that the store keeps, so calendars wear copies: whatever is changed in one of
    // the person's own is saved.
    Published<std::vector<Ref<CalendarStyleInfo>>> styles;

    // Becomes the first.
    void addStyle(const Ref<CalendarStyleInfo>& style);
    // Does nothing for a built-in one.
    void deleteStyle(const CalendarStyleInfo& style);
    // Whether the style is one of the person's own, or a copy of it.
    bool isOwn(const CalendarStyleInfo& style) const;

    // A calendar has changed what it wears. If that is one of the person's own styles, it looks like that from now on.
    void follow(const CalendarStyleInfo& worn);
    // Gives a style that has come with a page the id of the one from which it was made, if that is still to be told.
    void recognize(CalendarStyleInfo& worn) const;

private:
    void localStylesChanged();
    void saveLocalStyles() const;

    TolerantList<Ref<CalendarStyleInfo>> localStyles;
    std::vector<Ref<CalendarStyleInfo>> builtinStyles;
    Tokens changes;
};
