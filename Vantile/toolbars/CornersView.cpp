#include "Vantile/toolbars/CornersView.h"

#include "PellamComponents/BigSlider.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/PanelSlider.h"

using namespace Qt::StringLiterals;

CornersView::CornersView()
    : radiusSlider(panelSlider(u"Roundness"_s, 0, 0.5, wholePercentText)) {
    radiusSlider->on(UIControlEvents::valueChanged, weakly(this, [](CornersView& self) {
                         if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::editing;
                         if (self.radiusChanged) self.radiusChanged(self.radiusSlider->value);
                     }));
    radiusSlider->on(UIControlEvents::editingDidEnd, weakly(this, [](CornersView& self) {
                         if (self.model()) self.model()->modelChangeState = EditorPreviewModelState::finished;
                     }));
    addSubview(radiusSlider);
}

void CornersView::setRadius(double radius) {
    radiusSlider->value = radius;
}

void CornersView::layoutSubviews() {
    constexpr double top = 44;
    placeInPanel(*radiusSlider, *this, top);
}
