/*
 * Feeds hand-made mouse, wheel and key events to DesktopEvents and checks what reaches the views.
 * The fixture puts a scrolling page that records taps into a ScreenDriver's window; its helpers
 * build an event, and send passes it on with the place of the screen and the pixel ratio. Results
 * are read from the taps, the content offset, a rotation or a listener's keys.
 */
#include "platform/ui/DesktopEvents.h"

#include "platform/ui/UIApplication.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIRotationGestureRecognizer.h"
#include "platform/ui/UIScrollView.h"
#include "platform/ui/UITapGestureRecognizer.h"
#include "tests/support/ScreenDriver.h"

#include <QKeyEvent>
#include <QWheelEvent>

using namespace Qt::StringLiterals;

namespace {

// The screen at half its size, 100 pixels from the left, on a display with two pixels a point.
constexpr QRect place(100, 0, 195, 422);

struct Desktop {
    Desktop() {
        screen.window().addSubview(page);
        // As wide as the page but taller, so there is room to scroll down and none sideways.
        page->setContentSize({390, 5000});
        const auto tap = make<UITapGestureRecognizer>();
        tap->addAction([this](UIGestureRecognizer& self) { taps.push_back(self.locationIn(nullptr)); });
        page->addGestureRecognizer(tap);
    }

    void mouse(QEvent::Type type, QPointF at, Qt::MouseEventSource source = Qt::MouseEventNotSynthesized) {
        QMouseEvent event(type, at, at, at, Qt::LeftButton, Qt::LeftButton, {}, source);
        send(event);
    }
    // A notch is 120 units of angle delta. The pointer at (100, 100) falls on (200, 400) of the
    // screen, within the page, and the second of waiting lets the scrolling come to rest before
    // the offset is read.
    void wheel(int notches, Qt::KeyboardModifiers modifiers = {}) {
        QWheelEvent event({100, 100}, {100, 100}, {}, {0, notches * 120}, {}, modifiers, Qt::NoScrollPhase, false);
        send(event);
        screen.wait(1);
    }
    // Positions are in points of the display, place is in pixels: (60, 50) is pixel (120, 100), 20
    // pixels into the screen, and at half size that is (40, 200) on it.
    bool send(QEvent& event) { return events.handle(event, {place, 2}); }

    ScreenDriver screen;
    DesktopEvents events{screen.window()};
    const Ref<UIScrollView> page = make<UIScrollView>(CGRect(0, 0, 390, 844));
    std::vector<CGPoint> taps;
};

} // namespace

TEST(DesktopEventsTest, aMouseIsOneFingerWhereverTheScreenStands) {
    Desktop desktop;
    // The second press of a double click comes under another name.
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease, QEvent::MouseButtonDblClick,
                            QEvent::MouseButtonRelease})
        desktop.mouse(type, {60, 50});
    EXPECT_EQ(desktop.taps, (std::vector<CGPoint>{{40, 200}, {40, 200}}));

    // Beside the screen there is nothing, and what touches bring as mouse events has been heard.
    desktop.mouse(QEvent::MouseButtonPress, {40, 50});
    // The press at 40 is pixel 80, left of the screen's edge at 100, so this release inside has no
    // press to make a tap with.
    desktop.mouse(QEvent::MouseButtonRelease, {60, 50});
    desktop.mouse(QEvent::MouseButtonPress, {60, 50}, Qt::MouseEventSynthesizedByQt);
    desktop.mouse(QEvent::MouseButtonRelease, {60, 50}, Qt::MouseEventSynthesizedByQt);
    EXPECT_EQ(desktop.taps.size(), 2u);
}

TEST(DesktopEventsTest, aNotchOfTheWheelScrollsSixtyPoints) {
    Desktop desktop;
    desktop.wheel(-2);
    EXPECT_EQ(desktop.page->contentOffset(), (CGPoint{0, 120}));
    desktop.wheel(1);
    EXPECT_EQ(desktop.page->contentOffset(), (CGPoint{0, 60}));
    desktop.wheel(-1, Qt::ShiftModifier);
    EXPECT_EQ(desktop.page->contentOffset(), (CGPoint{0, 60})) << "sideways there is nothing to see";
}

TEST(DesktopEventsTest, shiftAndWheelTurnWhatDoesNotScroll) {
    Desktop desktop;
    const auto picture = make<UIView>(desktop.screen.window().bounds());
    const auto turning = make<UIRotationGestureRecognizer>();
    double angle = 0;
    turning->addAction([&](UIGestureRecognizer&) { angle = turning->rotation(); });
    picture->addGestureRecognizer(turning);
    desktop.page->addSubview(picture);
    desktop.wheel(2, Qt::ShiftModifier);
    EXPECT_EQ(angle, 0) << "in a page that scrolls it means the page";
    // Moves the picture out of the page, so no scroll view is left around it to claim the wheel.
    desktop.screen.window().addSubview(picture);
    desktop.wheel(2, Qt::ShiftModifier);
    EXPECT_GT(angle, 0.1);
}

TEST(DesktopEventsTest, helpIsAlwaysOneKeyAway) {
    Desktop desktop;
    int asked = 0;
    UIApplication::shared().openHelp = [&] { ++asked; };
    QKeyEvent event(QEvent::KeyPress, Qt::Key_F1, {}, 67, 0, 0);
    EXPECT_TRUE(desktop.send(event));
    // The application object outlives the test, while the closure refers to the local counter, so
    // it has to go before the test ends.
    UIApplication::shared().openHelp = nullptr;
    EXPECT_EQ(asked, 1);
}

TEST(DesktopEventsTest, shortcutsAreTheSameOnEveryKeyboard) {
    struct Listener : UIView {
        bool canBecomeFirstResponder() const override { return true; }
        bool keyPressed(const UIKey& key) override {
            keys.push_back(key);
            return true;
        }
        std::vector<UIKey> keys;
    };
    Desktop desktop;
    const auto listener = make<Listener>();
    desktop.screen.window().addSubview(listener);
    // An ASSERT, since press reads the last key recorded and needs the listener to have been given
    // one.
    ASSERT_TRUE(listener->becomeFirstResponder());
    const auto press = [&](int key, quint32 scanCode, Qt::KeyboardModifiers modifiers, const QString& text) {
        QKeyEvent event(QEvent::KeyPress, key, modifiers, scanCode, 0, 0, text);
        desktop.send(event);
        return listener->keys.back();
    };
    EXPECT_TRUE(press(Qt::Key_C, 54, Qt::ControlModifier, u"\x03"_s).isShortcut(u'c'));
    // Same scan code, but the key is now a Cyrillic letter: with Control it must still count as c,
    // without it the typed letter stays.
    EXPECT_TRUE(press(0x421, 54, Qt::ControlModifier, u"\x03"_s).isShortcut(u'c')) << "Russian С";
    EXPECT_EQ(press(0x421, 54, {}, u"с"_s).characters, u"с"_s);
    EXPECT_EQ(press(Qt::Key_Backtab, 23, Qt::ShiftModifier, {}).code, UIKey::Code::tab);
}
