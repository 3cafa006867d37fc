#pragma once

#include "platform/foundation/Object.h"

#include <optional>

class QUrl;
class ToastView;
class UIColor;
class UIColorPickerViewControllerDelegate;

// The computer's own screens and messages, above whatever a person sees.

void presentShareSheet(const QUrl& file);
void presentSystemColorPicker(const std::optional<UIColor>& selectedColor,
                              const Weak<UIColorPickerViewControllerDelegate>& delegate);

// Leaves by itself, unless the time is 0.
Ref<ToastView> showToast(const QString& title, const QString& message, double seconds = 3);
