#pragma once

#include "Vantile/items/TextCase.h"
#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/graphics/TextAttributes.h"

class AlignmentView;
class BigSlider;
class UIButton;

// How a text is set: side, case, spacing and size.
class FontSettingsView final : public ToolbarView {
public:
    FontSettingsView();

    const Ref<AlignmentView> alignmentView;
    const Ref<BigSlider> letterSpacingSlider, lineSpacingSlider;
    std::function<void(double)> letterSpacingChanged, lineSpacingChanged;
    std::function<void(bool isAutomatic, double size)> fontSizeChanged;

    // Follows the size of the text from now on.
    void bind(const Published<double>& fontSize, const Published<bool>& automaticFontSize);

    void layoutSubviews() override;

private:
    void prepare(BigSlider& slider, const std::function<void()>& tell);

    const Ref<BigSlider> fontSizeSlider;
    // The text is as large as its element allows.
    const Ref<UIButton> automaticButton;
    Tokens subscriptions;
};
