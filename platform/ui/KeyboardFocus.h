#pragma once

class UIView;
class UIWindow;

// The way of the Tab key: through everything that takes keys on the foremost screen, in the order of reading.
bool moveKeyboardFocus(UIWindow& window, bool isBackwards);

// Whether the focus came to the view that way.
bool hasKeyboardFocus(const UIView& view);

// A finger takes the place of the keys. Text goes on being edited.
void endKeyboardFocus(UIWindow& window);
