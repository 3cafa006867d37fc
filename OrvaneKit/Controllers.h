#pragma once

#include "platform/foundation/Object.h"

class UIViewController;

// The screen that a person sees, from which another one can be presented: through stacks, tabs and whatever lies above.
// Without a beginning the search starts at the root of the window.
Ref<UIViewController> topController(const Ref<UIViewController>& from = nullptr);

// The screen, or the stack that begins with it, lies above another one. A screen further up in a stack has a way back
// instead.
bool isModal(const UIViewController& controller);
