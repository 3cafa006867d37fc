#pragma once

#include "platform/foundation/Object.h"

class QString;
class UIViewController;

// Whether the way with that name can be shown at once. The classic one follows the greeting, and so does an unknown
// name.
bool beginsWithoutGreeting(const QString& variant);
// The first page of the way with that name. A name that nobody knows stands for the classic one.
Ref<UIViewController> makeOnboarding(const QString& variant);
