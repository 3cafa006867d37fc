/*
 * Paints a calendar style as a small card for a list of styles to choose from. When the canvas is
 * drawn, a `Miniature` is made for that one pass: its constructor lays out title, weekday names
 * and days from the top down and collects them as placed texts, which also settles the height.
 * `paint` then fits the card into its room and puts down ground, grid, mark, texts and border in
 * that order. The measures are its own, much smaller than those of the real month view, but both
 * read the same style.
 */
#include "Vantile/calendar/CalendarStyleRow.h"

#include "Vantile/calendar/CalendarMonth.h"
#include "Vantile/calendar/CalendarParts.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/items/Font.h"
#include "gradients/Tinting.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/DateTexts.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextLayout.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Six weeks hold any month: at most 6 days before the first plus 31 make 37 of 42 cells. With a
// fixed number, the grid is as high in a short month as in a long one.
constexpr int weeks = 6, markedDay = 14;
constexpr double marginAcross = 12, marginDown = 14, blockGap = 6, aboveTitle = 2;
// Gaps lie between the weeks only, so the grid is 6 * 13 + 5 * 3 = 93 high.
constexpr double cellHeight = 13, gapAcross = 2, gapDown = 3, gridHeight = weeks * cellHeight + (weeks - 1) * gapDown;
constexpr double titleSize = 13, weekdaySize = 6, daySize = 7.5, thinLine = 0.4, fadedAlpha = 0.35;

// All of it is painted at once: a card of sixty views would be slow to build and to scroll.
class Miniature {
public:
    // The style is kept as a reference and must outlive this object. `CalendarStyleRow::body`
    // makes and paints it within one call while holding the style.
    Miniature(const CalendarStyleInfo& style, int month, int year, bool isSelected, CGSize room);
    void paint(CGContext& context) const;

private:
    // A text that is laid out already, with its upper left corner in card coordinates. The
    // constructor fills the list and `paint` draws from it.
    struct Word {
        TextLayout layout;
        CGPoint place;
    };
    NSAttributedString text(const QString& words, const Font& font, double size, const UIColor& color) const;
    // In the middle of a line of that width, or at one of its ends. Returns its height.
    double add(const NSAttributedString& words, CGPoint at, double width, NSTextAlignment alignment, double smallest,
               int lines = 1);

    double addTitle(double top);
    double addWeekdays(double top);
    void addDays(double top);
    double columnWidth() const {
        // Seven columns with six gaps fill the content exactly: at a width of 171 the content is
        // 147, and a column (147 - 12) / 7, about 19.3.
        return (contentWidth - gapAcross * (CalendarMonth::daysInWeek - 1)) / CalendarMonth::daysInWeek;
    }

    void paintGrid(CGContext& context) const;
    void paintMark(CGContext& context) const;
    void paintBorder(CGContext& context, const CGPath& shape) const;

    const CalendarStyleInfo& style;
    const int month, year;
    const bool isSelected;
    const CGSize room;
    const CalendarMonth days;
    const double radius;

    // `contentWidth` is computed from `width`, so it has to stay declared after it; members are
    // initialised in this order.
    double width, contentWidth;
    double height = 0, gridTop = 0;
    // Empty while the style has no line under the weekdays; set by `addWeekdays` and read by
    // `paintGrid`.
    std::optional<double> divider;
    CGPoint mark;
    std::vector<Word> words;
};

// The radius of 0 to 60 is mapped to 4 to 26, so the small card stays slightly rounded even at 0;
// 30 becomes 15. In the body the order is fixed: the title gives the top of the weekdays, these
// give the top of the grid, and the height comes last.
Miniature::Miniature(const CalendarStyleInfo& style, int month, int year, bool isSelected, CGSize room)
    : style(style)
    , month(month)
    , year(year)
    , isSelected(isSelected)
    , room(room)
    , days(year, month, style.weekStartsMonday, weeks)
    , radius(std::clamp(style.outlineCornerRadius.get(), 0.0, 60.0) / 60 * 22 + 4)
    , width(room.width)
    , contentWidth(width - 2 * marginAcross) {
    const double titleEnd = addTitle(marginDown + aboveTitle);
    gridTop = addWeekdays(titleEnd + blockGap);
    addDays(gridTop);
    height = gridTop + gridHeight + marginDown;
}

// Just the font is taken from the attributes, so letter spacing does not show in the small card.
NSAttributedString Miniature::text(const QString& words, const Font& font, double size, const UIColor& color) const {
    return NSAttributedString(words, {.font = font.textAttributes(size).font, .foregroundColor = color});
}

double Miniature::add(const NSAttributedString& text, CGPoint at, double room, NSTextAlignment alignment,
                      double smallest, int lines) {
    // An empty text adds no entry. Callers that move `words.back()` afterwards therefore have to
    // pass one that is not empty.
    if (text.isEmpty()) return 0;
    NSAttributedString aligned = text;
    aligned.addAttributes({.paragraphStyle = NSParagraphStyle{.alignment = alignment}});
    const TextLayout layout = TextLayout::shrunkToFit(
        aligned, {.width = room, .maximumLines = lines, .lineBreakMode = NSLineBreakMode::byClipping}, smallest);
    words.push_back({layout, at});
    return layout.usedRect().height();
}

double Miniature::addTitle(double top) {
    constexpr double smallest = 0.55, gap = 4;
    const CalendarYearPosition position = style.yearPosition;
    const bool isInline = position == CalendarYearPosition::inline_, hasBoth = style.showMonth && style.showYear;
    const NSTextAlignment alignment = style.titleFont->alignment;
    const bool isSpread = hasBoth && isInline && alignment == NSTextAlignment::justified;
    // Justified makes sense only with month and year at both ends of a line. In the other cases it
    // falls back to the middle.
    const NSTextAlignment side =
        alignment == NSTextAlignment::left || alignment == NSTextAlignment::right ? alignment : NSTextAlignment::center;
    // The size scales count where month and year are separate texts. Joined in one line, or with
    // one of them alone, both keep the plain `titleSize`.
    const bool keepsSizes = isSpread || (hasBoth && !isInline);
    const auto monthText = [&](double part) {
        const double size = titleSize * (keepsSizes ? style.titleSizeScale.get() : 1) * part;
        return text(cased(monthTitle(month), style.titleTextCase), *style.titleFont.get(), size,
                    style.titleColor->color);
    };
    const auto yearText = [&](double part) {
        const double size = titleSize * (keepsSizes ? style.yearSizeScale.get() : 1) * part;
        return text(QString::number(year), *style.yearFont.get(), size, style.yearColor->color);
    };
    const CGPoint at{marginAcross, top};
    if (isSpread) {
        const double letters = TextLayout(monthText(1)).usedRect().width() + TextLayout(yearText(1)).usedRect().width();
        // Both texts shrink by the same share, so their proportion stays. With 147 of content and
        // 190 of letters it is 143 / 190, about 0.75; it is kept between 0.55 and 1.
        const double part = std::clamp((contentWidth - gap) / letters, smallest, 1.0);
        const double monthHeight = add(monthText(part), at, contentWidth, NSTextAlignment::left, smallest);
        const double yearHeight = add(yearText(part), at, contentWidth, NSTextAlignment::right, smallest);
        const double tallest = std::max(monthHeight, yearHeight);
        // Month and year were the last two entries added. The lower of them moves down by half the
        // difference, so both are centred on one line.
        words[words.size() - 2].place.y += (tallest - monthHeight) / 2;
        words.back().place.y += (tallest - yearHeight) / 2;
        return top + tallest;
    }
    if (hasBoth && !isInline) {
        const bool isAbove = position == CalendarYearPosition::above;
        const double first = add(isAbove ? yearText(1) : monthText(1), at, contentWidth, side, smallest);
        // The gap is reduced to 35 percent for the small card and cannot be negative, unlike in
        // the real view, so the two lines don't overlap.
        const double next = top + first + std::max(style.monthYearGap * 0.35, 0.0);
        return next + add(isAbove ? monthText(1) : yearText(1), {at.x, next}, contentWidth, side, smallest);
    }
    NSAttributedString title = style.showMonth ? monthText(1) : NSAttributedString();
    if (hasBoth) title.append(NSAttributedString(u" "_s, title.attributes(title.length())));
    if (style.showYear) title.append(yearText(1));
    // The joined title may take two lines. With neither month nor year shown it is empty, and
    // `top` comes back as it was.
    return top + add(title, at, contentWidth, side, smallest, 2);
}

double Miniature::addWeekdays(double top) {
    if (!style.weekdayEnabled) return top;
    const QStringList names = inOrder(veryShortWeekdayNames(), style.weekStartsMonday);
    double lineHeight = 0;
    for (int column = 0; column < names.size(); ++column) {
        const NSAttributedString name = text(cased(names[column], style.weekTitleTextCase), *style.weekTitleFont.get(),
                                             weekdaySize * style.weekdaySizeScale, style.weekdayTextColor->color);
        const double x = marginAcross + column * (columnWidth() + gapAcross);
        lineHeight = std::max(lineHeight, add(name, {x, top}, columnWidth(), NSTextAlignment::center, 0.5));
    }
    const CalendarGridStyle grid = style.gridStyle;
    if (grid == CalendarGridStyle::full || grid == CalendarGridStyle::weekdayOnly ||
        grid == CalendarGridStyle::horizontal)
        divider = top + lineHeight + 1;
    // The extra point and the thickness of the line are added only when there is a divider, so
    // without one the days move up a little.
    return top + lineHeight + (divider ? 1 + thinLine : 0) + blockGap;
}

void Miniature::addDays(double top) {
    // The marked cell is found by counting from the first day inside the month. If two days stand
    // before it, `first` is 2 and the 14th is at 2 + 14 - 1 = 15, column 1 of row 2. The `min`
    // keeps the mark inside the month.
    const int first = int(std::ranges::find(days.days, false, &CalendarMonth::Day::isOutside) - days.days.begin());
    const int count = int(std::ranges::count(days.days, false, &CalendarMonth::Day::isOutside));
    const int marked = first + std::min(markedDay, count) - 1;
    for (int index = 0; index < int(days.days.size()); ++index) {
        const CalendarMonth::Day& day = days.days[std::size_t(index)];
        const CGPoint cell{marginAcross + index % CalendarMonth::daysInWeek * (columnWidth() + gapAcross),
                           top + index / CalendarMonth::daysInWeek * (cellHeight + gapDown)};
        // Kept for `paintMark`, which centres its symbol on this point.
        if (index == marked) mark = cell + CGPoint{columnWidth() / 2, cellHeight / 2};
        if (day.isOutside && !style.showAdjacentMonthDays) continue;
        // The order of the cases decides: the marked day has its own colour even on a weekend, and
        // a faded day gets no weekend colour.
        const UIColor color = day.isOutside     ? style.dayTextColor->color.withAlphaComponent(fadedAlpha)
                              : index == marked ? style.selectedDayTextColor->color
                              : day.isWeekend && style.weekendHighlightEnabled ? style.weekendDayTextColor->color
                                                                               : style.dayTextColor->color;
        const NSAttributedString number =
            text(QString::number(day.number), *style.datesFont.get(), daySize * style.datesSizeScale, color);
        const double lineHeight = add(number, cell, columnWidth(), NSTextAlignment::center, 0.6);
        // `add` has just appended this number, so the last entry is the one to centre in its cell.
        words.back().place.y += (cellHeight - lineHeight) / 2;
    }
}

void Miniature::paintGrid(CGContext& context) const {
    using enum CalendarGridStyle;
    const CalendarGridStyle grid = style.gridStyle;
    const UIColor& color = style.gridColor->color;
    const StrokeStyle line{.lineWidth = thinLine};
    if (divider) context.fill({marginAcross, *divider, contentWidth, thinLine}, color);
    CGPath lines;
    for (int column = 1; column < CalendarMonth::daysInWeek && (grid == full || grid == vertical); ++column) {
        // Lines lie in the middle of the gaps, and none at the outer edges, as both loops start at
        // 1.
        const double x = marginAcross + column * (columnWidth() + gapAcross) - gapAcross / 2;
        lines.move({x, gridTop});
        lines.addLine({x, gridTop + gridHeight});
    }
    for (int row = 1; row < weeks && (grid == full || grid == horizontal); ++row) {
        const double y = gridTop + row * (cellHeight + gapDown) - gapDown / 2;
        lines.move({marginAcross, y});
        lines.addLine({marginAcross + contentWidth, y});
    }
    for (int index = 0; index < weeks * CalendarMonth::daysInWeek && (grid == circles || grid == squares); ++index) {
        const CGRect cell(marginAcross + index % CalendarMonth::daysInWeek * (columnWidth() + gapAcross),
                          gridTop + index / CalendarMonth::daysInWeek * (cellHeight + gapDown), columnWidth(),
                          cellHeight);
        // Cells are wider than high, so a circle takes the smaller side and sits in the middle, 13
        // across in a cell of about 19.3; squares fill the whole cell.
        const double side = std::min(cell.width(), cell.height());
        lines.append(grid == squares ? CGPath::roundedRect(cell, 3)
                                     : CGPath::oval({cell.midX() - side / 2, cell.midY() - side / 2, side, side}));
    }
    if (!lines.isEmpty()) context.stroke(lines, color, line);
}

void Miniature::paintMark(CGContext& context) const {
    const Ref<UIImage> symbol = symbolImage(style.selectedDayBacgroundID);
    // Without a symbol the mark is left out, yet the number keeps the colour of a selected day.
    if (!symbol) return;
    const double side = (cellHeight + 2) * style.selectedDayScale;
    const CGSize size = symbol->size();
    // The longer side of the symbol is brought to `side`, so it keeps its proportions: 20 by 16
    // with a side of 15 becomes 15 by 12.
    const double scale = side / std::max(size.width, size.height);
    symbol->withTintColor(style.selectedDayBackgroundColor->color)
        ->draw(context, {mark.x - size.width * scale / 2, mark.y - size.height * scale / 2, size.width * scale,
                         size.height * scale});
}

void Miniature::paintBorder(CGContext& context, const CGPath& shape) const {
    const UIColor& color = style.containerBorderColor->color;
    const auto faded = [&](double alpha) { return color.withAlphaComponent(alpha); };
    const CGRect all(0, 0, width, height);
    // Dashed and dotted lines run on this inner path, half their width inside the edge, so they
    // show in full and the dots stay round.
    const CGPath within = CGPath::roundedRect(all.insetBy(0.5, 0.5), radius);
    // The shape clips the outer half of each line that lies on it.
    if (!style.showOutline) return context.stroke(shape, faded(0.5), {.lineWidth = 1});
    switch (style.outlineStyle) {
    case CalendarOutlineStyle::single:
        return context.stroke(shape, faded(0.8), {.lineWidth = 2});
    case CalendarOutlineStyle::double_:
        // Of the 3 points on the edge 1.5 are seen; the thin second line lies 4 points further in,
        // with a smaller radius to follow the corner.
        context.stroke(shape, faded(0.8), {.lineWidth = 3});
        return context.stroke(CGPath::roundedRect(all.insetBy(4, 4), std::max(radius - 3, 0.0)), faded(0.7),
                              {.lineWidth = 0.8});
    case CalendarOutlineStyle::thin:
        return context.stroke(shape, faded(0.8), {.lineWidth = 1});
    case CalendarOutlineStyle::thick:
        return context.stroke(shape, faded(0.85), {.lineWidth = 4});
    case CalendarOutlineStyle::dashed:
        return context.stroke(within, faded(0.85), {.lineWidth = 1, .dash = {4, 3}});
    case CalendarOutlineStyle::dotted:
        return context.stroke(within, faded(0.85), {.lineWidth = 1, .cap = LineCap::round, .dash = {0.1, 3}});
    }
}

void Miniature::paint(CGContext& context) const {
    // Large titles make a card higher than its room.
    const double scale = std::min(room.height / height, 1.0);
    context.saveGState();
    context.translateBy((room.width - width * scale) / 2, (room.height - height * scale) / 2);
    context.scaleBy(scale, scale);
    const CGRect all(0, 0, width, height);
    const CGPath shape = CGPath::roundedRect(all, radius);
    // Everything after this stays inside the rounded shape, the ground and the border lines too.
    context.clip(shape);
    const Gradient& ground = style.containerBackgroundColor;
    if (ground.type == GradientType::color) {
        context.fill(all, ground.color);
    } else {
        gradientImage(ground.type, ground.color, all)->draw(context, all);
    }
    paintGrid(context);
    // The mark goes under the words, or it would cover its number.
    paintMark(context);
    for (const Word& word : words)
        word.layout.draw(context, word.place);
    paintBorder(context, shape);
    // Drawn last, over the style's own border; the clip leaves 3 of the 6 points visible.
    if (isSelected) context.stroke(shape, accentColor(), {.lineWidth = 6});
    context.restoreGState();
}

} // namespace

View CalendarStyleRow::body() const {
    observe(*style);
    // The closure holds the style itself and copies of month, year and selection, because painting
    // happens after `body` has returned.
    return Canvas([style = style, month = calendarInfo->month.get(), year = calendarInfo->year.get(),
                   isSelected = selected](CGContext& context, CGSize room) {
               // In a narrower panel all of it is smaller.
               constexpr double usualWidth = 171;
               // The room is divided by the same scale, so the layout still works with the usual
               // width: 120 points give a scale of about 0.7 and a miniature 171 wide. In a wider
               // room the scale stays 1 and the columns grow instead.
               const double scale = std::min(room.width / usualWidth, 1.0);
               context.saveGState();
               context.scaleBy(scale, scale);
               Miniature(*style, month, year, isSelected, {room.width / scale, room.height / scale}).paint(context);
               context.restoreGState();
           })
        .accessibilityLabel(style->name);
}
