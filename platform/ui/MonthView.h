#pragma once

#include "platform/foundation/Calendar.h"
#include "platform/ui/UIControl.h"

class UIButton;
class UILabel;

// The days of a month, of which one is chosen. The time of the day stays as it is.
class MonthView : public UIControl {
public:
    MonthView(const Calendar& calendar, Date date);

    Date date() const { return chosen; }

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    void layoutSubviews() override;
    // Arrows go to the neighbouring day and week, Page Up and Page Down to the neighbouring month.
    bool keyPressed(const UIKey& key) override;

private:
    class Day;

    void turn(int months);
    void choose(Date date);
    void update();

    const Calendar calendar;
    Date chosen;
    // Any time in the month that is shown.
    Date shown;
    const Ref<UILabel> title;
    const Ref<UIButton> previous, next;
    std::vector<Ref<UILabel>> weekdays;
    std::vector<Ref<Day>> days;
};
