#pragma once

#include "Vantile/calendar/model/CalendarStyleChoices.h"
#include "platform/graphics/UIFont.h"
#include "platform/ui/UIControl.h"

class UIImageView;
class UILabel;

// One day of a month: its number and, while it is selected, the shape that marks it. It knows no calendar.
class CalendarDayButton final : public UIControl {
public:
    CalendarDayButton();

    enum class CellDecoration { none, circle, roundedSquare };
    struct Look {
        UIFont font = UIFont::system(17);
        double kerning = 0; // in points
        UIColor normalTextColor, weekendTextColor, selectedTextColor;
        CalendarBackgroundSelection selectedBackgroundID = CalendarBackgroundSelection::circle;
        UIColor selectedBackgroundColor;
        double selectedShapeScale = 1; // of the width; a larger shape reaches beyond the cell
        CellDecoration cellDecoration = CellDecoration::none;
        UIColor cellDecorationColor;
    };
    void setLook(const Look& look);
    // Nothing leaves the cell empty.
    void setNumber(std::optional<int> number, bool isWeekend);

    void layoutSubviews() override;

protected:
    void stateDidChange() override { updateAppearance(); }

private:
    void updateContent();
    void updateAppearance();

    const Ref<UIImageView> imageView;
    const Ref<UILabel> titleLabel;
    Look look;
    std::optional<int> number;
    bool isWeekend = false;
};
