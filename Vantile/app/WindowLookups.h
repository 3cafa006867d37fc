#pragma once

#include "platform/foundation/Object.h"

class UIViewController;

// The screen that was presented last, or the window's root. It does not look into stacks and tabs. Nothing without a
// window.
Ref<UIViewController> topPresentedViewController();
