#pragma once

#include "platform/foundation/Object.h"
#include "platform/ui/UIColorPickerViewController.h"

// Opens the system's colour picker over what a person sees, and lives as long as that is open.
class ColorWheel final : public Object, public UIColorPickerViewControllerDelegate {
public:
    // `chosen` hears of colours that a person has settled on, `closed` when the picker has gone.
    static Ref<UIColorPickerViewController> open(const std::optional<UIColor>& color,
                                                 std::function<void(const UIColor&)> chosen,
                                                 std::function<void()> closed = {});

    ColorWheel(std::function<void(const UIColor&)> chosen, std::function<void()> closed)
        : chosen(std::move(chosen))
        , closed(std::move(closed))
        , itself(this) {}

    void colorPickerViewControllerDidSelectColor(UIColorPickerViewController&, const UIColor& color,
                                                 bool continuously) override;
    void colorPickerViewControllerDidFinish(UIColorPickerViewController&) override;

private:
    const std::function<void(const UIColor&)> chosen;
    const std::function<void()> closed;
    Ref<ColorWheel> itself;
};
