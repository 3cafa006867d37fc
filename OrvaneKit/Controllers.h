#pragma once

#include "platform/foundation/Object.h"

class UINavigationController;
class UIViewController;

// Of the window that has the keys.
Ref<UIViewController> rootViewController();
// The screen that a person sees, from which another one can be presented: through stacks, tabs and whatever lies above.
// Without a beginning the search starts at the root of the window.
Ref<UIViewController> topController(const Ref<UIViewController>& from = nullptr);
// The one on top once all has closed that is closing now. Whoever has to wait before presenting something compares it
// with that of the beginning: where they differ, the person has gone on.
Ref<UIViewController> topControllerThatStays();

// The screen, or the stack that begins with it, lies above another one. A screen further up in a stack has a way back
// instead.
bool isModal(const UIViewController& controller);

// How far bars and the like reach into the window.
double safeAreaTop();
double safeAreaBottom();

Ref<UINavigationController> embeddedInNavigationController(const Ref<UIViewController>& controller);
// The line below the bar, which a bar has only if it is asked for.
void hideSeparator(UINavigationController& screens);
void restoreSeparator(UINavigationController& screens);

// The bar around the screen glides out of the window, and comes back.
void hideTabBar(const UIViewController& controller, double duration = 0.3);
void showTabBar(const UIViewController& controller, double duration = 0.3);
