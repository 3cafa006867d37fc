#pragma once

#include "Vantile/items/TextBackgroundInfo.h"
#include "Vantile/toolbars/ColorPanel.h"

class BigSlider;

// The plate behind a text.
class TextBackgroundView final : public ColorPanel {
public:
    TextBackgroundView();

    std::function<void(const TextBackgroundInfo&)> textBackgroundChanged;
    // Tells nobody.
    void show(const TextBackgroundInfo& plate);

    void colorChanged(const std::optional<Gradient>&) override { tell(); }
    void layoutSubviews() override;

private:
    void moved();
    void tell();
    // Clear without a plate.
    Gradient color() const;

    const Ref<BigSlider> insetSlider, radiusSlider, opacitySlider;
    const Ref<SmallColorPickerView> colorPicker;
};
