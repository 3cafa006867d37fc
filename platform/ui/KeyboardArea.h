#pragma once

#include "platform/foundation/Object.h"

class UIResponder;
class UIView;
class UIWindow;

// The foot of the screen, where a phone has its keys. Here only the accessory view of the first responder stands there.
// Tells the program when text begins and ends to be edited.
class KeyboardArea {
public:
    explicit KeyboardArea(UIWindow& window);
    ~KeyboardArea();

    // Looks for the accessory view again.
    void reload();
    // What stands there now, in the window itself.
    Ref<UIView> view() const;

    // The way of the focus from one responder to the next. Only its end is told.
    class FocusChange {
    public:
        explicit FocusChange(KeyboardArea& area);
        ~FocusChange();
        FocusChange(const FocusChange&) = delete;
        FocusChange& operator=(const FocusChange&) = delete;

    private:
        KeyboardArea& area;
        const Ref<UIWindow> alive;
    };

private:
    class Dock;
    void show(const Ref<UIView>& view, UIResponder* owner);
    void hide();
    void tell();

    UIWindow& window;
    Ref<Dock> dock;
    // Of the text that is being edited.
    Weak<UIResponder> editor;
    bool isEditing = false;
    int changes = 0;
};
