/*
 * Builds the page on which month, first weekday and the visible parts of the calendar are chosen.
 * `body` reads the present values into two cards, and its controls write straight back to the
 * calendar and its style, either through published values or through small functions that hold a
 * reference. Rows that depend on a switch, such as the place of the year or the kind of outline,
 * are added just while that switch is on.
 */
#include "Vantile/calendar/CalendarSettingsTabView.h"

#include "Vantile/calendar/CalendarMonth.h"
#include "Vantile/calendar/CalendarParts.h"
#include "Vantile/calendar/ControlBridges.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

View toggleRow(const char* key, Published<bool>& isOn) {
    return Toggle(key, isOn).font(sectionFont()).padding(16, 12);
}

View block(const char* key, double spacing, const View& control) {
    return VStack(Leading, spacing, {sectionTitle(key), control}).fillWidth(Leading).padding(16, 10);
}

// `choose` receives the position of the tapped segment, so the order of `keys` is a contract with
// the caller, who turns that number back into a value.
View segments(const QStringList& keys, int selected, const std::function<void(int)>& choose) {
    QStringList titles;
    for (const QString& key : keys)
        titles.append(localized(key));
    return View(SegmentsRepresentable{titles, selected, choose}).frame({}, 32);
}

// All kinds in a row, of which one is chosen.
template <class Kind>
View chips(Published<Kind>& chosen) {
    const auto chip = [&](int index) {
        // Positions are turned into kinds by a cast. This needs the enumerators to count up from 0
        // without holes, and `rawTexts` to have one entry for each of them.
        const auto kind = Kind(index);
        const bool isChosen = chosen.get() == kind;
        return Button(Text(title(kind))
                          .font(UIFont::system(fontOf(Footnote).pointSize(), UIFontWeight::semibold))
                          .foreground(isChosen ? accentColor() : UIColor::gray(1, 0.65))
                          .padding(12, 7)
                          .background(Capsule().fill(UIColor::gray(1, isChosen ? 0.1 : 0.04))),
                      [binding = Binding<Kind>(chosen), kind] { binding.set(kind); })
            .buttonStyle(ButtonStyle::plain);
    };
    Views all;
    for (int index = 0; index < int(rawTexts(Kind()).size()); ++index)
        all.push_back(chip(index));
    return ScrollView(Axis::horizontal, HStack(6, std::move(all)), false);
}

View stepButton(const char* symbol, const QString& name, const Action& step) {
    return Button(Symbol(QString::fromLatin1(symbol))
                      .font(UIFont::system(13, UIFontWeight::semibold))
                      .foreground(UIColor::white())
                      .frame(28, 28)
                      .background(Circle().fill(UIColor::gray(1, 0.08))),
                  step)
        .buttonStyle(ButtonStyle::plain)
        .accessibilityLabel(name);
}

} // namespace

void CalendarSettingsTabView::changeMonth(int months) const {
    // Months are counted through from year 0, which carries over the turn of the year by itself.
    // December 2024 and one more: 2024 * 12 + 11 + 1 = 24300, which is month 0 + 1 of year 2025.
    // One back from there is 24299, month 11 + 1 of 2024. The count is taken before either field
    // is written, as both results need the old month and year.
    const int count = calendar->year * 12 + calendar->month - 1 + months;
    calendar->month = count % 12 + 1;
    calendar->year = count / 12;
}

View CalendarSettingsTabView::body() const {
    const Ref<CalendarStyleInfo> style = calendar->style;
    // The step buttons capture this by value, so they get a copy of the small struct with its own
    // reference to the calendar, and don't depend on how long this object lives.
    const auto& month = *this;
    // The month text has a least width, so that the arrows don't move between short names; a
    // longer one widens the row instead of being cut.
    const View steps = HStack(
        10, {stepButton("chevron.left", localized("calendar.previous_month"), [month] { month.changeMonth(-1); }),
             Text(monthTitle(calendar->month) + u' ' + QString::number(calendar->year))
                 .font(UIFont::system(fontOf(Subheadline).pointSize(), UIFontWeight::semibold).withMonospacedDigits())
                 .foreground(UIColor::white())
                 .lineLimit(1)
                 .fixedSize(true, false)
                 .frame({.minWidth = 100}),
             stepButton("chevron.right", localized("calendar.next_month"), [month] { month.changeMonth(1); })});
    const View time = card(VStack(
        0, {HStack({sectionTitle("calendar.section.month_year"), Spacer(), steps}).padding(16, 10), cardDivider(),
            block("calendar.section.week_start", 8,
                  segments({u"calendar.week.monday"_s, u"calendar.week.sunday"_s}, style->weekStartsMonday ? 0 : 1,
                           [style](int chosen) { style->weekStartsMonday = chosen == 0; }))}));

    const View yearPosition = when(style->showYear, [&] {
        return Group({cardDivider(),
                      block("calendar.year_position", 8,
                            segments({u"calendar.year.inline"_s, u"calendar.year.above"_s, u"calendar.year.below"_s},
                                     int(style->yearPosition.get()),
                                     [style](int chosen) { style->yearPosition = CalendarYearPosition(chosen); }))});
    });
    const View outline = when(style->showOutline, [&] {
        return Group({cardDivider(), block("calendar.section.outline", 8, chips(style->outlineStyle))});
    });
    // The radius row stays when the outline is off, because the corners of the background follow
    // the radius as well.
    const View radius =
        VStack(6, {HStack({sectionTitle("calendar.corner_radius"), Spacer(),
                           Text(integerText(style->outlineCornerRadius))
                               .font(UIFont::system(fontOf(Subheadline).pointSize(), UIFontWeight::semibold)
                                         .withMonospacedDigits())
                               .foreground(accentColor())}),
                   Slider(style->outlineCornerRadius, 0, 60).accessibilityLabel(localized("calendar.corner_radius"))})
            .padding(16, 10);
    const View parts =
        card(VStack(0, {toggleRow("calendar.weekdayEnabled", style->weekdayEnabled), cardDivider(),
                        toggleRow("calendar.weekendHighlightEnabled", style->weekendHighlightEnabled), cardDivider(),
                        toggleRow("calendar.show_adjacent", style->showAdjacentMonthDays), cardDivider(),
                        block("calendar.section.grid", 8, chips(style->gridStyle)), cardDivider(),
                        toggleRow("calendar.showMonth", style->showMonth), cardDivider(),
                        toggleRow("calendar.showYear", style->showYear), yearPosition, cardDivider(),
                        toggleRow("calendar.showOutline", style->showOutline), outline, cardDivider(), radius}));
    return ScrollView(VStack(Leading, 20, {time, parts}).padding({18, 16, 16, 16}));
}
