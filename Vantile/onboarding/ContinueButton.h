#pragma once

#include "platform/foundation/Object.h"

class BigAreaButton;
class UIView;

// The outlined button at the foot of the classic pages.
Ref<BigAreaButton> addContinueButton(UIView& page);
