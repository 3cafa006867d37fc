#pragma once

#include "platform/foundation/Object.h"

class UIButton;
enum class ClipTransitionType;

// The round button between two clips. It shows how the one gives way to the other.
Ref<UIButton> clipChip(ClipTransitionType transition);
// The one whose transition is being chosen has a ring.
void markChip(UIButton& chip, bool isMarked);
