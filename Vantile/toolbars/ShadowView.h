#pragma once

#include "Vantile/toolbars/ColorPanel.h"
#include "platform/foundation/Token.h"

class BigSlider;
class DirectionDial;
class UIButton;
class UIScrollView;

// How dark, how soft and in which colour the shadow of an element is; and, further down, where it falls.
class ShadowView final : public ColorPanel {
public:
    ShadowView();

    std::function<void(const UIColor& color, double opacity, double radius, bool isOn)> shadowChanged;
    void show(const std::optional<UIColor>& color, double opacity, double radius, bool isOn);
    void showNone();
    std::function<void(CGSize)> directionChanged;
    void setDirection(CGSize offset);
    // A drag on the page moves the shadow, too.
    Token direction, end;

    void colorChanged(const std::optional<Gradient>& color) override;
    void layoutSubviews() override;

private:
    void layOutWhole();
    void moved();
    void released();
    void tell();

    const Ref<UIScrollView> scrollView;
    const Ref<UIButton> directionButton, backButton;
    const Ref<DirectionDial> dial;
    const Ref<BigSlider> opacitySlider, radiusSlider;
    const Ref<SmallColorPickerView> colorPicker;
    std::optional<UIColor> color;
    bool isOn = true;
};
