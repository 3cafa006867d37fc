/*
 * Builds the panel for marked days: a hint, a card with a scrolling row of shapes and a size
 * slider, and a card with two colour pickers. All of it works on the one shared CalendarStyleInfo,
 * and nothing is kept here between two calls of body. Choosing a shape goes through choose, which
 * may change the number colour as well, while the slider and the pickers write just their own
 * property.
 */
#include "Vantile/calendar/CalendarActiveDayTabView.h"

#include "PellamFoundation/HexColors.h"
#include "Vantile/calendar/CalendarParts.h"
#include "Vantile/calendar/ControlBridges.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

// A number that would vanish on its new ground takes the colour of the others there, or of the calendar in a filled
// shape.
void choose(CalendarStyleInfo& style, CalendarBackgroundSelection shape) {
    style.selectedDayBacgroundID = shape;
    const Gradient text = style.selectedDayTextColor, day = style.dayTextColor, card = style.containerBackgroundColor;
    const bool isTextDark = isDark(text.color);
    // Without a filled shape the number stands on the calendar itself. If marked numbers are white
    // and the others black, the two differ in darkness and the marked ones take the black; two
    // dark or two light colours are left as they are.
    if (!isFilled(shape)) {
        if (isTextDark != isDark(day.color)) style.selectedDayTextColor = day;
    } else if (text == day && isTextDark == isDark(style.selectedDayBackgroundColor->color) &&
               isTextDark != isDark(card.color)) {
        // Reached only if the number still has the colour of ordinary days, is as dark or as light
        // as the fill, and differs from the calendar's ground. Black numbers on a black fill over
        // a white calendar turn white; a number with a colour unlike that of the other days is not
        // touched.
        style.selectedDayTextColor = card;
    }
}

View shapeButton(const Ref<CalendarStyleInfo>& style, CalendarBackgroundSelection shape) {
    const bool isChosen = style->selectedDayBacgroundID == shape;
    const Ref<UIImage> symbol = symbolImage(shape);
    // Where symbolImage gives no picture, the button shows a crossed-out circle instead, so that
    // this choice can still be seen and tapped.
    const View icon = symbol ? Image(symbol, ImageSize::resizable).scaledToFit().frame(24, 24)
                             : Symbol(u"nosign"_s).font(UIFont::system(18));
    // The action holds the style by Ref and the shape by value, so it can run long after body has
    // returned.
    return Button(
               icon.foreground(UIColor::gray(1, isChosen ? 1 : 0.55))
                   .frame(44, 44)
                   .background(Circle().fill(isChosen ? accentColor().withAlphaComponent(0.22) : UIColor::gray(0.18)))
                   .overlay(Circle().stroke(isChosen ? accentColor() : UIColor::clear(), {.lineWidth = 1.5})),
               [style, shape] { choose(*style, shape); })
        .buttonStyle(ButtonStyle::plain)
        .accessibilityLabel(localized("calendar.shape." + rawValue(shape)))
        .padding(1);
}

// Whatever is chosen is a plain colour.
View colorRow(const char* key, Published<Gradient>& color) {
    // Reading takes only the colour out of the gradient, and writing puts a new gradient in its
    // place, so nothing else of the old one survives a pick.
    const Binding<Gradient> binding(color);
    return ColorPicker(key, Binding<UIColor>([binding] { return binding.get().color; },
                                             [binding](const UIColor& next) { binding.set(Gradient(next)); }))
        .font(sectionFont())
        .padding(16, 10);
}

} // namespace

View CalendarActiveDayTabView::body() const {
    const Ref<CalendarStyleInfo> style = calendar->style;
    Views shapes;
    // The number of texts serves as the number of shapes. The cast back from the index needs cases
    // that count up from 0 without gaps, with one text for each.
    for (int index = 0; index < int(rawTexts(CalendarBackgroundSelection()).size()); ++index)
        shapes.push_back(shapeButton(style, CalendarBackgroundSelection(index)));
    const View hint =
        HStack(Top, 8,
               {Symbol(u"hand.tap.fill"_s).font(UIFont::system(13)).foreground(accentColor()).padding({1, 0, 0, 0}),
                Text("calendar.hint.tap_to_select")
                    .font(Footnote)
                    .foreground(UIColor::gray(1, 0.6))
                    .fixedSize(false, true),
                Spacer()})
            .padding(4, 0);
    // The style holds a factor, not a percentage: the range runs from 0.4 to 1.6 with the plain
    // size, 1, in its middle.
    const View size = BigSliderRepresentable{.value = style->selectedDayScale,
                                             .title = u"calendar.shape.size"_s,
                                             .from = 0.4,
                                             .to = 1.6,
                                             .valueMultiplier = 100,
                                             .additionalPoints = {1},
                                             .valueDescription = percentText};
    const View shape = card(VStack(Leading, 14,
                                   {sectionTitle("calendar.shape").padding(16, 0),
                                    ScrollView(Axis::horizontal, HStack(12, std::move(shapes)).padding(16, 0), false),
                                    size.frame({}, 80).padding(16, 0)})
                                .padding(0, 16));
    const View colors = card(VStack(0, {colorRow("calendar.bg.selected", style->selectedDayBackgroundColor),
                                        cardDivider(), colorRow("calendar.text.selected", style->selectedDayTextColor)})
                                 .padding(0, 4));
    return ScrollView(VStack(Leading, 16, {hint, shape, colors}).padding({18, 16, 16, 16}));
}
