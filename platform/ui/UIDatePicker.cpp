#include "platform/ui/UIDatePicker.h"

#include "platform/foundation/Clock.h"
#include "platform/foundation/DateTexts.h"
#include "platform/ui/ControlLook.h"
#include "platform/ui/DateField.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int firstYear = 1900, lastYear = 2100;

} // namespace

UIDatePicker::UIDatePicker(const CGRect& frame)
    : UIControl(frame)
    , wheels(make<UIPickerView>())
    , calendar(Calendar::current())
    , chosen(Clock::current().now())
    , months(monthNames()) {
    addSubview(wheels);
    arrange();
}

void UIDatePicker::setDate(Date date, bool animated) {
    if (chosen == date) return;
    chosen = date;
    if (field) return field->setDate(date);
    wheels->reloadAllComponents();
    turnWheels(animated);
}

void UIDatePicker::setDatePickerMode(Mode next) {
    if (mode == next) return;
    mode = next;
    arrange();
}

void UIDatePicker::setPreferredDatePickerStyle(Style next) {
    if (style == next) return;
    style = next;
    arrange();
}

void UIDatePicker::setCalendar(const Calendar& next) {
    calendar = next;
    arrange();
}

void UIDatePicker::setFieldColor(const UIColor& color) {
    if (fieldColor == color) return;
    fieldColor = color;
    if (field) field->setColor(color);
}

void UIDatePicker::arrange() {
    if (field) std::exchange(field, nullptr)->removeFromSuperview();
    wheels->setHidden(style == Style::compact);
    if (style == Style::wheels) {
        arrangeWheels();
    } else {
        field = make<DateField>(calendar, chosen, mode == Mode::dateAndTime);
        field->onChange = weakly(this, [](UIDatePicker& self, Date date) {
            self.chosen = date;
            self.sendActions(UIControlEvents::valueChanged);
        });
        field->setColor(fieldColor);
        addSubview(field);
    }
    setNeedsLayout();
    invalidateIntrinsicContentSize();
}

// As a short date is written.
void UIDatePicker::arrangeWheels() {
    const QString example = dateText(calendar.date({.year = 2033, .month = 11, .day = 25}), DateStyle::Short);
    columns = {Column::day, Column::month, Column::year};
    const auto place = [&](Column column) {
        return example.indexOf(column == Column::day ? u"25"_s : column == Column::month ? u"11"_s : u"33"_s);
    };
    std::sort(columns.begin(), columns.end(), [&](Column a, Column b) { return place(a) < place(b); });
    if (mode == Mode::yearAndMonth) std::erase(columns, Column::day);
    if (mode == Mode::time) columns.clear();
    if (mode == Mode::time || mode == Mode::dateAndTime) columns.insert(columns.end(), {Column::hour, Column::minute});
    wheels->setDelegate(this);
    turnWheels(false);
}

CGSize UIDatePicker::intrinsicContentSize() const {
    return field ? field->intrinsicContentSize() : wheels->intrinsicContentSize();
}

CGSize UIDatePicker::sizeThatFits(CGSize size) const {
    return field ? field->intrinsicContentSize() : wheels->sizeThatFits(size);
}

void UIDatePicker::layoutSubviews() {
    (field ? Ref<UIView>(field) : Ref<UIView>(wheels))->setFrame(bounds());
}

void UIDatePicker::turnWheels(bool animated) {
    for (int i = 0; i < int(columns.size()); ++i)
        turnWheel(i, animated);
}

void UIDatePicker::turnWheel(int component, bool animated) {
    const Calendar::Components now = calendar.components(chosen);
    const auto row = [&] {
        switch (columns[std::size_t(component)]) {
        case Column::day:
            return now.day - 1;
        case Column::month:
            return now.month - 1;
        case Column::year:
            return now.year - firstYear;
        case Column::hour:
            return now.hour;
        case Column::minute:
            return now.minute;
        }
        return 0;
    };
    wheels->selectRow(row(), component, animated);
}

int UIDatePicker::numberOfRows(const UIPickerView&, int component) {
    switch (columns[std::size_t(component)]) {
    case Column::day:
        return calendar.daysInMonth(chosen);
    case Column::month:
        return 12;
    case Column::year:
        return lastYear - firstYear + 1;
    case Column::hour:
        return 24;
    case Column::minute:
        return 60;
    }
    return 0;
}

QString UIDatePicker::titleForRow(const UIPickerView&, int row, int component) {
    switch (columns[std::size_t(component)]) {
    case Column::day:
        return QString::number(row + 1);
    case Column::month:
        return months.value(row);
    case Column::year:
        return QString::number(firstYear + row);
    case Column::hour:
        return dateText(calendar.date({.year = 2001, .hour = row}), countsHoursTo24() ? u"HH"_s : u"h a"_s);
    case Column::minute:
        return u"%1"_s.arg(row, 2, 10, QLatin1Char('0'));
    }
    return {};
}

double UIDatePicker::widthForComponent(const UIPickerView&, int component) {
    switch (columns[std::size_t(component)]) {
    case Column::month:
        return 2;
    case Column::year:
    case Column::hour:
        return 1.2;
    default:
        return 0.9;
    }
}

void UIDatePicker::didSelectRow(UIPickerView&, int row, int component) {
    Calendar::Components next = calendar.components(chosen);
    switch (columns[std::size_t(component)]) {
    case Column::day:
        next.day = row + 1;
        break;
    case Column::month:
        next.month = row + 1;
        break;
    case Column::year:
        next.year = firstYear + row;
        break;
    case Column::hour:
        next.hour = row;
        break;
    case Column::minute:
        next.minute = row;
        break;
    }
    // The 31st of a shorter month is its last day.
    Calendar::Components month = next;
    month.day = 1;
    next.day = std::min(next.day, calendar.daysInMonth(calendar.date(month)));
    chosen = calendar.date(next);
    const auto days = std::find(columns.begin(), columns.end(), Column::day);
    if (days != columns.end() && columns[std::size_t(component)] != Column::day) {
        const int place = int(days - columns.begin());
        wheels->reloadComponent(place);
        turnWheel(place, true);
    }
    sendActions(UIControlEvents::valueChanged);
}

void UIDatePicker::stateDidChange() {
    showDisabled(*layer(), !isEnabled());
    setUserInteractionEnabled(isEnabled());
}
