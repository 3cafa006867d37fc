#include "Vantile/toolbars/TextBackgroundView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "gradients/Palettes.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double top = 28, step = 78, colorsTop = 266;

} // namespace

TextBackgroundView::TextBackgroundView()
    : insetSlider(panelSlider(u"Tightness"_s, -1, 1, wholePercentText))
    , radiusSlider(panelSlider(u"Roundness"_s, 0, 1, wholePercentText))
    , opacitySlider(panelSlider(u"Opacity"_s, 0, 1, wholePercentText))
    , colorPicker(make<SmallColorPickerView>()) {
    for (const Ref<BigSlider>& slider : {insetSlider, radiusSlider, opacitySlider}) {
        slider->on(UIControlEvents::valueChanged, weakly(this, [](TextBackgroundView& self) { self.moved(); }));
        slider->on(UIControlEvents::editingDidEnd, weakly(this, [](TextBackgroundView& self) {
                       if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::finished;
                   }));
        addSubview(slider);
    }
    opacitySlider->value = 1.0;
    colorPicker->delegate = this;
    colorPicker->setUseHorizontalDirection(true);
    colorPicker->setAvailableColors(plainColors());
    colorPicker->setColorPickerAvailable(true);
    addSubview(colorPicker);
}

void TextBackgroundView::show(const TextBackgroundInfo& plate) {
    insetSlider->value = plate.inset;
    radiusSlider->value = plate.radius;
    if (plate.color.isClear()) return colorPicker->setCurrentColor(std::nullopt);
    opacitySlider->value = plate.color.color.alpha();
    Gradient opaque = plate.color;
    opaque.color = opaque.color.withAlphaComponent(1);
    colorPicker->setCurrentColor(opaque);
}

Gradient TextBackgroundView::color() const {
    std::optional<Gradient> chosen = colorPicker->currentColor();
    if (!chosen || chosen->isClear()) return Gradient(UIColor::clear());
    chosen->color = chosen->color.withAlphaComponent(opacitySlider->value);
    return *chosen;
}

// Whoever moves a slider wants a plate.
void TextBackgroundView::moved() {
    if (model()) model()->modelChangeState = EditorPreviewModelState::editing;
    if (!colorPicker->currentColor()) colorPicker->setCurrentColor(Gradient(UIColor::black()));
    tell();
}

void TextBackgroundView::tell() {
    if (textBackgroundChanged) textBackgroundChanged({color(), insetSlider->value, radiusSlider->value});
}

void TextBackgroundView::layoutSubviews() {
    double y = top;
    for (const Ref<BigSlider>& slider : {insetSlider, radiusSlider, opacitySlider}) {
        placeInPanel(*slider, *this, y);
        y += step;
    }
    placeInPanel(*colorPicker, *this, colorsTop);
}
