#include "PellamFoundation/Rects.h"
#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/rendering/PreviewRenderView.h"

// The background can be held even if it is locked.
Ref<PreviewRenderView> EditorView::hitForMenu(CGPoint point) {
    const auto element = hitPreview(previews, point, Reach::expanded);
    if (element || !backgroundAssetView) return element;
    return hitPreview({backgroundAssetView.get()}, point, Reach::expanded, true);
}

Ref<UIContextMenuConfiguration> EditorView::configurationForMenu(UIContextMenuInteraction&, CGPoint location) {
    const auto asked = delegate.lock();
    if (!asked || focusedPreview->status & FocusInfoOptions::pinned) return nullptr;
    const auto held = hitForMenu(location);
    menuItem = held;
    if (!held) return asked->canvasMenu();
    return held == backgroundAssetView.get() ? asked->backgroundMenu() : asked->elementMenu(held);
}

// The item as it looks at this moment, over everything else.
Ref<UITargetedPreview> EditorView::previewForHighlightingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {
    const auto item = menuItem.lock();
    if (!item || !item->window()) return nullptr;
    CATransform3D place;
    for (const UIView* view = item.get(); view != canvasView->superview(); view = view->superview())
        place = place.concatenating(view->layer()->transform());
    place.m41 = place.m42 = 0;

    const CGRect box = convertFrom(item.get(), item->bounds());
    const auto container = make<UIView>(CGRect({}, box.size));
    const auto picture = item->snapshotView();
    picture->setTransform3D(place);
    picture->setCenter(::center(container->bounds()));
    container->addSubview(picture);
    return make<UITargetedPreview>(container, this, ::center(box));
}
