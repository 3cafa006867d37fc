// What the desktop's window does around the screen.

#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/DesktopEvents.h"
#include "platform/ui/MouseNotes.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/WindowPlace.h"
#include "tests/support/KeptPictures.h"
#include "tests/support/ScreenDriver.h"

#include <QMouseEvent>

namespace {

// Makes its own settings the standard ones for as long as it lives. The destructor's body runs
// before the members are destroyed, so the standard pointer is turned back while own still exists.
struct Settings {
    ~Settings() { UserDefaults::replaceStandard(before); }

    UserDefaults own;
    UserDefaults* const before = UserDefaults::replaceStandard(&own);
};

Ref<UIButton> button(const char* name, const CGRect& frame) {
    const auto made = make<UIButton>(frame);
    made->setImage(UIImage::system("plus"));
    made->setAccessibilityLabel(name);
    return made;
}

} // namespace

TEST(WindowTest, allOfItIsSeenOnAnyScreen) {
    // The screen that holds more of the window wins; the window shrinks if it must and is pushed
    // inside. From (1200, 500) the larger part lies on beside, so x becomes 1366 and y 1080 - 600
    // = 480. A window on no screen goes to the first one: 1366 - 400 = 966 and 744 - 600 = 144.
    const QRect laptop(0, 24, 1366, 720), beside(1366, 0, 1920, 1080);
    const struct {
        QRect wanted, place;
    } cases[] = {
        {{100, 100, 360, 600}, {100, 100, 360, 600}},
        {{0, 0, 450, 900}, {0, 24, 450, 720}},
        {{1200, 500, 400, 600}, {1366, 480, 400, 600}},
        {{5000, 5000, 400, 600}, {966, 144, 400, 600}},
    };
    for (const auto& each : cases)
        EXPECT_EQ(placeWithin({laptop, beside}, each.wanted), each.place) << each.wanted.x();
}

TEST(WindowTest, aWindowThatHadToBeSmallComesBackOnALargerScreen) {
    // Width and height are judged apart. A side that fills the room, or exceeds it slightly as 768
    // does 764, returns to the wished length; a shorter side is kept.
    const QSize room(764, 394), wished(1280, 800);
    EXPECT_EQ(sizeToKeep({764, 394}, room, wished), wished);
    EXPECT_EQ(sizeToKeep({768, 400}, room, wished), wished) << "the desktop has a frame of its own";
    EXPECT_EQ(sizeToKeep({500, 394}, room, wished), QSize(500, 800)) << "somebody has made it narrow";
    EXPECT_EQ(sizeToKeep({900, 700}, {1920, 1000}, wished), QSize(900, 700));
}

TEST(WindowTest, buttonsWithoutWordsTellTheirNames) {
    ScreenDriver screen;
    screen.window().addSubview(button("Fold the map", {340, 10, 44, 44}));
    const auto worded = button("Long explanation", {10, 10, 100, 44});
    worded->setTitle("Go");
    screen.window().addSubview(worded);
    DesktopEvents desktop(screen.window());
    const auto mouse = [&](QEvent::Type type, QPointF at) {
        QMouseEvent event(type, at, at, at, type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton, {}, {});
        desktop.handle(event, {QRect(0, 0, 390, 844), 1});
    };
    // Counts what the window holds beyond the two buttons.
    const auto tips = [&] { return screen.window().subviews().size() - 2; };

    mouse(QEvent::MouseMove, {362, 32});
    screen.wait(0.3);
    EXPECT_EQ(tips(), 0u) << "the mouse only passes by";
    screen.wait(0.6);
    EXPECT_EQ(tips(), 1u);
    screen.save("window-tip");
    const CGRect place = screen.window().subviews().back()->frame();
    EXPECT_TRUE(screen.window().bounds().contains(place)) << "it stays on the screen";
    mouse(QEvent::MouseButtonPress, {362, 32});
    mouse(QEvent::MouseButtonRelease, {362, 32});
    screen.wait(1);
    EXPECT_EQ(tips(), 0u) << "whoever presses it knows";

    // The title speaks for this button, so no tip comes although its label says more.
    mouse(QEvent::MouseMove, {60, 32});
    screen.wait(1);
    EXPECT_EQ(tips(), 0u);
}

TEST(WindowTest, notesForTheMouseGoOnceTheyWereOfUse) {
    using Act = MouseNotes::Act;
    // Declared before the screen and therefore destroyed after it, so the former settings return
    // last.
    const Settings settings;
    ScreenDriver screen;
    MouseNotes& notes = MouseNotes::shared();
    // No page needs notes yet, so this pinch does not use up the size note expected below.
    screen.pinch({100, 100}, 1);
    EXPECT_TRUE(notes.picture(2).isNull()) << "nothing is selected";
    const auto page = make<UIViewController>();
    screen.window().setRootViewController(page);
    notes.setNeeded(page);
    EXPECT_EQ(notes.acts(), (std::vector{Act::size, Act::turn, Act::menu}));
    keep("window-notes", notes.picture(2));
    // The turn succeeds and its note goes.
    screen.turn({100, 100}, 1);
    screen.openMenu({100, 100});
    EXPECT_EQ(notes.acts(), (std::vector{Act::size, Act::menu})) << "there was no menu";
    // Covering the page hides the notes without using them up, and they return after the
    // dismissal. Each wait lets the animated change end.
    page->present(make<UIViewController>(), true);
    screen.wait(1);
    EXPECT_TRUE(notes.acts().empty()) << "they would stand on another screen";
    page->dismiss(true);
    screen.wait(1);
    EXPECT_FALSE(notes.acts().empty());
    notes.setNeeded(nullptr);
    EXPECT_TRUE(notes.acts().empty());
}
