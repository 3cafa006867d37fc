#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"

class BigSlider;

// How opaque an element is.
class AlphaView final : public ToolbarView {
public:
    AlphaView();

    const Ref<BigSlider> alphaSlider;
    // Hears each value.
    std::function<void(double)> alphaChanged;

    double preferredHeight() const override { return 200; }
    void layoutSubviews() override;

private:
    void alphaValueChanged();
    void alphaValueFinished();
};
