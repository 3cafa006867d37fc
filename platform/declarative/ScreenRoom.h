#pragma once

#include "platform/declarative/Environment.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

// How much room the screen has around a view: a form has little, in the largest window.
struct ScreenRoom final : ObservableObject {
    Published<bool> isWide = false;
};
extern const EnvironmentKey<Ref<ScreenRoom>> screenRoom;

// While a body is built: whether its screen has room for things beside each other. The body runs again when that
// changes.
bool isScreenWide();
