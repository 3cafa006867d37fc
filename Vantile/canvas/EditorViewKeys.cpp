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
    const double step = key.shift ? 10 : 1;
    switch (key.code) {
    case left:
        nudge(item, {-step, 0});
        break;
    case right:
        nudge(item, {step, 0});
        break;
    case up:
        nudge(item, {0, -step});
        break;
    case down:
        nudge(item, {0, step});
        break;
    case backspace:
    case deleteForward:
        remove(*item);
        break;
    case enter:
        if (const auto told = updateDelegate.lock()) told->showEditToolbar(item);
        break;
    case escape:
        clearFocus();
        break;
    default:
        return false;
    }
    return true;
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
