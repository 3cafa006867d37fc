#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/video/TextComponentView.h"
#include "platform/ui/UIFeedbackGenerator.h"

#include <algorithm>

const Published<std::vector<Ref<EditorPreviewModel>>>& EditorView::previewModelsPublisher() const {
    return page()->previewModels;
}

const Published<Ref<EditorGroupModel>>& EditorView::rootGroupPublisher() const {
    return page()->rootGroup;
}

const Published<std::optional<QString>>& EditorView::focusedModelIDPublisher() const {
    return focusedModelID;
}

Ref<ComponentView> EditorView::makeComponentView(const Ref<EditorPreviewModel>& model) {
    return make<TextComponentView>(model);
}

Ref<PreviewRenderView> EditorView::viewOf(const Ref<EditorPreviewModel>& model) const {
    const auto shown = allPreviews();
    const auto found = std::ranges::find(shown, model, &PreviewRenderView::model);
    return found == shown.end() ? nullptr : *found;
}

void EditorView::selectComponent(const Ref<EditorPreviewModel>& model) {
    if (const auto item = viewOf(model)) {
        focus(item, FocusInfoOptions::selected);
        UISelectionFeedbackGenerator().selectionChanged();
    } else {
        clearFocus();
    }
}

void EditorView::editComponent(const Ref<EditorPreviewModel>& model) {
    const auto item = viewOf(model);
    if (!item) return;
    focus(item, FocusInfoOptions::editing);
    if (const auto told = updateDelegate.lock()) told->showEditToolbar(item);
}

Ref<UIContextMenuConfiguration> EditorView::contextMenuConfiguration(const Ref<EditorPreviewModel>& model) {
    const auto asked = delegate.lock();
    if (!asked) return nullptr;
    asked->menuWillOpen();
    const auto item = viewOf(model);
    return item ? asked->elementMenu(item) : nullptr;
}

Ref<UIContextMenuConfiguration> EditorView::clipMenu(int clip) {
    const auto asked = delegate.lock();
    if (!asked) return nullptr;
    asked->menuWillOpen();
    return asked->clipMenu(clip);
}
