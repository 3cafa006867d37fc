#pragma once

#include "platform/foundation/Object.h"

#include <optional>

class UIColor;
class UIColorPickerViewControllerDelegate;

// Above whatever a person sees.
void presentSystemColorPicker(const std::optional<UIColor>& selectedColor,
                              const Weak<UIColorPickerViewControllerDelegate>& delegate);
