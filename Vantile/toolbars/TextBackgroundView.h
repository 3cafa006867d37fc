#pragma once

#include "Vantile/items/TextBackgroundInfo.h"
#include "Vantile/toolbars/SmallColorPickerView.h"
#include "Vantile/toolbars/base/ToolbarView.h"

class BigSlider;

// The plate behind a text.
class TextBackgroundView final : public ToolbarView, public ColorViewDelegate {
public:
    TextBackgroundView();

    std::function<void(const TextBackgroundInfo&)> textBackgroundChanged;
    // Tells nobody.
    void show(const TextBackgroundInfo& plate);

    void colorChanged(const std::optional<Gradient>&) override { tell(); }
    void colorPickerWillOpen() override { requestsFullScreen = true; }
    void colorPickerDidClose() override { requestsFullScreen = false; }
    void layoutSubviews() override;

private:
    void moved();
    void tell();
    // Clear without a plate.
    Gradient color() const;

    const Ref<BigSlider> insetSlider, radiusSlider, opacitySlider;
    const Ref<SmallColorPickerView> colorPicker;
};
