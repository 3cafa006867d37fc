#include "Vantile/toolbars/OutlineView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/PanelSlider.h"
#include "gradients/Palettes.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double sliderTop = 38, colorsTop = 140, widest = 0.2;

} // namespace

OutlineView::OutlineView()
    : outlineSlider(panelSlider(u"Width"_s, 0, widest, wholePercentText))
    , colorPicker(make<SmallColorPickerView>()) {
    outlineSlider->on(UIControlEvents::valueChanged, weakly(this, [](OutlineView& self) { self.moved(); }));
    outlineSlider->on(UIControlEvents::editingDidEnd, weakly(this, [](OutlineView& self) {
                          if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::finished;
                      }));
    addSubview(outlineSlider);
    colorPicker->delegate = this;
    colorPicker->setUseHorizontalDirection(true);
    colorPicker->setAvailableColors(outlineColors());
    colorPicker->setColorPickerAvailable(true);
    addSubview(colorPicker);
}

void OutlineView::show(const std::optional<UIColor>& color, double size) {
    isOn = color.has_value();
    outlineSlider->value = size;
    colorPicker->setCurrentColor(color ? std::optional(Gradient(*color)) : std::nullopt);
}

void OutlineView::layoutSubviews() {
    placeInPanel(*outlineSlider, *this, sliderTop);
    placeInPanel(*colorPicker, *this, colorsTop);
}

void OutlineView::moved() {
    if (model()) model()->modelChangeState = EditorPreviewModelState::editing;
    isOn = true;
    if (!colorPicker->currentColor()) colorPicker->setCurrentColor(Gradient(UIColor::white()));
    tell();
}

void OutlineView::colorChanged(const std::optional<Gradient>& color) {
    isOn = color.has_value();
    tell();
}

void OutlineView::tell() {
    const std::optional<Gradient>& color = colorPicker->currentColor();
    if (outlineChanged) outlineChanged(color ? color->color : UIColor::white(), outlineSlider->value, isOn);
}
