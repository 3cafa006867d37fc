/*
 * Drives the editing toolbar below a calendar month by tapping its labels, then reads the outcome
 * from the calendar, its style and the shared list of styles. Tests start from open(), which shows
 * December 2025 in a named style under a new CalendarViewController and walks to a tab. From there
 * they tap, drag or set values directly, with waits that let the screen catch up. The list in
 * CalendarStyleManager::shared() lies outside the fixture, so the test that saves a style also
 * deletes it.
 */
#include "PellamFoundation/HexColors.h"
#include "Vantile/calendar/CalendarViewController.h"
#include "Vantile/items/Font.h"
#include "platform/ui/UINavigationController.h"
#include "tests/calendar/CalendarStyles.h"

namespace {

class Toolbar : public CalendarStyles {
protected:
    // The month in this style, with its toolbar below.
    CalendarStyleInfo& open(const char* style, const char* tab = "Style") {
        calendar = month(2025, 12, style);
        screen.window().setRootViewController(make<UINavigationController>(make<CalendarViewController>(calendar)));
        screen.wait(1);
        goTo(tab);
        // The reference is to the style worn at this moment. Once calendar->style is assigned
        // another one, it no longer speaks for the calendar.
        return *calendar->style.get();
    }
    // The bar shows a few at a time.
    void goTo(const char* tab) {
        // Tapping each tab on the way brings the next into reach: for "Format" it taps Style, Font
        // and Format, then stops. A name that is not in the list ends on "Details".
        for (const char* next : {"Style", "Font", "Format", "Color", "Marked days", "Details"}) {
            screen.tap(next);
            screen.wait(0.6);
            if (next == std::string(tab)) return;
        }
    }
    static QStringList firstStyles(std::size_t count) {
        QStringList names;
        for (std::size_t i = 0; i < count; ++i)
            names.append(CalendarStyleManager::shared()->styles.get()[i]->name);
        return names;
    }

    Ref<CalendarInfo> calendar;
};

} // namespace

TEST_F(Toolbar, KeepsALookAsOnesOwnStyle) {
    open("Classic Paper");
    EXPECT_FALSE(screen.shows("Delete style")) << "a shipped one stays";
    screen.tap("Minimal Dark");
    screen.wait(0.3);
    EXPECT_EQ(calendar->style->name, "Minimal Dark");
    // Saving puts the look at the front of the list as "Custom", so Classic Paper moves to second
    // place.
    screen.tap("Save this look");
    screen.wait(0.3);
    EXPECT_EQ(firstStyles(2), (QStringList{"Custom", "Classic Paper"}));
    screen.save("calendar-own-style");

    // Its card follows the calendar.
    calendar->style->titleTextCase = TextCase::uppercase;
    screen.wait(0.3);
    const auto stored = [] { return CalendarStyleManager::shared()->styles->front()->titleTextCase.get(); };
    EXPECT_EQ(stored(), TextCase::uppercase);

    // A new controller takes upper case as the state to return to. The lower case below reaches
    // the saved style at once, so discarding has to take it back there too.
    screen.window().setRootViewController(make<UINavigationController>(make<CalendarViewController>(calendar)));
    screen.wait(1);
    calendar->style->titleTextCase = TextCase::lowercase;
    screen.wait(0.3);
    EXPECT_EQ(stored(), TextCase::lowercase);
    screen.tap("Back");
    screen.wait(0.5);
    screen.tap("Discard changes");
    screen.wait(0.5);
    EXPECT_EQ(stored(), TextCase::uppercase) << "the style has changed no more than the calendar";

    // Worn only to be changed.
    const Ref<CalendarStyleInfo> own = calendar->style;
    calendar->style = CalendarStyleManager::shared()->styles.get()[1]->copyToWear();
    screen.window().setRootViewController(make<UINavigationController>(make<CalendarViewController>(calendar)));
    screen.wait(1);
    const Ref<CalendarStyleInfo> worn = calendar->style;
    // With the screen open, the own style is put on, changed and taken off again. The calendar
    // ends with the very style it opened with, so Back has nothing to discard, yet the saved style
    // keeps its lower case.
    calendar->style = own;
    own->titleTextCase = TextCase::lowercase;
    screen.wait(0.3);
    calendar->style = worn;
    screen.wait(0.3);
    screen.tap("Back");
    screen.wait(0.5);
    EXPECT_FALSE(screen.shows("Discard changes"));
    EXPECT_EQ(stored(), TextCase::lowercase);
    // The own style has to be worn again, as "Delete style" is not offered for a shipped one.
    calendar->style = own;
    screen.wait(0.3);

    screen.tap("Delete style");
    screen.wait(0.3);
    EXPECT_EQ(firstStyles(1), (QStringList{"Classic Paper"}));
    EXPECT_EQ(calendar->style->name, "Classic Paper");
}

TEST_F(Toolbar, ChangesTheTextThatIsChosen) {
    CalendarStyleInfo& style = open("Year Above", "Format");
    screen.save("calendar-format-above");
    EXPECT_TRUE(screen.shows("Gap before the year (0)"));
    // The controls belong to the chosen text. With the weekdays chosen, the gap that belongs to
    // the title goes away, and the changes below must leave the title as it was.
    screen.tap("Weekdays");
    screen.wait(0.3);
    EXPECT_FALSE(screen.shows("Gap before the year (0)"));
    screen.save("calendar-format-weekdays");
    screen.tap("textCase");
    screen.wait(0.3);
    EXPECT_EQ(style.weekTitleTextCase, TextCase::lowercase);
    EXPECT_EQ(style.titleTextCase, TextCase::normal);
    screen.drag({154, 705}, {60, 0});
    screen.wait(0.3);
    EXPECT_NE(style.weekdaySizeScale, 1);
    EXPECT_EQ(style.titleSizeScale, 1.5);

    // Texts that are not shown cannot be chosen.
    style.weekdayEnabled = false;
    screen.wait(0.3);
    EXPECT_FALSE(screen.shows("Weekdays"));
    EXPECT_TRUE(screen.shows("Gap before the year (0)")) << "the first one took its place";
}

TEST_F(Toolbar, MarkedDaysKeepTheirNumbersInEveryShape) {
    const CalendarStyleInfo& style = open("Classic Paper", "Marked days");
    calendar->selectedDays = std::set{14};
    for (const auto& [shape, isFilled] :
         {std::pair("Circle, outline", false), {"Square", true}, {"Square, outline", false}, {"Circle", true}}) {
        screen.tap(shape);
        screen.wait(0.3);
        screen.save(isFilled ? "calendar-filled-mark" : "calendar-open-mark");
        // Inside an outline the number stands on the calendar's own ground, in a filled shape on
        // the mark's color. Number and ground must not both be dark or both be light.
        const Gradient& ground = isFilled ? style.selectedDayBackgroundColor : style.containerBackgroundColor;
        EXPECT_NE(isDark(style.selectedDayTextColor->color), isDark(ground.color)) << shape;
    }
}

TEST_F(Toolbar, MarkedDaysInARingAreReadInTheNewColorOfTheOthers) {
    // goesAlong tells whether the marked number turns white with the others. In an outline, grays
    // of 0 and 0.1 are near enough to the black of the other days and follow. The yellow is a
    // color of its own and stays, as does a black number on a filled circle.
    struct Case {
        CalendarBackgroundSelection shape;
        UIColor marked;
        bool goesAlong;
    };
    using enum CalendarBackgroundSelection;
    for (const Case& each : {Case{circleOutline, UIColor::gray(0), true},
                             {squareOutline, UIColor::gray(0.1), true},
                             {circleOutline, UIColor(1, 0.9, 0.2), false},
                             {circle, UIColor::gray(0), false}}) {
        CalendarStyleInfo& style = open("Classic Paper", "Color");
        calendar->selectedDays = std::set{14};
        style.containerBackgroundColor = Gradient(UIColor::gray(0.15));
        style.dayTextColor = Gradient(UIColor::gray(0));
        style.selectedDayBacgroundID = each.shape;
        style.selectedDayTextColor = Gradient(each.marked);
        screen.tap("Days");
        screen.wait(0.3);
        screen.tap("white");
        screen.wait(0.3);
        screen.save("calendar-days-in-white");
        // Stops here if the days did not turn white, since the marked number would then prove
        // nothing.
        ASSERT_EQ(style.dayTextColor->color, UIColor::white());
        EXPECT_EQ(style.selectedDayTextColor->color, each.goesAlong ? UIColor::white() : each.marked);
    }
}

TEST_F(Toolbar, TurnsTheMonthAndShowsWhatBelongsTogether) {
    CalendarStyleInfo& style = open("Classic Paper", "Details");
    calendar->selectedDays = std::set{14};
    screen.tap("Next month");
    screen.wait(0.3);
    EXPECT_EQ(calendar->month, 1);
    EXPECT_EQ(calendar->year, 2026);
    EXPECT_TRUE(screen.shows("January 2026"));
    screen.tap("Previous month");
    EXPECT_EQ(calendar->month, 12);
    EXPECT_EQ(calendar->year, 2025);
    EXPECT_EQ(calendar->selectedDays.get(), std::set{14});

    screen.tap("Monday");
    EXPECT_TRUE(style.weekStartsMonday);
    screen.drag({195, 700}, {0, -500});
    screen.wait(1);
    screen.save("calendar-details-end");
    EXPECT_FALSE(screen.shows("Dashed"));
    screen.tap("Show outline");
    screen.wait(0.5);
    EXPECT_TRUE(style.showOutline);
    EXPECT_TRUE(screen.shows("Dashed"));
}

TEST_F(Toolbar, AnotherMonthFromTheWheelsHasNoMarksYet) {
    open("Classic Paper");
    screen.tap("14");
    EXPECT_EQ(calendar->selectedDays.get(), std::set{14});
    screen.tap("December");
    screen.wait(0.6);
    screen.save("calendar-choose-month");
    screen.tap("Done");
    screen.wait(0.5);
    EXPECT_EQ(calendar->selectedDays.get(), std::set{14}) << "it is the same month";
    screen.tap("December");
    screen.wait(0.6);
    screen.tap("October");
    screen.wait(0.6);
    screen.tap("Done");
    screen.wait(0.5);
    EXPECT_EQ(calendar->month, 10);
    EXPECT_TRUE(calendar->selectedDays->empty());
    // The title reads October by now, so that is the name to tap. December's marks were put aside,
    // not deleted.
    screen.tap("October");
    screen.wait(0.6);
    screen.tap("December");
    screen.wait(0.6);
    screen.tap("Done");
    screen.wait(0.5);
    EXPECT_EQ(calendar->selectedDays.get(), std::set{14}) << "on the way back they are there again";
}
