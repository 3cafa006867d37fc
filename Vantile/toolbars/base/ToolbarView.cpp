/*
 * Keeps the element and header for a panel; an override must call these for `model()` and
 * `headerView()` to follow.
 */
#include "Vantile/toolbars/base/ToolbarView.h"

#include "Vantile/document/ModelPlaceble.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"

void ToolbarView::setModel(const Ref<ModelPlaceble>& next) {
    element = next;
}

void ToolbarView::setHeaderView(const Ref<ToolbarHeaderView>& next) {
    header = next;
}
