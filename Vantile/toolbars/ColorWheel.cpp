#include "Vantile/toolbars/ColorWheel.h"

#include "platform/ui/UIWindow.h"

void ColorWheel::open(const UIView& from, const std::optional<UIColor>& color,
                      std::function<void(const UIColor&)> chosen, std::function<void()> closed) {
    if (!from.window() || !from.window()->rootViewController()) return;
    const auto picker = make<UIColorPickerViewController>();
    if (color) picker->setSelectedColor(*color);
    picker->delegate = make<ColorWheel>(std::move(chosen), std::move(closed)).get();
    from.window()->rootViewController()->present(picker, true);
}

void ColorWheel::colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor& color,
                                                         bool continuously) {
    if (!continuously) chosen(color);
}

void ColorWheel::colorPickerViewControllerDidFinish(UIColorPickerViewController&) {
    const Ref<ColorWheel> alive = std::exchange(itself, nullptr);
    if (closed) closed();
}
