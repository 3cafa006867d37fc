#include "Vantile/toolbars/base/ToolbarView.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/toolbars/base/ToolbarHeaderView.h"

void ToolbarView::setModel(const Ref<EditorPreviewModel>& next) {
    element = next;
}

void ToolbarView::setHeaderView(const Ref<ToolbarHeaderView>& next) {
    header = next;
}
