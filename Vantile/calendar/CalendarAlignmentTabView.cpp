/*
 * Builds the panel that sets size, letter spacing, alignment and case for one text of the calendar
 * at a time. The pills work on the target in State; body lists the texts that the style shows,
 * settles on a target and points the controls at it. Sizes, cases and the gap belong to the style
 * itself, whereas letter spacing and the title's alignment sit in a Font and are written through
 * within.
 */
#include "Vantile/calendar/CalendarAlignmentTabView.h"

#include "Vantile/calendar/CalendarTargetPills.h"
#include "Vantile/calendar/ControlBridges.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/items/Font.h"
#include "Vantile/toolbars/AlignmentView.h"
#include "Vantile/toolbars/PanelSlider.h"

using namespace Qt::StringLiterals;

namespace {

using Target = CalendarFontTarget;

// A font tells nobody that the style which holds it looks different.
template <class T>
Binding<T> within(const Ref<CalendarStyleInfo>& style, Published<T>& property) {
    const Binding<T> binding(property);
    return Binding<T>([binding] { return binding.get(); },
                      [style, binding](const T& next) {
                          // The announcement goes out before the write, as the name
                          // objectWillChange promises. Without it, views that watch only the style
                          // would not learn that its font was edited.
                          style->objectWillChange.send();
                          binding.set(next);
                      });
}

// Gives a reference to the style's own member, so that a slider can bind to it directly. Dates
// leave the switch and use the last return, which also gives each path a result.
Published<double>& sizeOf(CalendarStyleInfo& style, CalendarFontTarget target) {
    switch (target) {
    case Target::title:
        return style.titleSizeScale;
    case Target::year:
        return style.yearSizeScale;
    case Target::weekday:
        return style.weekdaySizeScale;
    case Target::dates:
        break;
    }
    return style.datesSizeScale;
}

View alignmentRow(const Ref<CalendarStyleInfo>& style, CalendarFontTarget target) {
    // Year and dates have nothing to set here. They get a clear view that body gives the same
    // height, so the sliders below do not move when the target changes.
    if (target != Target::title && target != Target::weekday) return View(UIColor::clear());
    // The weekday names can change only their case: their alignment is hidden and bound to a
    // constant, so nothing can be written through it.
    return AlignmentViewRepresentable{
        .alignment = target == Target::title ? within(style, style->titleFont->alignment)
                                             : Binding<NSTextAlignment>::constant(NSTextAlignment::center),
        .showAlignment = target == Target::title,
        .textCase = target == Target::title ? style->titleTextCase : style->weekTitleTextCase};
}

} // namespace

View CalendarAlignmentTabView::body(const Ref<State>& s) const {
    constexpr double margin = 16, rowHeight = 46, sliderHeight = 80;
    const Ref<CalendarStyleInfo> style = calendar->style;
    const std::vector<CalendarFontTarget> shown = availableTargets(*style);
    // The stored target may name a text that the style no longer shows. The controls below
    // therefore go by the result of chosenOf and not by s->target.
    const CalendarFontTarget target = chosenOf(shown, s->target);
    // The gap matters only while the year stands apart from the month, and its slider is offered
    // for those two texts alone. With the dates as target, or an inline year, it drops out of the
    // row.
    const bool hasGap = style->showYear && style->yearPosition != CalendarYearPosition::inline_ &&
                        (target == Target::title || target == Target::year);
    // This leads into the Font that the target has at this moment. The font tab puts a new Font in
    // its place, so the binding has to be made afresh in body and must not be kept.
    const View spacing = BigSliderRepresentable{.value = within(style, fontOf(*style, target)->letterSpacing),
                                                .title = u"toolbar.letter_spacing"_s,
                                                .from = -2,
                                                .to = 10,
                                                .additionalPoints = {0},
                                                .valueDescription = integerText};
    // The style holds a factor, and the description multiplies it by 100: a stored 0.4 reads as 40
    // and a stored 2 as 200.
    const View size = BigSliderRepresentable{.value = sizeOf(*style, target),
                                             .title = u"toolbar.font_size"_s,
                                             .from = 0.4,
                                             .to = 2,
                                             .valueMultiplier = 100,
                                             .additionalPoints = {1},
                                             .valueDescription = [](double value) { return integerText(value * 100); }};
    const View gap = when(hasGap, [&] {
        return BigSliderRepresentable{.value = style->monthYearGap,
                                      .title = u"calendar.month_year_gap"_s,
                                      .from = -30,
                                      .to = 60,
                                      .additionalPoints = {0},
                                      .valueDescription = integerText};
    });
    // The id gives the alignment row a new identity with each target, so that a control set up for
    // the title is not reused for the weekday names.
    return VStack(12, {targetPills(shown, s->target, localizedTitle).padding({6, 0, 0, 0}),
                       alignmentRow(style, target).id(target).frame({}, rowHeight).padding(margin, 0),
                       HStack(12, {spacing, gap}).frame({}, sliderHeight).padding(margin, 0),
                       size.frame({}, sliderHeight).padding(margin, 0), Spacer()})
        .padding({0, 0, 8, 0});
}
