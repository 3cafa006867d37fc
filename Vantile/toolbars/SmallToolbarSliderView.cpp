#include "Vantile/toolbars/SmallToolbarSliderView.h"

#include "PellamComponents/SmallSlider.h"
#include "Vantile/document/ModelPlaceble.h"
#include "Vantile/toolbars/SmallToolbarCell.h"

SmallToolbarSliderView::SmallToolbarSliderView()
    : toolbarActionCell(make<SmallToolbarCell>())
    , sliderView(make<SmallSlider>()) {
    toolbarActionCell->setShowSeparator(false);
    sliderView->addTarget(this, &SmallToolbarSliderView::sliderValueChanged, UIControlEvents::valueChanged);
    sliderView->addTarget(this, &SmallToolbarSliderView::sliderValueFinished, UIControlEvents::editingDidEnd);
    addSubview(toolbarActionCell);
    addSubview(sliderView);
}

void SmallToolbarSliderView::follow(const Property<double>& value) {
    following = value.sink(weakly(this, [](SmallToolbarSliderView& self, double next) { self.show(next); }));
}

void SmallToolbarSliderView::show(double value) {
    if (value != sliderView->value) sliderView->value = value;
}

void SmallToolbarSliderView::layoutSubviews() {
    constexpr double margin = 8;
    const CGSize size = bounds().size;
    const double left = toolbarActionCell->action() ? SmallToolbarCell::side : 2 * margin;
    toolbarActionCell->setHidden(!toolbarActionCell->action());
    sliderView->setFrame({left, 2, size.width - left - margin, size.height - 4});
}

void SmallToolbarSliderView::sliderValueChanged() {
    if (model) model->modelChangeState = EditorPreviewModelState::editing;
    if (handler) handler(sliderView->value);
}

void SmallToolbarSliderView::sliderValueFinished() {
    if (model) model->modelChangeState = EditorPreviewModelState::finished;
}
