#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"

class BigSlider;

// How round the corners of an element are: up to half of its shorter side.
class CornersView final : public ToolbarView {
public:
    CornersView();

    std::function<void(double radius)> radiusChanged;
    void setRadius(double radius);
    double preferredHeight() const override { return 200; }
    void layoutSubviews() override;

private:
    const Ref<BigSlider> radiusSlider;
};
