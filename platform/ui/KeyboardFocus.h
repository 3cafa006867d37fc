#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class UIView;
class UIResponder;
class UIWindow;
struct CGPoint;
struct UIKey;

// The way of the Tab key: through everything that takes keys on the foremost screen, in the order of reading.
bool moveKeyboardFocus(UIWindow& window, bool isBackwards);

// From a control or a list to the next of its kind in that direction, as in a grid of colours. False if there is none.
bool moveAmongAlike(const UIView& from, CGPoint way);

// Up and down that mean nothing where the keys are lead to what stands there in the same panel.
bool moveUpOrDown(const UIView& panel, const UIKey& key);

// From a field to what stands below it in the same part of the screen, such as what was found. False if there is
// nothing.
bool moveBelow(UIView& from);

// Call before a key does its work. What Return or Space opens beside the rest is what the next Tab enters.
// Whoever takes back or saves what has just been opened, by a shortcut, still goes there next, and so does who moves
// something by arrows first, or types too early.
void expectOpening(UIWindow& window, bool mayOpen, bool keepsEntry);

// A person has just asked for that part, or a screen that has come is about it. The next Tab enters it, or an arrow
// that means nothing else.
void expectEntry(const UIView& part);
bool enterExpected(UIWindow& window);

// Whether the focus came to the view that way.
bool hasKeyboardFocus(const UIView& view);

// What a finger has just used hears the keys that follow, unless they go somewhere else already.
void followWithKeys(UIResponder& used);

// A question has come. Whoever uses the Tab key is on that answer. Text behind it goes on being edited.
void goOnWithKeys(const Ref<UIView>& answer);

// A finger takes the place of the keys. Text goes on being edited.
void endKeyboardFocus(UIWindow& window);

// Where the keys are now, for when another screen covers that.
Weak<UIView> placeOfKeys(const UIWindow& window);

// The other screen has gone. Whoever has used a finger meanwhile is somewhere else.
void returnKeysTo(const Weak<UIView>& place);

// For a part that is made anew, such as a panel after an undo: what this returns gives the keys to what is of the same
// kind and stands in the same place then.
std::function<void()> keptPlaceOfKeys(const UIView& part);
