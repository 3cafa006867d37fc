#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/CanvasView.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "platform/ui/UIKey.h"

bool EditorView::handleKey(const UIKey& key) {
    using enum UIKey::Code;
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
    const auto group = page()->groupWith(item->placebleModel->id);
    if (!group) return;
    const Ref<PreviewView> target = movedWith(item);
    const UIView& around = *target->superview();
    group->modelChangeState = EditorPreviewModelState::editing;
    move(*target, around.convertFrom(canvasView.get(), way) - around.convertFrom(canvasView.get(), CGPoint()));
    group->modelChangeState = EditorPreviewModelState::finished;
}
