#include "Vantile/toolbars/ColorWheel.h"

#include "OrvaneKit/presentSystemColorPicker.h"

Ref<UIColorPickerViewController> ColorWheel::open(const std::optional<UIColor>& color,
                                                  std::function<void(const UIColor&)> chosen,
                                                  std::function<void()> closed) {
    return presentSystemColorPicker(color, make<ColorWheel>(std::move(chosen), std::move(closed)).get());
}

void ColorWheel::colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor& color,
                                                         bool continuously) {
    if (!continuously) chosen(color);
}

void ColorWheel::colorPickerViewControllerDidFinish(UIColorPickerViewController&) {
    const Ref<ColorWheel> alive = std::exchange(itself, nullptr);
    if (closed) closed();
}
