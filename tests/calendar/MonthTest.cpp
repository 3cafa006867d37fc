/*
 * Checks how a month is divided into weeks, then draws calendar cards for comparison by eye. The
 * first test works on CalendarMonth alone; the others dress a month through the fixture, turn it
 * into a picture with pictureOf() and gather the pictures into sheets. smallCards() instead lays
 * out every style of the current manager in one grid, so its result depends on the language in
 * force when it is called.
 */
#include "Vantile/calendar/CalendarMonth.h"
#include "Vantile/calendar/CalendarStyleRow.h"
#include "gradients/Palettes.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/declarative/declarative.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/draw.h"
#include "tests/calendar/CalendarStyles.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/Sheet.h"

using namespace Qt::StringLiterals;

using Month = CalendarStyles;

namespace {

// The card is laid out 342 points wide and its picture asked for at 1080, so a length in the
// layout grows by 1080 / 342, about 3.16.
QImage pictureOf(const CalendarInfo& calendar) {
    const auto card = make<CalendarMonthView>(342);
    card->show(calendar);
    return card->picture(1080)->cgImage()->pixels();
}

// As the toolbar offers them.
QImage smallCards() {
    constexpr int columns = 6, side = 171, gap = 16;
    const auto calendar = make<CalendarInfo>(9, 2026);
    const auto& styles = CalendarStyleManager::shared()->styles.get();
    Views rows;
    // Each turn takes six styles and the last takes what is left: 14 styles give rows of 6, 6 and
    // 2.
    for (std::size_t first = 0; first < styles.size(); first += columns) {
        Views row;
        for (std::size_t i = first; i < std::min(first + columns, styles.size()); ++i)
            row.push_back(View(CalendarStyleRow{styles[i], calendar, i == 4}).frame(side, side));
        rows.push_back(HStack(gap, std::move(row)));
    }
    // Counts a gap for each column, one more than lies between them: 6 * (171 + 16) = 1122 points,
    // of which the cards and inner gaps fill 1106.
    const CGRect all(0, 0, columns * (side + gap), double(rows.size()) * (side + gap));
    const auto host = make<UIHostingController>(VStack(gap, std::move(rows)));
    // The view is in no window, so it has to be given its frame and laid out here, before the
    // snapshot reads its layers.
    host->view()->setFrame(all);
    host->view()->layoutIfNeeded();
    QImage picture(int(all.width() * 2), int(all.height() * 2), QImage::Format_ARGB32_Premultiplied);
    draw(snapshot(*host->view()->layer()), 0, picture, 2, all);
    return picture;
}

} // namespace

TEST_F(Month, HasAsManyWeeksAsItTakes) {
    // The weeks are the days before the first plus the length of the month, divided by seven and
    // rounded up. March 2025 begins on a Saturday: from Sunday 6 + 31 = 37 days take six weeks.
    // Month 13 counts as December: 1 December 2025 is a Monday, so one day precedes it, and 1 + 31
    // = 32 days take five.
    const struct {
        int year, month;
        bool startsMonday;
        int weeks, before;
    } cases[] = {
        {2026, 2, false, 4, 0}, // begins on a Sunday and has 28 days
        {2026, 2, true, 5, 6},  {2025, 3, false, 6, 6}, {2025, 3, true, 6, 5},
        {2024, 12, true, 6, 6}, {2025, 1, false, 5, 3}, {2025, 13, false, 5, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(testing::Message() << each.year << '-' << each.month << (each.startsMonday ? " Monday" : ""));
        const CalendarMonth month(each.year, each.month, each.startsMonday);
        EXPECT_EQ(month.weeks(), each.weeks);
        // The grid begins with days of the month before, so the position of the first day that is
        // not outside is also the number of those days.
        const auto first = std::ranges::find(month.days, false, &CalendarMonth::Day::isOutside);
        EXPECT_EQ(first - month.days.begin(), each.before);
        EXPECT_EQ(first->number, 1);
        const std::size_t saturday = each.startsMonday ? 5 : 6;
        EXPECT_TRUE(month.days[saturday].isWeekend);
        EXPECT_FALSE(month.days[saturday - 1].isWeekend);
    }
    // Six weeks are 42 days: five of February, 24 to 28, then 31 of March, which leaves six for
    // April.
    const CalendarMonth march(2025, 3, true);
    EXPECT_EQ(march.days.front().number, 24) << "of February";
    EXPECT_EQ(march.days.back().number, 6) << "of April";
}

TEST_F(Month, LooksAsItsStyleSays) {
    std::vector<Named> cards;
    for (const char* style :
         {"Dashed Frame", "Full Grid", "Classic Paper", "Year Above", "Heart Outline", "Adjacent Days"}) {
        const auto calendar = month(2025, 3, style);
        // The 31st falls in the sixth week whether weeks begin on Sunday or Monday, so the last
        // row has a chosen day too.
        calendar->selectedDays = std::set{8, 14, 31};
        cards.push_back({QString::fromLatin1(style), pictureOf(*calendar)});
        EXPECT_GE(cards.back().picture.width(), 1080);
    }
    // From Sunday these days fill four weeks, from Monday five.
    for (const bool startsMonday : {false, true}) {
        const auto calendar = month(2026, 2, "Minimal Light");
        calendar->style->weekStartsMonday = startsMonday;
        cards.push_back({startsMonday ? "from Monday" : "from Sunday", pictureOf(*calendar)});
    }
    const auto colored = month(2026, 2, "Golden Elegance");
    colored->style->containerBackgroundColor = gradientColors()[40];
    cards.push_back({"on a gradient", pictureOf(*colored)});
    const double oneWeek = 34 + 10;
    // Cards 6 and 7 are the two Februaries, after the six named styles. One more week adds 44
    // points, which at a width of 1080 is 44 * 1080 / 342, about 139 pixels; the tolerance takes
    // up rounding. Another style added to the first list would shift these indices.
    EXPECT_NEAR(cards[7].picture.height() - cards[6].picture.height(), oneWeek * cards[6].picture.width() / 342, 4);
    sheet("calendar-march", 3, cards);
}

// Beside each other, and each in the longest and the shortest words that it may have to hold.
TEST_F(Month, EveryStyleHasRoomForItsWords) {
    for (const char* language : {"en_US", "ru_RU"}) {
        const LocaleOverride person(QString::fromLatin1(language), u"UTC"_s, {QString::fromLatin1(language)});
        // Dropped once the override is in force, so that the styles are made again under this
        // language.
        CalendarStyleManager::replaceShared(nullptr);
        std::vector<Named> cards;
        for (const auto& style : CalendarStyleManager::shared()->styles.get()) {
            const auto calendar = month(2026, 9, style->name->toLatin1());
            calendar->selectedDays = std::set{14, 30};
            cards.push_back({style->name, pictureOf(*calendar).scaledToWidth(513, Qt::SmoothTransformation)});
        }
        // Compared as a std::string, since == between two plain char pointers would compare
        // addresses.
        const bool isEnglish = language == std::string("en_US");
        sheet(isEnglish ? "calendar-styles-en" : "calendar-styles-ru", 6, cards);
        keep(isEnglish ? "calendar-cards-en" : "calendar-cards-ru", smallCards());
    }
}
