/*
 * Builds a list section from a month grid, the controls for a manual promotion and the entries of
 * the selected day. calendarGridDays() supplies the dates, month() cuts them into rows, and
 * dayCell() asks the model what falls on each. Taps and paging only change the shared state, whose
 * displayedMonth and selectedDay decide what the next build shows.
 */
#include "Vantile/console/promotions/AdminPromotionCalendar.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/promotions/AdminPromotionRows.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using State = AdminPromotionsView::State;

// calendarGridDays() produces weeks * daysOfWeek dates, 42 in all, and month() indexes just as
// many without a check of its own, so both have to keep using these constants.
constexpr int daysOfWeek = 7, weeks = 6;
constexpr double gap = 8, cellHeight = 70, markHeight = 17;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// Deep enough for white text.
const UIColor blue{0x1F / 255.0, 0x6F / 255.0, 0xD1 / 255.0};
const UIColor orange{0xAD / 255.0, 0x62 / 255.0, 0};
const UIColor red{0xD0 / 255.0, 0x34 / 255.0, 0x2C / 255.0};

struct Mark {
    QString text;
    UIColor color;
};

// One is a disc; several join into one capsule, however narrow the day.
View marksRow(const std::vector<Mark>& marks) {
    Views views;
    for (const Mark& mark : marks) {
        // A lone mark is 17 by 17, which the capsule clips to a disc. Two take 13 each, and with
        // the gap 26.5. Three are two counts and the exclamation mark: 11 + 11 + 7 and two gaps of
        // 0.5 make 30, more than the 26 of the frame, and Leading lets the excess run out at the
        // trailing side.
        const double width = marks.size() == 1 ? markHeight : marks.size() == 2 ? 13 : mark.text == u"!" ? 7 : 11;
        views.push_back(Text(mark.text)
                            .font(UIFont::system(11, UIFontWeight::bold))
                            .foreground(UIColor::white())
                            .lineLimit(1)
                            .minimumScaleFactor(0.5)
                            .frame(width, markHeight)
                            .background(mark.color));
    }
    // Three reach into the padding.
    return HStack(0.5, std::move(views)).clipShape(Capsule()).frame(26, markHeight, Leading);
}

struct AdminPromotionCalendarDayCell {
    Date date;
    bool isCurrentMonth, isSelected, isToday;
    qsizetype promotionsCount;
    int conflictCount;
    qsizetype holidayCount;
    Action action;

    View body() const {
        std::vector<Mark> marks;
        // A selected cell is filled with the same blue, on which a blue mark would vanish, so the
        // mark turns to a translucent dark tone there.
        if (promotionsCount > 0)
            marks.push_back({QString::number(promotionsCount), isSelected ? UIColor::gray(0, 0.32) : blue});
        if (holidayCount > 0) marks.push_back({QString::number(holidayCount), orange});
        if (conflictCount > 0) marks.push_back({u"!"_s, red});

        // Selection is tested first, so a selected day of a neighbouring month still gets white
        // text on the blue ground instead of the faded one.
        const UIColor text = isSelected       ? UIColor::white()
                             : isCurrentMonth ? UIColor::named(u"label"_s)
                                              : quiet().withAlphaComponent(0.6);
        // Today comes before the month here: it keeps its blue tint even where it stands among the
        // days of a neighbouring month.
        const UIColor ground = isSelected ? blue
                               : isToday  ? blue.withAlphaComponent(0.14)
                                          : quiet().withAlphaComponent(isCurrentMonth ? 0.12 : 0.08);
        const View number = Text(QString::number(Calendar::current().components(date).day))
                                .font(UIFont::system(12, isSelected ? UIFontWeight::semibold : UIFontWeight::regular))
                                .foreground(text);
        const View label = VStack(Leading, 6, {number, marksRow(marks)})
                               .padding(gap)
                               .frame({}, cellHeight, TopLeading)
                               .fillWidth(TopLeading)
                               .background(RoundedRectangle(10).fill(ground));
        // The same number can stand in the grid twice, such as the 1 of this month and of the
        // next, so the spoken label gives the whole date.
        return Button(label, action)
            .buttonStyle(ButtonStyle::plain)
            .accessibilityLabel(dateText(date, DateStyle::Medium));
    }
};

View weekdays() {
    QStringList names = shortWeekdayNames();
    // firstWeekday() counts from 1 while the list counts from 0. With a first weekday of 2 the
    // rotation begins at index 1, and the name that stood in front moves to the end.
    // calendarGridDays() uses the same first weekday, which keeps the names above their columns.
    std::ranges::rotate(names, names.begin() + Calendar::current().firstWeekday() - 1);
    Views views;
    for (const QString& name : names)
        views.push_back(Text(name).font(UIFont::system(11, UIFontWeight::semibold)).foreground(quiet()).fillWidth());
    return HStack(gap, std::move(views));
}

View dayCell(const Ref<State>& s, Date date) {
    const Calendar calendar = Calendar::current();
    return AdminPromotionCalendarDayCell{.date = date,
                                         .isCurrentMonth = calendar.isSameMonth(date, s->displayedMonth),
                                         .isSelected = calendar.isSameDay(date, s->selectedDay),
                                         .isToday = calendar.isToday(date),
                                         .promotionsCount = qsizetype(s->model->promotions(date).size()),
                                         .conflictCount = s->model->conflictCount(date),
                                         .holidayCount = qsizetype(s->model->holidays(date).size()),
                                         .action = [s, date] { s->selectCalendarDay(date); }};
}

View month(const Ref<State>& s) {
    const std::vector<Date> days = calendarGridDays(s->displayedMonth);
    Views rows;
    for (int week = 0; week < weeks; ++week) {
        Views cells;
        for (int day = 0; day < daysOfWeek; ++day)
            cells.push_back(dayCell(s, days[std::size_t(week * daysOfWeek + day)]));
        rows.push_back(HStack(gap, std::move(cells)));
    }
    // The progress view lies over the grid instead of replacing it, so the days stay in place
    // while the calendar loads.
    return VStack(gap, std::move(rows)).overlay(when(s->model->isLoadingCalendar, [] { return ProgressView(); }));
}

View holidayRow(const Ref<State>& s, const HolidayDefinition& holiday) {
    const auto promotion = s->model->holidayPromotion(holiday);
    // A holiday may have no promotion yet. The optional is dereferenced only inside the callback,
    // behind the has_value() test.
    const View gallery = when(promotion.has_value(), [&] {
        return Text((*s->model->galleryTitles)[promotion->galleryId]).font(Caption).foreground(quiet()).lineLimit(1);
    });
    return HStack({Symbol(u"sparkles"_s).foreground(AdminColor::orange()),
                   Text(displayTitle(holiday)).font(Subheadline).lineLimit(1), Spacer(), gallery});
}

Views selectedDay(const Ref<State>& s) {
    const Date day = s->selectedDay;
    const auto holidays = s->model->holidays(day);
    const Promotions promotions = s->model->promotions(day);
    const QString title =
        format(localized("admin.promotions.calendar.selectedDay"), {dateText(day, DateStyle::Medium)});
    Views rows{Text(title).font(UIFont::system(15, UIFontWeight::semibold))};
    if (holidays.empty() && promotions.empty())
        rows.push_back(Text("admin.promotions.calendar.dayEmpty").foreground(quiet()));
    for (const HolidayDefinition& holiday : holidays)
        rows.push_back(holidayRow(s, holiday));
    rows.push_back(ForEach(promotions, [model = s->model](const Promotion& promotion) {
        return AdminPromotionCompactRow(promotion, model);
    }));
    return rows;
}

} // namespace

std::vector<Date> calendarGridDays(Date month) {
    const Calendar calendar = Calendar::current();
    const Calendar::Components components = calendar.components(month);
    const Date first = calendar.date({.year = components.year, .month = components.month});
    // Counts the days of the previous month that fill the first row. If weeks begin on weekday 2
    // and the first falls on weekday 1, (1 - 2 + 7) % 7 gives 6. Without the added 7 the remainder
    // would be -1, and the grid would start after the first.
    const int before = (calendar.weekday(first) - calendar.firstWeekday() + daysOfWeek) % daysOfWeek;
    std::vector<Date> days;
    // With 6 days before the first, the offsets run from -6 to 35. Steps in calendar days, not in
    // seconds, keep each cell on its own date when a day has 23 or 25 hours.
    for (int day = 0; day < weeks * daysOfWeek; ++day)
        days.push_back(calendar.adding(day - before, Calendar::Unit::Day, first));
    return days;
}

View AdminPagingHeader(const std::function<QString(int)>& title, const std::function<void(int)>& move) {
    // The title is asked for at once, with the step of the button, so the spoken label names the
    // target of the step. The action runs later, after this function has returned, and therefore
    // keeps its own copy of `move`.
    const auto button = [&](const QString& symbol, int step) {
        return Button(Symbol(symbol).font(UIFont::system(17, UIFontWeight::medium)).frame(44, 44),
                      [move, step] { move(step); })
            .buttonStyle(ButtonStyle::borderless)
            .accessibilityLabel(title(step));
    };
    return HStack(
        0, {button(u"chevron.left"_s, -1), Text(title(0)).font(Headline).fillWidth(), button(u"chevron.right"_s, 1)});
}

View AdminPromotionCalendar(const Ref<State>& s) {
    const Ref<AdminPromotionsViewModel> model = s->model;
    // AdminPagingHeader() calls this only while it builds the row, so capturing by reference is
    // enough. Steps of -1, 0 and 1 give the previous, the shown and the next month.
    const auto title = [&](int months) {
        return monthAndYearText(Calendar::current().adding(months, Calendar::Unit::Month, s->displayedMonth));
    };
    const View header = AdminPagingHeader(title, [s](int months) { s->shiftDisplayedMonth(months); });
    const View grid =
        VStack(gap, {header.padding(-4, 0), weekdays(), month(s)}).listRowInsets({0, gap, gap, gap}).listRowLine({});
    const auto create = [s] { s->createManualPromotion(); };
    Views rows{grid, DatePicker("admin.promotions.calendar.manualFrom", model->manualFromDate),
               DatePicker("admin.promotions.calendar.manualTo", model->manualToDate),
               Button("admin.promotions.calendar.createManual", create).buttonStyle(ButtonStyle::bordered)};
    // The rows of the selected day go behind the controls in the same section, so a tap in the
    // grid changes what stands at its end.
    std::ranges::copy(selectedDay(s), std::back_inserter(rows));
    return Section("admin.promotions.calendar.section", std::move(rows));
}
