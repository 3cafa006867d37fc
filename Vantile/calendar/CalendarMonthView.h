#pragma once

#include "platform/ui/ReadTogether.h"
#include "platform/ui/UIView.h"

class CAShapeLayer;
class CalendarDayButton;
class CalendarInfo;
class CalendarStyleInfo;
class Font;
class UIImage;
class UILabel;

// A month as a card, in the style of its calendar. It is as high as its weeks need.
class CalendarMonthView final : public UIView, public ReadTogether {
public:
    explicit CalendarMonthView(double width);
    ~CalendarMonthView() override;

    // Everything anew, as it is now.
    void show(const CalendarInfo& calendar);
    // Only the marked days.
    void refreshDaySelection(const CalendarInfo& calendar);

    std::function<void(int day)> dayTapped;
    std::function<void()> titleTapped;

    // The card alone, with at least so many pixels from side to side.
    Ref<UIImage> picture(int fewestPixels);

private:
    void tapTitle() {
        if (titleTapped) titleTapped();
    }
    // Each returns how far down it reaches.
    double layOutTitle(const CalendarInfo& calendar);
    double layOutWeekdays(const CalendarStyleInfo& style, double above);
    double layOutDays(const CalendarInfo& calendar, double above);
    void drawGrid(const CalendarStyleInfo& style, int weeks);
    void drawOutline(const CalendarStyleInfo& style);
    void drawBackground(const CalendarStyleInfo& style);

    const double width;
    const double cellSide;

    const Ref<UIView> innerContainerView;
    const Ref<UILabel> titleLabel, yearLabel;
    const Ref<UIView> weekdaysContainerView, weekdayDividerView, daysContainerView;
    const Ref<CAShapeLayer> dayGridLayer, outlineDashLayer;
    Ref<CALayer> backgroundLayer;
    struct DayButton {
        int day;
        Ref<CalendarDayButton> button;
    };
    std::vector<DayButton> dayButtons; // without those of other months
};
