#pragma once

#include "platform/foundation/Object.h"
#include "platform/ui/UITouch.h"

class UITextInput;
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

    // The nearest one along the chain.
    virtual Ref<UndoManager> undoManager() const;
};
