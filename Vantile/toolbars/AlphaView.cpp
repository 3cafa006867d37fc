#include "Vantile/toolbars/AlphaView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/PanelSlider.h"

using namespace Qt::StringLiterals;

AlphaView::AlphaView()
    : alphaSlider(make<BigSlider>()) {
    alphaSlider->title = u"viewer.fonts_alpha"_s;
    alphaSlider->valueMultiplier = 100;
    alphaSlider->valueDescription = wholePercentText;
    alphaSlider->value = 1.0;
    alphaSlider->addTarget(this, &AlphaView::alphaValueChanged, UIControlEvents::valueChanged);
    alphaSlider->addTarget(this, &AlphaView::alphaValueFinished, UIControlEvents::editingDidEnd);
    addSubview(alphaSlider);
}

void AlphaView::layoutSubviews() {
    constexpr double margin = 16, top = 32;
    alphaSlider->setFrame({margin, top, bounds().width() - 2 * margin, alphaSlider->intrinsicContentSize().height});
}

void AlphaView::alphaValueChanged() {
    if (model()) model()->modelChangeState = EditorPreviewModelState::editing;
    if (alphaChanged) alphaChanged(alphaSlider->value);
}

void AlphaView::alphaValueFinished() {
    if (model()) model()->modelChangeState = EditorPreviewModelState::finished;
}
