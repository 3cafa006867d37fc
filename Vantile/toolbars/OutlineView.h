#pragma once

#include "Vantile/toolbars/ColorPanel.h"

class BigSlider;

// A line around what an element shows.
class OutlineView final : public ColorPanel {
public:
    OutlineView();

    std::function<void(const UIColor& color, double size, bool isOn)> outlineChanged;
    void show(const std::optional<UIColor>& color, double size);
    double preferredHeight() const override { return 280; }

    void colorChanged(const std::optional<Gradient>& color) override;
    void layoutSubviews() override;

private:
    void moved();
    void tell();

    const Ref<BigSlider> outlineSlider;
    const Ref<SmallColorPickerView> colorPicker;
    bool isOn = true;
};
