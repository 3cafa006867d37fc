#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"

class UIButton;
class UILabel;
class VerticalSliderView;

// How large a text is, or that it grows to fill its place. Stands beside the page while the text is typed.
class FontSizeView final : public ToolbarView {
public:
    explicit FontSizeView(const CGRect& frame = {});

    // While a hand is at it.
    Published<bool> sidebarIsActive = false;
    void bind(const Publisher<double>& fontSize, const Publisher<bool>& automatic);
    std::function<void(double size, bool automatic)> fontSizeChanged;

    void layoutSubviews() override;

private:
    const Ref<VerticalSliderView> fontSizeSlider;
    const Ref<UIButton> automaticButton;
    const Ref<UILabel> sizeLabel;
    Tokens subscriptions;
};
