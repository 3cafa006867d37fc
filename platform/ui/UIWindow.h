#pragma once

#include "platform/ui/TouchDispatcher.h"
#include "platform/ui/UIView.h"

class KeyboardArea;
class UIViewController;

// All that is on the screen. The root controller's view fills it; views that are added beside it float above.
class UIWindow : public UIView {
public:
    UIWindow();
    ~UIWindow() override;

    // The one that takes input.
    static Ref<UIWindow> key();

    const Ref<UIViewController>& rootViewController() const { return root; }
    // The screen that was presented last, or else the root.
    Ref<UIViewController> foremostScreen() const;
    // Of a stack, the one that is seen.
    Ref<UIViewController> foremostPage() const;
    void setRootViewController(const Ref<UIViewController>& controller);
    // Asks all screens, the foremost first.
    bool programMayEnd() const;

    Ref<UIResponder> firstResponder() const { return first.lock(); }
    // Takes the focus from whatever has it, here or within a view.
    void endEditing() { endEditing(*this); }
    void endEditing(const UIView& within);
    KeyboardArea& keyboardArea() { return *keyboard; }

    // Input, from the desktop and from tests. Each call is one turn of the main loop.
    void sendTouches(const std::vector<TouchStep>& steps, double time);
    // To the first responder and up from there; to the foremost screen if there is none, or if that covers it. Letters
    // go into the text that is being edited. Escape is about what is being dragged first: see `cancelTouches`.
    bool sendKey(const UIKey& key);
    // Tab moves the focus.
    bool keyPressed(const UIKey& key) override;
    // Where typed text goes.
    UITextInput* textInput() override;
    // An open menu takes all keys and leaves the focus where it is.
    void catchKeys(UIResponder* menu) { keyCatcher = Weak<UIResponder>(menu); }
    // The right button: opens the menu of the innermost view that has one.
    bool openMenuAt(CGPoint place);
    // Where the person has pressed last.
    CGPoint lastPress() const { return pressed; }
    // Takes the fingers that are down from everybody, as when a menu opens. What they carry goes back.
    void cancelTouches();
    // Whether a finger is down that has come from elsewhere.
    bool isDragging() const;

private:
    friend class UIResponder;
    friend class UIView;
    void setFirstResponder(UIResponder* responder) { first = Weak<UIResponder>(responder); }
    void scheduleLayout();
    Ref<UIResponder> keyTarget() const;
    bool keepForNextScreen(const UIKey& key);

    Ref<UIViewController> root;
    Weak<UIResponder> first;
    Weak<UIResponder> keyCatcher;
    // What had the focus when the latest key was pressed, which may still be held.
    Weak<UIResponder> keyedIn;
    std::vector<UIKey> keysAhead;
    const std::unique_ptr<KeyboardArea> keyboard;
    TouchDispatcher dispatcher{*this};
    CGPoint pressed;
    bool isLayoutScheduled = false;
};
