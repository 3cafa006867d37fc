#pragma once

#include "Vantile/toolbars/SmallColorPickerView.h"
#include "Vantile/toolbars/base/ToolbarView.h"

class BigSlider;

// How dark, how soft and in which colour the shadow of an element is.
class ShadowView final : public ToolbarView, public ColorViewDelegate {
public:
    ShadowView();

    std::function<void(const UIColor& color, double opacity, double radius, bool isOn)> shadowChanged;
    void show(const std::optional<UIColor>& color, double opacity, double radius, bool isOn);

    void colorChanged(const std::optional<Gradient>& color) override;
    void colorPickerWillOpen() override { requestsFullScreen = true; }
    void colorPickerDidClose() override { requestsFullScreen = false; }
    void layoutSubviews() override;

private:
    void moved();
    void released();
    void tell();

    const Ref<BigSlider> opacitySlider, radiusSlider;
    const Ref<SmallColorPickerView> colorPicker;
    std::optional<UIColor> color;
    bool isOn = true;
};
