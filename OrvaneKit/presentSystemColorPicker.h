#pragma once

#include "platform/foundation/Object.h"

#include <optional>

class UIColor;
class UIColorPickerViewController;
class UIColorPickerViewControllerDelegate;

// As long as nobody drags it up.
inline constexpr double systemColorPickerHeight = 420;

// Above whatever a person sees.
Ref<UIColorPickerViewController> presentSystemColorPicker(const std::optional<UIColor>& selectedColor,
                                                          const Weak<UIColorPickerViewControllerDelegate>& delegate);
