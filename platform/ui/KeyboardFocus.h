#pragma once

class UIView;
class UIResponder;
class UIWindow;

// The way of the Tab key: through everything that takes keys on the foremost screen, in the order of reading.
bool moveKeyboardFocus(UIWindow& window, bool isBackwards);

// Whether the focus came to the view that way.
bool hasKeyboardFocus(const UIView& view);

// What a finger has just used hears the keys that follow, unless they go somewhere else already.
void followWithKeys(UIResponder& used);

// A finger takes the place of the keys. Text goes on being edited.
void endKeyboardFocus(UIWindow& window);
