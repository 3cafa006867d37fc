#pragma once

#include "platform/ui/DesktopInput.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIWindow.h"
#include "tests/support/TestClock.h"

#include <QImage>

#include <stdexcept>

// A person at the screen. It sees what is shown, does what mouse, fingers and keys can do, and lets time go by.
//
//     ScreenDriver screen;
//     screen.window().setRootViewController(make<ProjectsController>());
//     screen.tap("New project");
//     screen.drag("Wind", {0, 120});
//     EXPECT_TRUE(screen.shows("Saved"));
//     screen.save("projects");
//
// What cannot be done, because a thing is missing or covered, throws and fails the test with what was there instead.
class ScreenDriver {
public:
    // A point of the screen, or the middle of what bears a text or accessibility name.
    class Place {
    public:
        Place(double x, double y)
            : point{x, y} {}
        Place(CGPoint point)
            : point(point) {}
        Place(const char* text)
            : text(QString::fromUtf8(text)) {}
        Place(const QString& text)
            : text(text) {}
        Place(const Ref<UIView>& view)
            : view(view) {}

    private:
        friend class ScreenDriver;
        CGPoint point;
        QString text;
        Ref<UIView> view;
    };

    explicit ScreenDriver(CGSize size = {390, 844});
    ~ScreenDriver();

    // As when the window's edge is dragged.
    void resize(CGSize size);

    UIWindow& window() { return *screen; }

    // Time goes by, picture by picture. Everything below takes the time that a person takes, who then watches until the
    // screen has come to rest. Single steps of a finger go on at once.
    void wait(double seconds);
    // Time goes by until the condition holds, also for what threads, servers and other programs do meanwhile. False if
    // it never does.
    bool until(const std::function<bool()>& condition, double patience = 60);
    TestClock& clock() { return time; }

    // The foremost view in sight with this text or name.
    Ref<UIView> find(const QString& text);
    bool shows(const QString& text);
    // Where a finger would touch it.
    CGPoint placeOf(const Place& place) { return pointOf(place); }
    // All texts in sight, from top to bottom, a line each.
    QString text();

    void tap(const Place& place);
    void doubleTap(const Place& place);
    void hold(const Place& place, double seconds);
    // Goes by `way` and rests before it lets go.
    void drag(const Place& from, CGPoint way, double seconds = 0.3);
    // Lets go while it moves.
    void fling(const Place& from, CGPoint way, double seconds = 0.1);
    // One finger in single steps.
    void touchDown(const Place& place);
    void moveTo(CGPoint place);
    void touchUp();

    void wheel(const Place& place, CGPoint way);
    // Notches of the wheel with Ctrl and with Alt; Shift moves the whole canvas.
    void pinch(const Place& place, int notches, bool shift = false);
    void turn(const Place& place, int notches, bool shift = false);
    void dragWithMiddleButton(const Place& from, CGPoint way, bool shift = false);
    void openMenu(const Place& place);

    void type(const QString& text);
    void press(UIKey::Code code, bool shift = false, bool control = false);
    // Ctrl and a letter.
    void shortcut(char letter, bool shift = false);
    void dropFiles(const QStringList& paths);

    QImage picture(double scale = 2);
    // Writes the picture to build/pictures, to be looked at.
    void save(const char* name, double scale = 2);

private:
    CGPoint pointOf(const Place& place);
    CGPoint pointInSight(const Place& place);
    void click(const Place& place);
    void rest();
    void move(CGPoint from, CGPoint way, double seconds);
    double now() const { return time.mediaTime(); }

    TestClock time;
    Ref<UIWindow> screen;
    std::unique_ptr<DesktopInput> input;
    CGPoint finger;
};
