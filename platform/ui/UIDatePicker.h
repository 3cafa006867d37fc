#pragma once

#include "platform/foundation/Calendar.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIPickerView.h"

// A date on wheels, in the order and the words of the person's language.
class UIDatePicker : public UIControl, public UIPickerViewDelegate {
public:
    enum class Mode { date, dateAndTime, yearAndMonth };

    explicit UIDatePicker(const CGRect& frame = {});

    Date date() const { return chosen; }
    void setDate(Date date, bool animated = false);
    Mode datePickerMode() const { return mode; }
    void setDatePickerMode(Mode mode);
    void setCalendar(const Calendar& calendar);

    CGSize intrinsicContentSize() const override { return wheels->intrinsicContentSize(); }
    CGSize sizeThatFits(CGSize size) const override { return wheels->sizeThatFits(size); }
    bool canBecomeFirstResponder() const override { return false; }
    bool yieldsToScrolling() const override { return false; }

    int numberOfComponents(const UIPickerView&) override { return int(columns.size()); }
    int numberOfRows(const UIPickerView&, int component) override;
    QString titleForRow(const UIPickerView&, int row, int component) override;
    double widthForComponent(const UIPickerView&, int component) override;
    void didSelectRow(UIPickerView&, int row, int component) override;

protected:
    void stateDidChange() override;

private:
    enum class Column { day, month, year, hour, minute };

    void arrange();
    void turnWheels(bool animated);
    void turnWheel(int component, bool animated);

    const Ref<UIPickerView> wheels;
    Calendar calendar;
    Date chosen;
    Mode mode = Mode::date;
    std::vector<Column> columns;
    QStringList months;
};
