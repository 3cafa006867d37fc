#include "Vantile/calendar/model/BuiltinCalendarStyles.h"

#include "Vantile/calendar/model/CalendarFont.h"
#include "Vantile/calendar/model/CalendarStyleInfo.h"
#include "Vantile/items/Font.h"
#include "platform/foundation/Calendar.h"

#include <cstdint>

namespace {

struct BuiltinStyle {
    struct Colors {
        std::uint32_t background, border, title, year, weekday, day, weekend, activeBackground, activeText;
    };
    struct Gray {
        double white, alpha;
    };

    const char* name;
    Colors colors;
    Gray grid;
    const char* titleFontID = "Forum-Regular"; // everything else is set in Inter
    NSTextAlignment titleAlignment = NSTextAlignment::justified;
    TextCase titleCase = TextCase::normal;
    TextCase weekCase = TextCase::uppercase;
    double titleSizeScale = 1;
    double yearSizeScale = 1;
    CalendarBackgroundSelection activeShape = CalendarBackgroundSelection::circle;
    double selectedDayScale = 1;
    CalendarYearPosition yearPosition = CalendarYearPosition::inline_;
    CalendarGridStyle gridStyle = CalendarGridStyle::none;
    bool showOutline = false;
    CalendarOutlineStyle outlineStyle = CalendarOutlineStyle::double_;
    double outlineCornerRadius = 28;
    bool showAdjacentMonthDays = false;
    bool weekendHighlightEnabled = true;
    bool alwaysStartsOnSunday = false; // others follow the person's calendar
};

constexpr BuiltinStyle builtinStyles[] = {
    {.name = "Classic Paper",
     .colors = {0xF5EFE3, 0xD9CCAE, 0x2A2218, 0x8B7142, 0x8E7E5F, 0x2A2218, 0xC25E3A, 0xC25E3A, 0xFFFFFF},
     .grid = {0.5, 0.25}},
    {.name = "Minimal Light",
     .colors = {0xFFFFFF, 0xEFEFEF, 0x1A1A1A, 0x8E8E93, 0x9A9A9A, 0x1A1A1A, 0xE64646, 0xE64646, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Inter",
     .titleCase = TextCase::uppercase},
    {.name = "Minimal Dark",
     .colors = {0x0F0F12, 0x2A2A2E, 0xFFFFFF, 0xCFCFD3, 0x6B6B70, 0xFFFFFF, 0xFFA940, 0xFFA940, 0x0F0F12},
     .grid = {1, 0.08}},
    {.name = "Cosmic Night",
     .colors = {0x14101F, 0x2D2640, 0xC9B5F5, 0x8B7AB6, 0x6E6580, 0xFFFFFF, 0xC79BFF, 0x8B66E6, 0xFFFFFF},
     .grid = {1, 0.07}},
    {.name = "Soft Floral",
     .colors = {0xFFF5EE, 0xF1D6C0, 0xB26A60, 0xC8918A, 0xC29C95, 0x4A2E29, 0xD85A50, 0xD85A50, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Comforter",
     .activeShape = CalendarBackgroundSelection::heart},
    {.name = "Deep Navy",
     .colors = {0x0F1E2E, 0x284060, 0x87C7FF, 0x7AB2E5, 0x6D8AB0, 0xFFFFFF, 0xFFB347, 0x2E6FDB, 0xFFFFFF},
     .grid = {1, 0.08},
     .titleFontID = "Inter",
     .activeShape = CalendarBackgroundSelection::square},
    {.name = "Wedding Romance",
     .colors = {0xFBF5F0, 0xE8D5C9, 0x2F2624, 0x9A6A66, 0xB8927C, 0x2F2624, 0xB85763, 0xB85763, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Autograph",
     .activeShape = CalendarBackgroundSelection::heart},
    {.name = "Forest Green",
     .colors = {0xF0F4EC, 0xC8D5BD, 0x2E4626, 0x6A805C, 0x6A805C, 0x2A3A22, 0xB8453A, 0x4A6B3D, 0xFFFFFF},
     .grid = {0, 0.08}},
    {.name = "Golden Elegance",
     .colors = {0x0B0B0E, 0xB89B65, 0xD8B777, 0xB89B65, 0x786D5C, 0xFFFFFF, 0xD8B777, 0xD8B777, 0xD8B777},
     .grid = {1, 0.09},
     .activeShape = CalendarBackgroundSelection::circleOutline,
     .showOutline = true},
    {.name = "Lavender Dream",
     .colors = {0xF5F0FA, 0xDCC9F0, 0x4C3270, 0x7E5BC2, 0x948BA5, 0x2E2540, 0xC24B79, 0x7E5BC2, 0xFFFFFF},
     .grid = {0, 0.07}},
    {.name = "Warm Amber",
     .colors = {0xF0E6D2, 0xC7B791, 0x4E3A1F, 0x8E7C5A, 0x8E7C5A, 0x3E2B12, 0xB8453A, 0xC28B3E, 0x4E3A1F},
     .grid = {0, 0.18},
     .activeShape = CalendarBackgroundSelection::sealOutline,
     .gridStyle = CalendarGridStyle::weekdayOnly},
    {.name = "Ocean Grid",
     .colors = {0xDCE9F2, 0xA8C6DC, 0x0F3B61, 0x5A7898, 0x5A7898, 0x102540, 0xC45045, 0x2772B8, 0xFFFFFF},
     .grid = {0, 0.15},
     .titleFontID = "Inter",
     .titleCase = TextCase::uppercase,
     .gridStyle = CalendarGridStyle::horizontal},
    {.name = "Year Above",
     .colors = {0xFBF6EE, 0xE5D6B8, 0x2C2218, 0xA08055, 0x9A8665, 0x2C2218, 0xB94B3C, 0xB94B3C, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Comforter",
     .titleAlignment = NSTextAlignment::center,
     .titleSizeScale = 1.5,
     .yearSizeScale = 0.55,
     .yearPosition = CalendarYearPosition::above},
    {.name = "Year Below",
     .colors = {0x111316, 0x2C2F35, 0xFFFFFF, 0x9CA0AA, 0x60656F, 0xFFFFFF, 0xFFB200, 0xFFB200, 0x111316},
     .grid = {1, 0.06},
     .titleFontID = "Bebas Neue",
     .titleAlignment = NSTextAlignment::center,
     .titleCase = TextCase::uppercase,
     .titleSizeScale = 1.6,
     .yearSizeScale = 0.55,
     .yearPosition = CalendarYearPosition::below},
    {.name = "Dashed Frame",
     .colors = {0x0B0B0E, 0xE3B664, 0xE3B664, 0xC9994E, 0x726651, 0xFFFFFF, 0xE3B664, 0xE3B664, 0x0B0B0E},
     .grid = {1, 0.08},
     .showOutline = true,
     .outlineStyle = CalendarOutlineStyle::dashed,
     .outlineCornerRadius = 24},
    {.name = "Dotted Frame",
     .colors = {0xFAF4E7, 0x6E4F2A, 0x3C2A14, 0x6E4F2A, 0x8E7456, 0x3C2A14, 0xC04A3A, 0xC04A3A, 0xFFFFFF},
     .grid = {0, 0.1},
     .showOutline = true,
     .outlineStyle = CalendarOutlineStyle::dotted,
     .outlineCornerRadius = 20},
    {.name = "Thick Frame",
     .colors = {0xEFE0C6, 0x6C4B27, 0x3D2812, 0x6C4B27, 0x8B6B43, 0x3D2812, 0xB04321, 0xB04321, 0xFFFFFF},
     .grid = {0, 0.1},
     .titleFontID = "Yeseva one",
     .titleAlignment = NSTextAlignment::center,
     .showOutline = true,
     .outlineStyle = CalendarOutlineStyle::thick,
     .outlineCornerRadius = 32},
    {.name = "Thin Sharp",
     .colors = {0xFAFAFA, 0x111111, 0x111111, 0x666666, 0x888888, 0x111111, 0xD93B3B, 0x111111, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Inter",
     .titleAlignment = NSTextAlignment::left,
     .titleCase = TextCase::uppercase,
     .activeShape = CalendarBackgroundSelection::square,
     .showOutline = true,
     .outlineStyle = CalendarOutlineStyle::thin,
     .outlineCornerRadius = 0},
    {.name = "Full Grid",
     .colors = {0xFFFFFF, 0xE0E0E0, 0x1A1A1A, 0x6B6B6B, 0x6B6B6B, 0x1A1A1A, 0xE64646, 0x2E6FDB, 0xFFFFFF},
     .grid = {0, 0.12},
     .titleFontID = "Inter",
     .gridStyle = CalendarGridStyle::full},
    {.name = "Vertical Grid",
     .colors = {0x1A1D24, 0x2C313B, 0xFFFFFF, 0x8E94A3, 0x676E7E, 0xFFFFFF, 0xF06E5C, 0xF06E5C, 0xFFFFFF},
     .grid = {1, 0.1},
     .titleFontID = "Inter",
     .titleCase = TextCase::uppercase,
     .activeShape = CalendarBackgroundSelection::square,
     .gridStyle = CalendarGridStyle::vertical},
    {.name = "Circles Grid",
     .colors = {0xFFF8F1, 0xE9D5C0, 0x402814, 0x9A7048, 0xA0805A, 0x402814, 0xD8623A, 0xD8623A, 0xFFFFFF},
     .grid = {0, 0.12},
     .titleAlignment = NSTextAlignment::center,
     .gridStyle = CalendarGridStyle::circles},
    {.name = "Squares Grid",
     .colors = {0x10131A, 0x232936, 0xCFE0FF, 0x7E96BD, 0x5C6A82, 0xFFFFFF, 0xFFA940, 0x4486E0, 0xFFFFFF},
     .grid = {1, 0.1},
     .titleFontID = "Inter",
     .titleCase = TextCase::uppercase,
     .activeShape = CalendarBackgroundSelection::square,
     .gridStyle = CalendarGridStyle::squares},
    {.name = "Seal Active",
     .colors = {0xF8F0E5, 0xD2BC95, 0x2D2418, 0x8E7142, 0x9A8665, 0x2D2418, 0xC25A3A, 0xCAA45C, 0xFFFFFF},
     .grid = {0, 0.08},
     .activeShape = CalendarBackgroundSelection::seal,
     .selectedDayScale = 1.2},
    {.name = "Heart Outline",
     .colors = {0xFFF1F4, 0xF1C8D4, 0x5A2433, 0xB36479, 0xC59CAA, 0x4A2129, 0xCB3A60, 0xCB3A60, 0xCB3A60},
     .grid = {0, 0.08},
     .titleFontID = "Autograph",
     .titleAlignment = NSTextAlignment::center,
     .activeShape = CalendarBackgroundSelection::heartOutline,
     .selectedDayScale = 1.3},
    {.name = "Cross Mark",
     .colors = {0xFFFFFF, 0xEAEAEA, 0x111111, 0x767676, 0x8E8E93, 0x111111, 0xD93B3B, 0xF0A29A, 0x111111},
     .grid = {0, 0.08},
     .titleFontID = "Inter",
     .activeShape = CalendarBackgroundSelection::xmarkCircle},
    {.name = "lowercase",
     .colors = {0xF6F1EB, 0xE0D2BB, 0x2C2218, 0xA08055, 0x9A8665, 0x2C2218, 0xC1573F, 0x2C2218, 0xF6F1EB},
     .grid = {0, 0.08},
     .titleAlignment = NSTextAlignment::left,
     .titleCase = TextCase::lowercase,
     .weekCase = TextCase::lowercase,
     .titleSizeScale = 1.3},
    {.name = "Sunday Start",
     .colors = {0xFFFFFF, 0xE0E0E0, 0x1A1A1A, 0x8E8E93, 0x8E8E93, 0x1A1A1A, 0x1A1A1A, 0x111111, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Inter",
     .weekendHighlightEnabled = false,
     .alwaysStartsOnSunday = true},
    {.name = "Adjacent Days",
     .colors = {0xF7F7F8, 0xDDDDE0, 0x1A1A1A, 0x8E8E93, 0x8E8E93, 0x1A1A1A, 0xE64646, 0x111111, 0xFFFFFF},
     .grid = {0, 0.1},
     .titleFontID = "Inter",
     .titleCase = TextCase::uppercase,
     .gridStyle = CalendarGridStyle::full,
     .showAdjacentMonthDays = true},
    {.name = "Cinematic",
     .colors = {0x07080A, 0xC9A05A, 0xF6E2B8, 0xC9A05A, 0x6F5D3B, 0xFFFFFF, 0xE2C075, 0xC9A05A, 0x07080A},
     .grid = {1, 0.06},
     .titleAlignment = NSTextAlignment::center,
     .titleSizeScale = 1.5,
     .yearSizeScale = 0.5,
     .activeShape = CalendarBackgroundSelection::seal,
     .selectedDayScale = 1.25,
     .yearPosition = CalendarYearPosition::above,
     .showOutline = true,
     .outlineStyle = CalendarOutlineStyle::dashed,
     .outlineCornerRadius = 30},
    {.name = "Display Title",
     .colors = {0xFFFFFF, 0xE6E6E6, 0x0E0E0F, 0x9C9CA3, 0x9C9CA3, 0x0E0E0F, 0xE54B3B, 0xE54B3B, 0xFFFFFF},
     .grid = {0, 0.08},
     .titleFontID = "Bebas Neue",
     .titleCase = TextCase::uppercase,
     .titleSizeScale = 1.8,
     .yearSizeScale = 0.55},
};

Gradient plainColor(std::uint32_t rgb) {
    return Gradient(UIColor(double(rgb >> 16) / 255, double(rgb >> 8 & 0xFF) / 255, double(rgb & 0xFF) / 255));
}

Ref<CalendarStyleInfo> makeStyle(const BuiltinStyle& from, bool weeksStartMonday) {
    const auto style = make<CalendarStyleInfo>();
    style->name = QString(from.name);

    style->containerBackgroundColor = plainColor(from.colors.background);
    style->containerBorderColor = plainColor(from.colors.border);
    style->titleColor = plainColor(from.colors.title);
    style->yearColor = plainColor(from.colors.year);
    style->weekdayTextColor = plainColor(from.colors.weekday);
    style->dayTextColor = plainColor(from.colors.day);
    style->weekendDayTextColor = plainColor(from.colors.weekend);
    style->selectedDayBackgroundColor = plainColor(from.colors.activeBackground);
    style->selectedDayTextColor = plainColor(from.colors.activeText);
    style->buttonHighlightColor = Gradient(style->selectedDayBackgroundColor->color.withAlphaComponent(0.25));
    style->gridColor = Gradient(UIColor::gray(from.grid.white, from.grid.alpha));

    // A justified title has the month at the left edge and the year at the right one.
    const bool isJustified = from.titleAlignment == NSTextAlignment::justified;
    const auto yearAlignment = isJustified ? NSTextAlignment::right : from.titleAlignment;
    style->titleFont = calendarFont(from.titleFontID, style->titleColor, from.titleAlignment);
    style->yearFont = calendarFont("Inter", style->yearColor, yearAlignment);
    style->weekTitleFont = calendarFont("Inter", style->weekdayTextColor, NSTextAlignment::center);
    style->datesFont = calendarFont("Inter", style->dayTextColor, NSTextAlignment::center);

    style->titleTextCase = from.titleCase;
    style->weekTitleTextCase = from.weekCase;
    style->titleSizeScale = from.titleSizeScale;
    style->yearSizeScale = from.yearSizeScale;
    style->selectedDayBacgroundID = from.activeShape;
    style->selectedDayScale = from.selectedDayScale;
    style->showYear = true;
    style->yearPosition = from.yearPosition;
    style->gridStyle = from.gridStyle;
    style->showOutline = from.showOutline;
    style->outlineStyle = from.outlineStyle;
    style->outlineCornerRadius = from.outlineCornerRadius;
    style->showAdjacentMonthDays = from.showAdjacentMonthDays;
    style->weekendHighlightEnabled = from.weekendHighlightEnabled;
    style->weekStartsMonday = weeksStartMonday && !from.alwaysStartsOnSunday;
    return style;
}

} // namespace

std::vector<Ref<CalendarStyleInfo>> builtinCalendarStyles() {
    constexpr int monday = 2;
    const bool weeksStartMonday = Calendar::current().firstWeekday() == monday;
    std::vector<Ref<CalendarStyleInfo>> styles;
    for (const BuiltinStyle& style : builtinStyles)
        styles.push_back(makeStyle(style, weeksStartMonday));
    return styles;
}
