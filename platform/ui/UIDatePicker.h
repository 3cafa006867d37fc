/*
 * Declares a control that shows a date on a UIPickerView and serves as that picker's delegate. The
 * picker asks it how many wheels there are, what a row says and how wide a wheel is, and hands a
 * selection back through didSelectRow. The date lives in one place, chosen, which date() returns
 * whichever style is on.
 */
#pragma once

#include "platform/foundation/Calendar.h"
#include "platform/ui/UIControl.h"
#include "platform/ui/UIPickerView.h"

using namespace Qt::StringLiterals;

class DateField;

// A date on wheels, in the order and the words of the person's language; or as a short text that opens a panel.
class UIDatePicker : public UIControl, public UIPickerViewDelegate {
public:
    enum class Mode { time, date, dateAndTime, yearAndMonth };
    enum class Style { wheels, compact };

    explicit UIDatePicker(const CGRect& frame = {});

    Date date() const { return chosen; }
    void setDate(Date date, bool animated = false);
    Mode datePickerMode() const { return mode; }
    void setDatePickerMode(Mode mode);
    void setPreferredDatePickerStyle(Style style);
    void setCalendar(const Calendar& calendar);
    // On which the short text stands.
    void setFieldColor(const UIColor& color);

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize size) const override;
    void layoutSubviews() override;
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
    // The wheels that a mode can be made of. A date or a time has no column as a whole, so it is
    // spread over several.
    enum class Column { day, month, year, hour, minute };

    void arrange();
    void arrangeWheels();
    void turnWheels(bool animated);
    void turnWheel(int component, bool animated);

    const Ref<UIPickerView> wheels;
    // In their place.
    Ref<DateField> field;
    Calendar calendar;
    Date chosen;
    UIColor fieldColor = UIColor::named(u"toolbarItemBackgroundColor"_s);
    Mode mode = Mode::date;
    Style style = Style::wheels;
    // One entry for each wheel: numberOfComponents is the size of this list, so entries for day,
    // month and year make three components.
    std::vector<Column> columns;
    QStringList months;
};
