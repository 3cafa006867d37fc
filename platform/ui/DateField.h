#pragma once

#include "platform/foundation/Calendar.h"
#include "platform/ui/UIStackView.h"

class UIButton;

// A date as a short text. A tap on it opens the days of its month, a tap on the time the wheels for that.
class DateField : public UIStackView {
public:
    DateField(const Calendar& calendar, Date date, bool showsTime);

    // Told when a person has chosen another date.
    std::function<void(Date)> onChange;

    void setDate(Date date);
    void setColor(const UIColor& color);

private:
    void openDays();
    void openTime();
    // In a bubble at the button.
    void open(const Ref<UIView>& panel, const Ref<UIButton>& at);
    void choose(Date date);

    const Calendar calendar;
    Date chosen;
    const Ref<UIButton> day, time;
};
