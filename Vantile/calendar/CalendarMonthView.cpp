/*
 * Builds one month as a card of views and layers, from the title down to the days. `show` goes
 * down the card: the title, weekday and day steps hand on the lower edge they reach, and from the
 * last one comes the height of the card. Background and outline follow, since they are fitted to
 * those final bounds. Labels, containers and line layers are made once and changed in place, while
 * weekday labels and day buttons are made anew at every `show`. `refreshDaySelection` works on the
 * buttons of the latest `show`, and `picture` paints the finished layer tree into an image.
 */
#include "Vantile/calendar/CalendarMonthView.h"

#include "Vantile/calendar/CalendarDayButton.h"
#include "Vantile/calendar/CalendarMonth.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/calendar/spacedText.h"
#include "Vantile/items/Font.h"
#include "gradients/GradientLayers.h"
#include "platform/foundation/CaseTable.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/DateTexts.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/TextLayout.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/layers/draw.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// Within the card stands a second frame; texts keep a distance from it, the days a smaller one.
constexpr double innerInset = 10, textInset = 24, daysInset = 16, belowDays = 30;
constexpr double gapAcross = 8, gapDown = 10, blockGap = 22, weekdayHeight = 20;
constexpr double titleSize = 40, daySize = 14, smallestSize = 8;
// Between the month and the year at the two ends of one line.
constexpr double titleGap = 12;
constexpr double hairline = 0.5, fadedAlpha = 0.35;

double widthOf(const NSAttributedString& text) {
    return TextLayout(text).usedRect().width();
}

// The title wraps at spaces, so its longest single word decides whether it fits, not the whole
// text. An empty text gives 0. After the last word `begin` lies past the end, which stops the
// loop.
double widestWord(const NSAttributedString& text) {
    double widest = 0;
    for (qsizetype begin = 0; begin < text.length();) {
        const qsizetype space = text.string().indexOf(u' ', begin);
        const qsizetype end = space < 0 ? text.length() : space;
        widest = std::max(widest, widthOf(text.substring({begin, end - begin})));
        begin = end + 1;
    }
    return widest;
}

// The largest size, in half points, at which each of the texts has room.
UIFont fittingFont(const QStringList& texts, const Font& font, double size, double room) {
    // Width is measured once per text, as width per point of size, and scaled from there; letter
    // spacing does not grow with the font and is added apart. Texts are measured in capitals, as
    // their case may be changed later. `fitting` carries over from text to text, so the tightest
    // one decides for all. Letters 30 wide at size 14, without spacing, in a room of 26: 12.5
    // still needs 27, 12 needs 26, so 12 is taken. The search ends at 8 even if that is too wide.
    const UIFont base = *font.textAttributes(size).font;
    double fitting = size;
    for (const QString& text : texts) {
        const double kerns = font.letterSpacing * double(text.size() - 1);
        const double letters = widthOf(NSAttributedString(text.toUpper(), {.font = base})) / size;
        while (fitting > smallestSize && std::ceil(letters * fitting + kerns) > room)
            fitting = std::max(fitting - 0.5, smallestSize);
    }
    return base.withSize(fitting);
}

// Letter spacing is taken out of the attributes and handed to `spacedText` instead, so it is not
// applied twice. The paragraph style is put back to a plain one, because `layOutTitle` sets the
// alignment on the labels.
NSAttributedString titleText(const QString& text, const Font& font, double size, const Gradient& color) {
    TextAttributes look = font.textAttributes(size);
    const double kern = look.kern.value_or(0);
    look.kern.reset();
    look.foregroundColor = color.color;
    look.paragraphStyle = NSParagraphStyle();
    return spacedText(text, look, kern);
}

// Only circles and squares belong to the single cells. The line grids give `none` here, as
// `drawGrid` and the weekday divider draw them.
CalendarDayButton::CellDecoration decorationOf(CalendarGridStyle grid) {
    using enum CalendarDayButton::CellDecoration;
    return grid == CalendarGridStyle::circles ? circle : grid == CalendarGridStyle::squares ? roundedSquare : none;
}

bool hasDivider(CalendarGridStyle grid) {
    using enum CalendarGridStyle;
    return grid == full || grid == weekdayOnly || grid == horizontal;
}

void removeSubviews(UIView& view) {
    // The loop runs over a copy, because removing a view changes the list it came from.
    for (const Ref<UIView>& each : std::vector(view.subviews()))
        each->removeFromSuperview();
}

} // namespace

// The 100 taken from the width is what a row needs besides its cells: 2 * (10 + 16) at the sides
// and 6 * 8 between the columns. A width of 360 gives floor(260 / 7) = 37. Cells stay at least 28
// wide, so below a width of 296 the row is wider than its container and sticks out evenly on both
// sides.
CalendarMonthView::CalendarMonthView(double width)
    : UIView({0, 0, width, width})
    , width(width)
    , cellSide(std::max(std::floor((width - 100) / CalendarMonth::daysInWeek), 28.0))
    , innerContainerView(make<UIView>())
    , titleLabel(make<UILabel>())
    , yearLabel(make<UILabel>())
    , weekdaysContainerView(make<UIView>())
    , weekdayDividerView(make<UIView>())
    , daysContainerView(make<UIView>())
    , dayGridLayer(make<CAShapeLayer>())
    , outlineDashLayer(make<CAShapeLayer>()) {
    // Zero lines means no limit: a long month may wrap, while the year stays on its line and is
    // clipped.
    titleLabel->setNumberOfLines(0);
    titleLabel->setLineBreakMode(NSLineBreakMode::byWordWrapping);
    yearLabel->setLineBreakMode(NSLineBreakMode::byClipping);
    titleLabel->addGestureRecognizer(make<UITapGestureRecognizer>(this, &CalendarMonthView::tapTitle));
    // Labels ignore touches by default; without this the tap recognizer would not fire.
    titleLabel->setUserInteractionEnabled(true);
    // A shape layer fills its path with black unless told otherwise. For the outline that would
    // cover the whole card.
    dayGridLayer->setFillColor(UIColor::clear());
    dayGridLayer->setStroke({.lineWidth = hairline});
    outlineDashLayer->setFillColor(UIColor::clear());
    addSubview(innerContainerView);
    for (const Ref<UIView>& each : {Ref<UIView>(titleLabel), Ref<UIView>(yearLabel), weekdaysContainerView,
                                    weekdayDividerView, daysContainerView})
        innerContainerView->addSubview(each);
}

CalendarMonthView::~CalendarMonthView() = default;

// The order matters, as each step starts where the one before ended. At width 360 with a title 48
// high and five weeks: the title ends at 24 + 48 = 72, the weekdays at 72 + 22 + 20 = 114, the
// days run from 136 to 361, and the card becomes 10 + 361 + 30 = 401 high. The positions count
// from the inner container, hence the added `innerInset`.
void CalendarMonthView::show(const CalendarInfo& calendar) {
    const CalendarStyleInfo& style = *calendar.style.get();
    const double titleEnd = layOutTitle(calendar);
    const double weekdaysEnd = layOutWeekdays(style, titleEnd);
    const double daysEnd = layOutDays(calendar, weekdaysEnd + blockGap);
    // Bounds come before the two drawing steps, which read them for their frames and paths.
    setBounds({0, 0, width, innerInset + daysEnd + belowDays});
    innerContainerView->setFrame(bounds().insetBy(innerInset, innerInset));
    drawBackground(style);
    drawOutline(style);
}

namespace {

// Month and year. The year is empty where it stands in the line of the month.
std::pair<NSAttributedString, NSAttributedString> titleTexts(const CalendarInfo& calendar, double room, bool isOneLine,
                                                             bool isSpread) {
    const CalendarStyleInfo& style = *calendar.style.get();
    // The size functions take a share of the full size, so that both texts can be made anew at a
    // smaller size with the same factor.
    const QString month = cased(monthTitle(calendar.month), style.titleTextCase), year = QString::number(calendar.year);
    const auto monthText = [&](double part) {
        return titleText(month, *style.titleFont.get(), titleSize * style.titleSizeScale * part, style.titleColor);
    };
    const auto yearText = [&](double part) {
        return titleText(year, *style.yearFont.get(), titleSize * style.yearSizeScale * part, style.yearColor);
    };
    // Long months in large letters: smaller ones are better than words that are cut or touch each other.
    NSAttributedString title = style.showMonth ? monthText(1) : NSAttributedString();
    NSAttributedString number = style.showYear ? yearText(1) : NSAttributedString();
    // Spread over one line, month and year need their widths side by side plus the gap. Otherwise
    // they may wrap or stand on separate lines, and the widest single piece counts.
    const double wanted = isOneLine && isSpread ? widthOf(title) + titleGap + widthOf(number)
                                                : std::max(widestWord(title), widthOf(number));
    if (wanted > room) {
        const double fixed = isOneLine && isSpread ? titleGap : 0;
        // The gap keeps its size, so it is left out on both sides of the division. With a room of
        // 292 and widths of 220 and 100, 332 are wanted and the share is 280 / 320 = 0.875; the
        // texts shrink to about 192.5 and 87.5, which with the gap fill the 292.
        const double part = (room - fixed) / (wanted - fixed);
        if (style.showMonth) title = monthText(part);
        if (style.showYear) number = yearText(part);
    }
    // Here month and year become a single text for the title label. The year text goes back empty,
    // and `layOutTitle` hides its label for that reason.
    if (isOneLine && !isSpread) {
        title.append(NSAttributedString(u" "_s, title.attributes(title.length())));
        title.append(number);
        number = {};
    }
    return {title, number};
}

} // namespace

double CalendarMonthView::layOutTitle(const CalendarInfo& calendar) {
    using enum CalendarYearPosition;
    const CalendarStyleInfo& style = *calendar.style.get();
    const double room = width - 2 * (innerInset + textInset);
    const NSTextAlignment alignment = style.titleFont->alignment;
    // Justified stands for month at the left end and year at the right end of one line. Where they
    // don't share a line, the month goes left, and the year goes left under or over it, or to the
    // middle if it is alone.
    const bool isSpread = alignment == NSTextAlignment::justified;
    const bool isOneLine = style.showMonth && style.showYear && style.yearPosition == inline_;
    const auto [title, number] = titleTexts(calendar, room, isOneLine, isSpread);

    titleLabel->setTextAlignment(isSpread ? NSTextAlignment::left : alignment);
    titleLabel->setAttributedText(title);
    titleLabel->setHidden(title.isEmpty());
    yearLabel->setTextAlignment(!isSpread         ? alignment
                                : isOneLine       ? NSTextAlignment::right
                                : title.isEmpty() ? NSTextAlignment::center
                                                  : NSTextAlignment::left);
    yearLabel->setAttributedText(number);
    yearLabel->setHidden(number.isEmpty());

    // Heights are rounded up and have a lower limit, which holds for an empty text too.
    const double titleHeight = std::max(std::ceil(titleLabel->sizeThatFits({room, 0}).height), 20.0);
    const double yearHeight = std::max(std::ceil(yearLabel->sizeThatFits({}).height), 16.0);
    if (!number.isEmpty() && !title.isEmpty() && style.yearPosition != inline_) {
        // Drawn together they overlap, but neither leaves the other behind.
        const double gap = std::max(style.monthYearGap.get(), 4 - std::min(titleHeight, yearHeight));
        const bool isAbove = style.yearPosition == above;
        titleLabel->setFrame({textInset, textInset + (isAbove ? yearHeight + gap : 0), room, titleHeight});
        yearLabel->setFrame({textInset, textInset + (isAbove ? 0 : titleHeight + gap), room, yearHeight});
        return textInset + titleHeight + yearHeight + gap;
    }
    // Both labels get the same frame here. They don't collide, because either one of them is
    // hidden or they are aligned to opposite ends and `titleTexts` has made them fit.
    const double height = number.isEmpty()  ? titleHeight
                          : title.isEmpty() ? yearHeight
                                            : std::max(titleHeight, yearHeight);
    titleLabel->setFrame({textInset, textInset, room, height});
    yearLabel->setFrame({textInset, textInset, room, height});
    return textInset + height;
}

// Labels of the previous `show` go first, also when the row is switched off. Then `above` is
// returned unchanged, and the days move up to the title.
double CalendarMonthView::layOutWeekdays(const CalendarStyleInfo& style, double above) {
    removeSubviews(*weekdaysContainerView);
    const bool isShown = style.weekdayEnabled;
    weekdaysContainerView->setHidden(!isShown);
    weekdayDividerView->setHidden(!isShown || !hasDivider(style.gridStyle));
    if (!isShown) return above;

    const double rowWidth = width - 2 * (innerInset + daysInset);
    // What the cells and gaps leave of the row is split evenly. At width 360 the row is 308 wide
    // and its cells take 7 * 37 + 6 * 8 = 307, so `left` is 0.5. `layOutDays` and `drawGrid` use
    // the same sum; if one changes, names, days and lines no longer stand in the same columns.
    const double left = (rowWidth - (cellSide + gapAcross) * CalendarMonth::daysInWeek + gapAcross) / 2;
    // The order of the names has to follow the same setting that `layOutDays` passes to
    // `CalendarMonth`, or names and days would not match.
    const QStringList names = inOrder(shortWeekdayNames(), style.weekStartsMonday);
    const Font& font = *style.weekTitleFont.get();
    // One font for all names, small enough for the widest of them, so that the row looks even.
    const UIFont letters = fittingFont(names, font, daySize * style.weekdaySizeScale, cellSide);
    for (int column = 0; column < names.size(); ++column) {
        const auto label = make<UILabel>(CGRect(left + column * (cellSide + gapAcross), 0, cellSide, weekdayHeight));
        label->setTextAlignment(NSTextAlignment::center);
        label->setLineBreakMode(NSLineBreakMode::byClipping);
        label->setTextColor(style.weekdayTextColor->color);
        label->setAttributedText(
            spacedText(cased(names[column], style.weekTitleTextCase), {.font = letters}, font.letterSpacing));
        weekdaysContainerView->addSubview(label);
    }
    const double top = above + blockGap, end = top + weekdayHeight;
    weekdaysContainerView->setFrame({daysInset, top, rowWidth, weekdayHeight});
    // The divider lies 4 points below the names and is not part of the returned height; it takes
    // its place from the `blockGap` that `show` adds before the days.
    weekdayDividerView->setFrame({daysInset, end + 4, rowWidth, hairline});
    weekdayDividerView->setBackgroundColor(style.gridColor->color);
    return end;
}

double CalendarMonthView::layOutDays(const CalendarInfo& calendar, double above) {
    const CalendarStyleInfo& style = *calendar.style.get();
    const CalendarMonth month(calendar.year, calendar.month, style.weekStartsMonday);
    const double rowWidth = width - 2 * (innerInset + daysInset);
    const double left = (rowWidth - (cellSide + gapAcross) * CalendarMonth::daysInWeek + gapAcross) / 2;
    // Weeks have gaps between them but none after the last: five weeks of 37 make 185 + 4 * 10 =
    // 225.
    const double height = cellSide * month.weeks() + gapDown * (month.weeks() - 1);

    // All numbers up to 31 are measured, whatever the month, so that the size of the days stays
    // the same from month to month.
    QStringList numbers;
    for (int day = 0; day <= 31; ++day)
        numbers.append(QString::number(day));
    const Font& font = *style.datesFont.get();
    const CalendarDayButton::Look look{.font = fittingFont(numbers, font, daySize * style.datesSizeScale, cellSide - 4),
                                       .kerning = font.letterSpacing,
                                       .normalTextColor = style.dayTextColor->color,
                                       .weekendTextColor = style.weekendHighlightEnabled
                                                               ? style.weekendDayTextColor->color
                                                               : style.dayTextColor->color,
                                       .selectedTextColor = style.selectedDayTextColor->color,
                                       .selectedBackgroundID = style.selectedDayBacgroundID,
                                       .selectedBackgroundColor = style.selectedDayBackgroundColor->color,
                                       .selectedShapeScale = style.selectedDayScale,
                                       .cellDecoration = decorationOf(style.gridStyle),
                                       .cellDecorationColor = style.gridColor->color};
    // Days of the neighbouring months get the faded ordinary colour on weekends too, even with the
    // weekend highlight on.
    CalendarDayButton::Look outside = look;
    outside.normalTextColor = outside.weekendTextColor = look.normalTextColor.withAlphaComponent(fadedAlpha);

    // Views and list are emptied together. Old entries left in `dayButtons` would make
    // `refreshDaySelection` mark buttons that are no longer shown.
    removeSubviews(*daysContainerView);
    dayButtons.clear();
    for (int index = 0; index < int(month.days.size()); ++index) {
        const CalendarMonth::Day& day = month.days[std::size_t(index)];
        // Days run along the rows: index 17 stands in column 3 of row 2, both counted from 0.
        const int column = index % CalendarMonth::daysInWeek, row = index / CalendarMonth::daysInWeek;
        const auto button = make<CalendarDayButton>();
        button->setFrame({left + column * (cellSide + gapAcross), row * (cellSide + gapDown), cellSide, cellSide});
        button->setLook(day.isOutside ? outside : look);
        // A day outside the month keeps its button and its place in the grid even when its number
        // is left out.
        if (!day.isOutside || style.showAdjacentMonthDays) button->setNumber(day.number, day.isWeekend);
        button->setEnabled(!day.isOutside);
        daysContainerView->addSubview(button);
        // Days outside get no tap handler and no entry in `dayButtons`. Otherwise a selected 30
        // would also mark the 30 of the month before.
        if (day.isOutside) continue;
        // The view holds the button and the button holds this handler, so a strong reference back
        // would keep them all alive. `dayTapped` is looked up at the tap and may be set after
        // `show`.
        button->on(UIControlEvents::touchUpInside, weakly(this, [number = day.number](CalendarMonthView& self) {
                       if (self.dayTapped) self.dayTapped(number);
                   }));
        dayButtons.push_back({day.number, button});
    }
    refreshDaySelection(calendar);
    // The frame comes before `drawGrid`, which takes the size of the lines from this container.
    daysContainerView->setFrame({daysInset, above, rowWidth, height});
    drawGrid(style, month.weeks());
    return above + height;
}

// Sets the state on every kept button, so days that are no longer selected lose their mark. The
// buttons know just their day number; after a change of month or year a full `show` is needed
// first.
void CalendarMonthView::refreshDaySelection(const CalendarInfo& calendar) {
    for (const auto& [day, button] : dayButtons)
        button->setSelected(calendar.selectedDays->contains(day));
}

void CalendarMonthView::drawGrid(const CalendarStyleInfo& style, int weeks) {
    using enum CalendarGridStyle;
    const CalendarGridStyle grid = style.gridStyle;
    const CGSize size = daysContainerView->bounds().size;
    const double across = cellSide + gapAcross, down = cellSide + gapDown;
    const double length = across * CalendarMonth::daysInWeek - gapAcross, left = (size.width - length) / 2;
    CGPath lines;
    for (int column = 1; column < CalendarMonth::daysInWeek && (grid == full || grid == vertical); ++column) {
        // Lines run through the middle of the gaps and start at 1, so the grid has no outer edge.
        // At width 360 the first one is at 0.5 + 45 - 4 = 41.5, halfway between the cells that end
        // at 37.5 and begin at 45.5.
        const double x = left + column * across - gapAcross / 2;
        lines.move({x, 0});
        lines.addLine({x, size.height});
    }
    for (int row = 1; row < weeks && (grid == full || grid == horizontal); ++row) {
        const double y = row * down - gapDown / 2;
        lines.move({left, y});
        lines.addLine({left + length, y});
    }
    dayGridLayer->setFrame({{}, size});
    // For the other grid styles the path is empty, which also wipes the lines of an earlier style.
    dayGridLayer->setPath(lines);
    dayGridLayer->setStrokeColor(style.gridColor->color);
    // Put in again at the bottom each time, so that the lines stay beneath the buttons just added.
    daysContainerView->layer()->insertSublayer(dayGridLayer, 0);
}

void CalendarMonthView::drawOutline(const CalendarStyleInfo& style) {
    using enum CalendarOutlineStyle;
    const CalendarOutlineStyle kind = style.outlineStyle;
    const bool isShown = style.showOutline, isDouble = isShown && kind == double_;
    const UIColor color = style.containerBorderColor->color;
    const double radius = std::max(style.outlineCornerRadius.get(), 0.0);
    // Dashed and dotted have no border width here, because a layer border is always a solid line;
    // `outlineDashLayer` draws them.
    static constexpr CaseTable<CalendarOutlineStyle, double> widths{{single, 2}, {double_, 4}, {thin, 1},
                                                                    {thick, 5},  {dashed, 0},  {dotted, 0}};

    layer()->setCornerRadius(radius);
    layer()->setBorderColor(color);
    layer()->setBorderWidth(isShown ? widths[kind] : 0);
    // The inner radius is smaller by the inset, so the two frames bend around the same centre: 24
    // outside gives 14 inside.
    innerContainerView->layer()->setCornerRadius(std::max(radius - innerInset, 0.0));
    innerContainerView->layer()->setBorderColor(color.withAlphaComponent(0.75));
    innerContainerView->layer()->setBorderWidth(isDouble ? 2 : 0);
    innerContainerView->setBackgroundColor(isDouble ? style.containerBackgroundColor->color.withAlphaComponent(0.1)
                                                    : UIColor::clear());

    // Taken away before anything is decided, as the style shown before may have been dashed or
    // dotted.
    outlineDashLayer->removeFromSuperlayer();
    if (!isShown || (kind != dashed && kind != dotted)) return;
    outlineDashLayer->setStrokeColor(color);
    // Dots are dashes of 0.1 with round caps, which come out about as long as the line is wide.
    outlineDashLayer->setStroke(kind == dashed ? StrokeStyle{.lineWidth = 2, .dash = {8, 6}}
                                               : StrokeStyle{.lineWidth = 2, .cap = LineCap::round, .dash = {0.1, 6}});
    outlineDashLayer->setFrame(bounds());
    // Half the line width of 2 is the inset, so the whole line lies inside the bounds.
    outlineDashLayer->setPath(CGPath::roundedRect(bounds().insetBy(1, 1), std::max(radius - 1, 0.0)));
    layer()->addSublayer(outlineDashLayer);
}

void CalendarMonthView::drawBackground(const CalendarStyleInfo& style) {
    const Gradient& ground = style.containerBackgroundColor;
    const bool isPlain = ground.type == GradientType::color;
    setBackgroundColor(isPlain ? ground.color : UIColor::clear());
    // The old layer has to leave before its reference is replaced, or gradients would pile up with
    // each `show`.
    if (backgroundLayer) backgroundLayer->removeFromSuperlayer();
    backgroundLayer = isPlain ? nullptr : gradientLayer(ground.type, ground.color);
    if (!backgroundLayer) return;
    backgroundLayer->setFrame(bounds());
    backgroundLayer->setCornerRadius(std::max(style.outlineCornerRadius.get(), 0.0));
    backgroundLayer->setMasksToBounds(true);
    // At index 0 the gradient lies under the inner container with its texts and days.
    layer()->insertSublayer(backgroundLayer, 0);
}

Ref<UIImage> CalendarMonthView::picture(int fewestPixels) {
    layoutIfNeeded();
    // The scale is a whole number or that of the screen, whichever is larger: 2000 pixels at a
    // width of 360 need 5.56, so 6 is used and the image is 2160 wide, unless the screen's scale
    // is higher still.
    const double scale = std::max(screenScale, std::ceil(fewestPixels / width));
    QImage pixels(int(width * scale), int(std::ceil(bounds().height() * scale)), QImage::Format_ARGB32_Premultiplied);
    // A new `QImage` has undefined contents. Filled with 0 it is transparent wherever the card
    // paints nothing, as outside rounded corners.
    pixels.fill(0);
    ::draw(snapshot(*layer()), Clock::current().mediaTime(), pixels, scale, bounds());
    return make<UIImage>(make<CGImage>(std::move(pixels)), scale);
}
