#include "Vantile/video/ComponentsView.h"

#include "Vantile/video/AVAssetTimeSelector.h"

ComponentsView::ComponentsView(const CGRect& frame)
    : UIScrollView(frame) {}

void ComponentsView::setDataSource(const Weak<ComponentsViewDataSource>& source) {
    dataSource = source;
}

void ComponentsView::setOffset(double) {}
void ComponentsView::updateTimeScale() {}
void ComponentsView::layoutComponents() {}
void ComponentsView::updateColors() {}
