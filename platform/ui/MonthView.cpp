#include "platform/ui/MonthView.h"

#include "platform/foundation/DateTexts.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UILabel.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr int weekLength = 7, weeks = 6;
constexpr double cell = 44, margin = 8, weekdayHeight = 20, daySize = 36;

Ref<UIButton> arrow(const char* symbol) {
    const auto button = make<UIButton>(UIButtonConfiguration::barIcon());
    button->setImage(UIImage::system(QLatin1String(symbol)));
    return button;
}

} // namespace

// One stop for the Tab key is enough for all of them.
class MonthView::Day final : public UIButton {
public:
    Day()
        : UIButton(look()) {}

    bool canBecomeFirstResponder() const override { return false; }

private:
    static Configuration look() {
        Configuration look = Configuration::chip();
        look.backgroundColor = UIColor::clear();
        look.font = UIFont::system(15);
        look.cornerRadius = daySize / 2;
        look.contentInsets = {};
        look.minimumSize = {daySize, daySize};
        return look;
    }
};

MonthView::MonthView(const Calendar& calendar, Date date)
    : calendar(calendar)
    , chosen(date)
    , shown(date)
    , title(make<UILabel>())
    , previous(arrow("chevron.left"))
    , next(arrow("chevron.right")) {
    title->setFont(UIFont::system(17, UIFont::Weight::semibold));
    addSubview(title);
    previous->on(UIControlEvents::touchUpInside, weakly(this, [](MonthView& self) { self.turn(-1); }));
    next->on(UIControlEvents::touchUpInside, weakly(this, [](MonthView& self) { self.turn(1); }));
    addSubview(previous);
    addSubview(next);
    const QStringList names = shortWeekdayNames();
    for (int i = 0; i < weekLength; ++i) {
        const auto label = make<UILabel>();
        label->setFont(UIFont::system(12));
        label->setTextColor(UIColor::named(u"secondaryLabel"_s));
        label->setTextAlignment(NSTextAlignment::center);
        label->setText(names.value((calendar.firstWeekday() - 1 + i) % weekLength));
        weekdays.push_back(label);
        addSubview(label);
    }
    for (int i = 1; i <= 31; ++i) {
        const auto day = make<Day>();
        day->setTitle(QString::number(i));
        day->on(UIControlEvents::touchUpInside, weakly(this, [i](MonthView& self) {
                    Calendar::Components date = self.calendar.components(self.chosen);
                    const Calendar::Components month = self.calendar.components(self.shown);
                    date.year = month.year;
                    date.month = month.month;
                    date.day = i;
                    self.choose(self.calendar.date(date));
                }));
        days.push_back(day);
        addSubview(day);
    }
    update();
    sizeToFit();
}

void MonthView::turn(int months) {
    shown = calendar.adding(months, Calendar::Unit::Month, shown);
    update();
}

void MonthView::choose(Date date) {
    if (chosen == date) return;
    chosen = shown = date;
    update();
    sendActions(UIControlEvents::valueChanged);
}

void MonthView::update() {
    title->setText(monthAndYearText(shown));
    const int count = calendar.daysInMonth(shown);
    const int selected = calendar.isSameMonth(chosen, shown) ? calendar.components(chosen).day : 0;
    for (int i = 0; i < int(days.size()); ++i) {
        days[std::size_t(i)]->setHidden(i >= count);
        days[std::size_t(i)]->setSelected(i + 1 == selected);
    }
    setNeedsLayout();
}

CGSize MonthView::intrinsicContentSize() const {
    return {2 * margin + weekLength * cell, 2 * margin + cell + weekdayHeight + weeks * cell};
}

void MonthView::layoutSubviews() {
    const CGRect room = bounds().insetBy(margin, margin);
    const double width = room.width() / weekLength;
    title->setFrame({room.minX() + margin, room.minY(), room.width() - margin - 2 * cell, cell});
    previous->setFrame({room.maxX() - 2 * cell, room.minY(), cell, cell});
    next->setFrame({room.maxX() - cell, room.minY(), cell, cell});
    const double top = room.minY() + cell;
    for (int i = 0; i < weekLength; ++i)
        weekdays[std::size_t(i)]->setFrame({room.minX() + i * width, top, width, weekdayHeight});

    Calendar::Components first = calendar.components(shown);
    first.day = 1;
    const int before = (calendar.weekday(calendar.date(first)) - calendar.firstWeekday() + weekLength) % weekLength;
    for (int i = 0; i < int(days.size()); ++i) {
        const int place = before + i;
        days[std::size_t(i)]->setFrame({room.minX() + (place % weekLength) * width + (width - daySize) / 2,
                                        top + weekdayHeight + place / weekLength * cell + (cell - daySize) / 2, daySize,
                                        daySize});
    }
}

bool MonthView::keyPressed(const UIKey& key) {
    using Code = UIKey::Code;
    if (!isFirstResponder()) return UIControl::keyPressed(key);
    const auto move = [&](int count, Calendar::Unit unit) {
        choose(calendar.adding(count, unit, chosen));
        return true;
    };
    switch (key.code) {
    case Code::left:
        return move(-1, Calendar::Unit::Day);
    case Code::right:
        return move(1, Calendar::Unit::Day);
    case Code::up:
        return move(-weekLength, Calendar::Unit::Day);
    case Code::down:
        return move(weekLength, Calendar::Unit::Day);
    case Code::pageUp:
        return move(-1, Calendar::Unit::Month);
    case Code::pageDown:
        return move(1, Calendar::Unit::Month);
    default:
        return UIControl::keyPressed(key);
    }
}
