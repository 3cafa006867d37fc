#include "Vantile/toolbars/PanelSlider.h"

#include "PellamComponents/BigSlider.h"

namespace {

constexpr double margin = 16;

} // namespace

QString integerText(double value) {
    return QString::number(int(value));
}

Ref<BigSlider> panelSlider(const QString& title, double from, double to, const std::function<QString(double)>& text) {
    const auto slider = make<BigSlider>();
    slider->title = title;
    slider->minValue = from;
    slider->maxValue = to;
    slider->valueMultiplier = to <= 1 ? 100 : 1;
    slider->valueDescription = text;
    return slider;
}

void placeInPanel(BigSlider& slider, const UIView& panel, double top) {
    slider.setFrame({margin, top, panel.bounds().width() - 2 * margin, slider.intrinsicContentSize().height});
}
