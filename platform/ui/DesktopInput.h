#pragma once

#include "platform/ui/TouchDispatcher.h"

#include <memory>
#include <optional>

class CADisplayLink;
class UIScrollView;
class UIWindow;
struct UIKey;

enum class MouseButton { left, middle, right };

// What a person of a desktop does, as the app understands it: fingers.
//
//     left button               one finger
//     wheel                     drags the innermost scroll view that can move, or an enlarged picture, or goes through
//                               a row of choices
//     Ctrl + wheel              two fingers move apart or together
//     Alt + wheel               two fingers turn
//     middle button             two fingers move together
//     Shift with the last three a third finger
//     right button              opens the menu of what lies there
//     arrows, Page Up and Down,  the wheel in the middle of the foremost screen, unless somebody else wants the key
//     Home, End
//
// Places are in the points of the window, times those of the events.
class DesktopInput {
public:
    explicit DesktopInput(UIWindow& window);
    ~DesktopInput();
    DesktopInput(const DesktopInput&) = delete;
    DesktopInput& operator=(const DesktopInput&) = delete;

    void press(MouseButton button, CGPoint place, bool shift, double time);
    void move(CGPoint place, double time);
    void release(MouseButton button, CGPoint place, double time);

    // How far the contents should go on, in points. What a wheel does in coarse steps is spread over several pictures.
    void wheel(CGPoint place, CGPoint way, bool isCoarse, double time);
    // One notch of a wheel is a factor of 1.1 or an angle of 6 degrees, and is spread over several pictures, too.
    void pinch(CGPoint place, double factor, bool shift, double time);
    void turn(CGPoint place, double degrees, bool shift, double time);

    // The fingers on a touch screen.
    void touch(const std::vector<TouchStep>& steps, double time);

    void key(const UIKey& key);

private:
    // How far the fingers move apart, as a logarithm, and turn, in degrees.
    struct HandWay {
        double growth = 0;
        double turn = 0;
    };
    // Two or three fingers that a mouse stands for. They all belong to what is under the pointer.
    struct Hand {
        int firstFinger;
        CGPoint place;
        bool hasThird = false;
        double reach = 80;
        double angle = 0;
        HandWay stillToGo;

        std::vector<TouchStep> steps(UITouch::Phase phase) const;
    };

    void takeHand(int firstFinger, CGPoint place, bool shift, double time);
    void moveHand(double time);
    void changeHand(CGPoint place, HandWay way, bool shift, double time);
    void goOn(HandWay way, double time);
    void releaseHand(double time);
    void waitForEnd(double time, double pause, void (DesktopInput::*end)(double time), unsigned& count);
    // Whether a row of choices has taken the wheel.
    bool choose(CGPoint place, CGPoint way, bool isCoarse);
    void findScrollView(CGPoint place, CGPoint way);
    void roll(CGPoint way, double time);
    void endWheel(double time);
    void scrollByKey(const UIKey& key);

    UIWindow& window;
    bool isLeftDown = false;
    std::optional<Hand> hand;
    bool isHandHeld = false;
    unsigned handSteps = 0;
    Ref<CADisplayLink> changing;
    Weak<UIScrollView> scrolled;
    // The `WheelMovable`, where there is no scroll view.
    Weak<UIView> moved;
    // Up and down mean left and right there.
    bool isTurned = false;
    unsigned wheelSteps = 0;
    // Of a notch, between two entries of a row.
    double partOfNotch = 0;
    CGPoint stillToRoll;
    Ref<CADisplayLink> rolling;
    std::shared_ptr<DesktopInput*> self = std::make_shared<DesktopInput*>(this);
};
