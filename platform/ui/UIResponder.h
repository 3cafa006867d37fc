#pragma once

#include "platform/foundation/Object.h"
#include "platform/ui/UITouch.h"

class QString;
class UITextInput;
class UIView;
class UIWindow;
class UndoManager;
struct UIKey;

// Whatever takes input. What it leaves alone goes on to the next responder: from a view to its controller or the view
// that holds it, up to the window.
class UIResponder : public Object {
public:
    virtual UIResponder* nextResponder() const { return nullptr; }
    // The window at the end of the chain.
    virtual UIWindow* window() const;

    virtual void touchesBegan(const UITouches& touches, const UIEvent& event);
    virtual void touchesMoved(const UITouches& touches, const UIEvent& event);
    virtual void touchesEnded(const UITouches& touches, const UIEvent& event);
    virtual void touchesCancelled(const UITouches& touches, const UIEvent& event);

    // Keys begin at the first responder, of which a window has one. False when nobody took the key.
    virtual bool keyPressed(const UIKey& key);
    // Typed text goes here while this is the first responder.
    virtual UITextInput* textInput() { return nullptr; }

    virtual bool canBecomeFirstResponder() const { return false; }
    virtual bool canResignFirstResponder() const { return true; }
    virtual bool becomeFirstResponder();
    virtual bool resignFirstResponder();
    bool isFirstResponder() const;

    // Stands at the foot of the screen while this, or something from which the chain leads here, is first responder.
    // Within it the chain goes on to its owner.
    virtual Ref<UIView> inputAccessoryView() { return nullptr; }
    // Asks for it again.
    void reloadInputViews();
    // Posted when a text begins to be edited, with the room that the accessory view takes from the screen, and when
    // none is edited any more.
    static const QString keyboardWillShowNotification;
    static const QString keyboardWillHideNotification;
    static const QString keyboardFrameEndUserInfoKey;

    // The nearest one along the chain.
    virtual Ref<UndoManager> undoManager() const;

protected:
    virtual void didBecomeFirstResponder() {}
    virtual void didResignFirstResponder() {}
};
