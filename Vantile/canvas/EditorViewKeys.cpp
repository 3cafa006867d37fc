#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/canvas/PreviewGroupView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/ui/UIKey.h"

#include <algorithm>

bool EditorView::chooseByKey(const UIKey& key) {
    using enum UIKey::Code;
    if (!canvasView->isFirstResponder() || key.control || key.alt) return false;
    const Ref<PreviewView> now = focusedPreview->preview;
    if (key.code == enter) return now && std::exchange(isChoosingByKeys, false);
    const bool isOn = key.code == right || key.code == down;
    if ((!isOn && key.code != left && key.code != up) || (now && !isChoosingByKeys)) return false;
    ItemViews items;
    std::ranges::copy_if(previews.get(), std::back_inserter(items), [](const auto& item) {
        return !item->isHidden() && item->window() && !item->model->additionalInfo->isLocked;
    });
    if (items.empty()) return false;
    const auto count = items.size();
    const auto place = std::size_t(std::ranges::find(items, now) - items.begin());
    const std::size_t next = place == count ? (isOn ? 0 : count - 1) : (place + (isOn ? 1 : count - 1)) % count;
    focus(items[next], FocusInfoOptions::selected);
    isChoosingByKeys = true;
    return true;
}

bool EditorView::handleKey(const UIKey& key) {
    using enum UIKey::Code;
    if (overviewMode() == OverviewMode::off && chooseByKey(key)) return true;
    const auto& [status, preview, template_] = focusedPreview.get();
    const Ref<PreviewView> item = preview;
    if (!item || template_ || status & FocusInfoOptions::inGesture || overviewMode() != OverviewMode::off ||
        key.control || key.alt)
        return false;
    const auto change = [&](const auto& work) {
        if (mayChange(*item)) work();
        return true;
    };
    const auto nudgeBy = [&](CGPoint way) { return change([&] { nudge(item, way * (key.shift ? 10 : 1)); }); };
    switch (key.code) {
    case left:
        return nudgeBy({-1, 0});
    case right:
        return nudgeBy({1, 0});
    case up:
        return nudgeBy({0, -1});
    case down:
        return nudgeBy({0, 1});
    case backspace:
    case deleteForward:
        return change([&] { remove(*item); });
    case enter:
        return change([&] {
            if (const auto told = updateDelegate.lock()) told->showEditToolbar(item);
        });
    case menu:
        return canvasView->openMenu(item->convertTo(canvasView.get(), {item->bounds().midX(), item->bounds().midY()}));
    case escape:
        clearFocus();
        return true;
    default:
        return false;
    }
}

void EditorView::nudge(const Ref<PreviewView>& item, CGPoint way) {
    const Ref<PreviewView> target = movedWith(item);
    const auto folder = as<PreviewGroupView>(target);
    const auto group = folder && folder != item ? folder->group : page()->groupWith(item->placebleModel->id);
    if (!group) return;
    const UIView& around = *target->superview();
    group->modelChangeState = EditorPreviewModelState::editing;
    move(*target, around.convertFrom(canvasView.get(), way) - around.convertFrom(canvasView.get(), CGPoint()));
    group->modelChangeState = EditorPreviewModelState::finished;
}
