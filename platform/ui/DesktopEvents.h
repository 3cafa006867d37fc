#pragma once

#include "platform/ui/ButtonTip.h"
#include "platform/ui/DesktopInput.h"

#include <QPointF>
#include <QRect>

#include <functional>
#include <utility>

class QDropEvent;
class QEvent;
class QInputMethodEvent;
class QInputMethodQueryEvent;
class QKeyEvent;
class QMouseEvent;
class QNativeGestureEvent;
class QTouchEvent;
class QWheelEvent;

// The letter that stands on the key of a Latin keyboard.
QString latinLetter(const QKeyEvent& event);

// Reads the events of the desktop's window. Some desktops keep Alt + wheel for themselves, so Shift + wheel turns as
// well, wherever nothing scrolls.
class DesktopEvents {
public:
    // Where the screen stands, in pixels, and how many of them make a point of the desktop.
    struct Screen {
        QRect place;
        double ratio = 1;
    };

    explicit DesktopEvents(UIWindow& window);

    // Asked first: whether it has taken the key.
    std::function<bool(const QKeyEvent& key)> keyOfWindow;

    // False for events that mean nothing here.
    bool handle(QEvent& event, const Screen& screen);
    void visibilityChanged(bool isVisible);
    // Tells the input method when typing has begun, ended or gone elsewhere.
    void followTyping();
    // Whether the mouse stands on a text that can be edited.
    bool isOverText() const { return overText; }

private:
    CGPoint place(QPointF inWindow) const;
    CGRect inWindow(const CGRect& rect) const;
    double time(quint64 timestamp);

    bool mouse(const QMouseEvent& event);
    bool wheel(const QWheelEvent& event);
    bool gesture(const QNativeGestureEvent& event);
    bool touch(const QTouchEvent& event);
    bool key(const QKeyEvent& event);
    bool compose(const QInputMethodEvent& event);
    bool answer(QInputMethodQueryEvent& event) const;
    bool drop(QDropEvent& event);
    void showDropRing(bool isShown);

    UIWindow& window;
    DesktopInput input;
    ButtonTip tip;
    Screen screen;
    // From the clock of the events to ours.
    double clockOffset = std::numeric_limits<double>::infinity();
    double lastTime = 0;
    CGRect lastCaret = CGRect::null();
    // The last key that was let go, and when.
    std::pair<int, quint64> released;
    // The input method holds letters that are not certain.
    bool isComposing = false;
    bool overText = false;
};
