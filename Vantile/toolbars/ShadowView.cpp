#include "Vantile/toolbars/ShadowView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "gradients/Palettes.h"

namespace {

constexpr double opacityTop = 32, radiusTop = 116, colorsTop = 216, mostRadius = 30;

} // namespace

ShadowView::ShadowView()
    : opacitySlider(panelSlider(QStringLiteral("Opacity"), 0, 1, percentText))
    , radiusSlider(panelSlider(QStringLiteral("Softness"), 0, mostRadius, integerText))
    , colorPicker(make<SmallColorPickerView>()) {
    for (const Ref<BigSlider>& slider : {opacitySlider, radiusSlider}) {
        slider->on(UIControlEvents::valueChanged, weakly(this, [](ShadowView& self) { self.moved(); }));
        slider->on(UIControlEvents::editingDidEnd, weakly(this, [](ShadowView& self) { self.released(); }));
        addSubview(slider);
    }
    colorPicker->delegate = this;
    colorPicker->setUseHorizontalDirection(true);
    colorPicker->setAvailableColors(outlineColors());
    colorPicker->setColorPickerAvailable(true);
    addSubview(colorPicker);
}

void ShadowView::show(const std::optional<UIColor>& shown, double opacity, double radius, bool isShadowOn) {
    color = shown;
    isOn = isShadowOn;
    opacitySlider->value = opacity;
    radiusSlider->value = radius;
    colorPicker->setCurrentColor(isOn && color ? std::optional(Gradient(*color)) : std::nullopt);
}

void ShadowView::layoutSubviews() {
    placeInPanel(*opacitySlider, *this, opacityTop);
    placeInPanel(*radiusSlider, *this, radiusTop);
    colorPicker->setFrame({0, colorsTop, bounds().width(), 48});
}

// Whoever moves a slider wants a shadow.
void ShadowView::moved() {
    if (model()) model()->modelChangeState = EditorPreviewModelState::editing;
    isOn = true;
    if (!color || color->alpha() == 0) {
        color = UIColor::black();
        colorPicker->setCurrentColor(Gradient(*color));
    }
    tell();
}

void ShadowView::released() {
    if (model()) model()->modelChangeState = EditorPreviewModelState::finished;
}

void ShadowView::colorChanged(const std::optional<Gradient>& chosen) {
    isOn = chosen.has_value();
    if (chosen) color = chosen->color;
    tell();
}

void ShadowView::tell() {
    if (shadowChanged) shadowChanged(color.value_or(UIColor::black()), opacitySlider->value, radiusSlider->value, isOn);
}
