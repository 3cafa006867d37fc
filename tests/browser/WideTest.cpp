// The first screens in a wide window, which becomes a phone and wide again.

#include "Vantile/app/KeysViewController.h"
#include "Vantile/browser/MainViewController.h"
#include "Vantile/browser/ProjectsViewController.h"
#include "platform/foundation/UserDefaults.h"
#include "tests/browser/Browser.h"
#include "tests/browser/MainScreen.h"

namespace {

// The limits below are read against these sizes: a y over 740 is near the bottom of the phone's
// 844, and an x over 1200 near the right edge of the laptop's 1366.
constexpr CGSize laptop{1366, 768}, phone{390, 844};

} // namespace

// One window is resized all along, so the checks cover a layout that changes in place and comes
// back, not only one that starts at a given size.
TEST_F(BrowserTest, theMainScreensUseALaptop) {
    for (const char* name : {"Sea", "Wind"})
        addProject(name, CanvasType::canvas9x16);
    UserDefaults::standard().set(true, "remindersAsked");
    screen.resize(laptop);
    screen.window().setRootViewController(make<MainViewController>());
    settle();
    // Looks the place up at each call, so it follows the current layout; after a resize, settle()
    // has to come first.
    const auto place = [this](const char* name) { return screen.placeOf(name); };

    screen.tap("Backdrops");
    settle();
    screen.save("wide-backdrops");
    EXPECT_LT(place("Favorites").y, 280) << "the tabs stand above the wall";
    EXPECT_EQ(place("Soft Light").y, place("Paper Sheets").y) << "groups stand beside each other";
    screen.resize(phone);
    settle();
    EXPECT_GT(place("Favorites").y, 740);
    EXPECT_LT(place("Soft Light").y, place("Paper Sheets").y);
    screen.resize(laptop);
    settle();
    EXPECT_EQ(place("Soft Light").y, place("Paper Sheets").y);

    screen.tap("Projects");
    settle();
    screen.save("wide-projects");
    EXPECT_LT(place("New project").y, 50);
    EXPECT_GT(place("New project").x, 1200);
    EXPECT_LT(place("Sea").y, 400) << "the row is no higher than usual, and the name stands below the picture";
    // Chooses both projects. The choice then has to outlast three resizes, to the phone, to half a
    // laptop and back, before the question below counts two.
    screen.shortcut('a');
    screen.resize(phone);
    settle();
    EXPECT_GT(place("Delete").y, 740);
    // Half of a laptop's.
    screen.resize({683, 768});
    settle();
    screen.save("half-projects");
    EXPECT_LT(std::abs(place("Sea").x - place("Wind").x), 300) << "two projects stand beside each other";
    screen.resize(laptop);
    settle();
    screen.tap("Delete");
    screen.wait(0.5);
    EXPECT_TRUE(screen.shows("Delete 2 projects?")) << "what was chosen stays so";
    screen.press(UIKey::Code::escape);
    presentKeys();
    screen.wait(0.5);
    screen.save("wide-keys");
    // Equal heights mean that the two groups of keys stand in columns and not one under the other.
    EXPECT_EQ(place("Everywhere").y, place("On a page").y);
}
