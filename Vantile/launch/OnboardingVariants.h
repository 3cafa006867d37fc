#pragma once

#include "platform/foundation/Object.h"

class QString;
class UIViewController;

bool isKnownOnboarding(const QString& variant);
// The first page of the way with that name. A name that nobody knows stands for the classic one.
Ref<UIViewController> makeOnboarding(const QString& variant);
