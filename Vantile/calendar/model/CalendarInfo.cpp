#include "Vantile/calendar/model/CalendarInfo.h"

#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/model/CalendarStyleManager.h"
#include "platform/foundation/Coder.h"

CalendarInfo::CalendarInfo(int month, int year)
    : month(month)
    , year(year)
    , style(CalendarStyleManager::shared()->styles->front()->copyToWear()) {}

Ref<CalendarInfo> CalendarInfo::copy() const {
    const auto copy = make<CalendarInfo>(*this);
    copy->style = style->copyToWear();
    return copy;
}

void CalendarInfo::fields(Coder& c) {
    c.required("month", month);
    c.required("year", year);
    c.lenient("style", style);
    if (c.isReading() && !style) style = make<CalendarStyleInfo>("NONE");
    c.lenient("selectedDays", selectedDays);
}
