/*
 * Draws one rounded bar that takes keys only while it is selected and its ends may move.
 */
#include "Vantile/video/ComponentView.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"

ComponentView::ComponentView(const Ref<EditorPreviewModel>& model)
    : model(model)
    , body(make<UIView>()) {
    takesKeys = false;
    body->setClipsToBounds(true);
    // Both move together when the bar is laid out anew.
    body->setAutoresizingMask(UIViewAutoresizing::flexibleWidth);
    body->layer()->setBorderColor(UIColor::white());
    addSubview(body);
}

void ComponentView::setSelected(bool isSelected) {
    selected = isSelected;
    takesKeys = isSelected && isResizable();
    body->layer()->setBorderWidth(isSelected ? 2 : 0);
    setNeedsLayout();
}

bool ComponentView::isResizable() const {
    // The element is held weakly; a bar that has lost it counts as not resizable.
    const auto element = model.lock();
    return element && !element->additionalInfo->subtitles.get();
}

void ComponentView::layoutSubviews() {
    const CGSize size = bounds().size;
    // An unselected bar leaves its lowest point free as the line to the next row; a selected one
    // fills it.
    const double line = selected ? 0 : 1;
    body->setFrame({0, 0, size.width, size.height - line});
    body->layer()->setCornerRadius(size.height / 6);
}
