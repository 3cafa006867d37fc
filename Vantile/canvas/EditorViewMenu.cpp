#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

#include <algorithm>
#include <ranges>

using namespace Qt::StringLiterals;

namespace {

double areaOf(const UIView& view) {
    const CGRect seen = view.convertTo(nullptr, view.bounds());
    return seen.width() * seen.height();
}

// What was locked by its menu is looked for in a menu again.
Ref<UIContextMenuConfiguration> withUnlocking(const Ref<UIContextMenuConfiguration>& menu,
                                              const Ref<ItemAdditionalInfo>& settings) {
    return make<UIContextMenuConfiguration>([menu, settings] {
        UIMenuElements entries{
            make<UIMenu>(QString(), nullptr,
                         UIMenuElements{make<UIAction>(localized("menu.unlock_layer"), UIImage::system(u"lock"_s),
                                                       [settings] { settings->isLocked = false; })},
                         UIMenu::Display::inline_)};
        std::ranges::copy(menu->makeMenu()->children, std::back_inserter(entries));
        return make<UIMenu>(std::move(entries));
    });
}

} // namespace

Ref<PreviewRenderView> EditorView::selectedAt(CGPoint point, const PreviewView& hit) const {
    const auto selected = as<PreviewRenderView>(focusedPreview->preview);
    const bool isUnderPoint = selected && !selected->isHidden() && !selected->model->additionalInfo->isLocked &&
                              selected->pointInside(canvasView->convertTo(selected.get(), point));
    return isUnderPoint && areaOf(*selected) <= areaOf(hit) ? selected : nullptr;
}

// The background can be held even if it is locked.
Ref<PreviewRenderView> EditorView::hitForMenu(CGPoint point) {
    const auto element = hitPreview(previews, point, Reach::expanded);
    if (const auto selected = element ? selectedAt(point, *element) : nullptr) return selected;
    if (element || !backgroundAssetView) return element;
    return hitPreview({backgroundAssetView.get()}, point, Reach::expanded, true);
}

Ref<UIContextMenuConfiguration> EditorView::configurationForMenu(UIContextMenuInteraction&, CGPoint location) {
    const auto asked = delegate.lock();
    // Whoever moves an item by a few points, and slowly, does not hold it for its menu.
    const bool isMoved = manipulation && !isWheel;
    if (!asked || isMoved || focusedPreview->status & FocusInfoOptions::pinned) return nullptr;
    asked->menuWillOpen();
    const auto held = hitForMenu(location);
    menuItem = held;
    if (held && held != backgroundAssetView.get()) {
        // What is done next is about the same thing.
        if (focusedPreview->preview != held) focus(held, FocusInfoOptions::selected);
        return asked->elementMenu(held);
    }
    const auto menu = held ? asked->backgroundMenu() : asked->canvasMenu();
    const auto locked = lockedItemAt(location);
    return menu && locked ? withUnlocking(menu, locked->model->additionalInfo) : menu;
}

Ref<PreviewRenderView> EditorView::lockedItemAt(CGPoint point) const {
    for (const auto& view : previews.get() | std::views::reverse) {
        if (!view->isHidden() && view->window() && view->pointInside(canvasView->convertTo(view.get(), point)))
            return view->model->additionalInfo->isLocked ? view : nullptr;
    }
    return nullptr;
}

// The item as it looks at this moment, over everything else. The background would hide what lies on it.
Ref<UITargetedPreview> EditorView::previewForHighlightingMenu(UIContextMenuInteraction&, UIContextMenuConfiguration&) {
    const auto item = menuItem.lock();
    if (!item || !item->window() || item == backgroundAssetView.get()) return nullptr;
    const auto picture = pictureOf(*item, *this);
    return make<UITargetedPreview>(picture, this, picture->center());
}
