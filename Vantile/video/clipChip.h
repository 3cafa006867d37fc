#pragma once

#include "platform/foundation/Object.h"

class UIButton;
enum class ClipTransitionType;

// The round button between two clips. It shows how the one gives way to the other.
Ref<UIButton> clipChip(ClipTransitionType transition);
