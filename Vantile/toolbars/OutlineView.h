#pragma once

#include "Vantile/toolbars/SmallColorPickerView.h"
#include "Vantile/toolbars/base/ToolbarView.h"

class BigSlider;

// A line around what an element shows.
class OutlineView final : public ToolbarView, public ColorViewDelegate {
public:
    OutlineView();

    std::function<void(const UIColor& color, double size, bool isOn)> outlineChanged;
    void show(const std::optional<UIColor>& color, double size);
    double preferredHeight() const override { return 280; }

    void colorChanged(const std::optional<Gradient>& color) override;
    void colorPickerWillOpen() override { requestsFullScreen = true; }
    void colorPickerDidClose() override { requestsFullScreen = false; }
    void layoutSubviews() override;

private:
    void moved();
    void tell();

    const Ref<BigSlider> outlineSlider;
    const Ref<SmallColorPickerView> colorPicker;
    bool isOn = true;
};
