#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/PageSnapshot.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "platform/foundation/UndoManager.h"

#include <algorithm>

void EditorModel::previewModelsDidChange() {
    modifySubscriptions.clear();
    const auto watch = [this](const auto& thing, auto function) {
        modifySubscriptions.push_back(thing->isModified.sink(weakly(this, std::move(function))));
    };
    for (const auto& model : previewModels.get()) {
        if (!model->isReady()) model->setupSubscriptions();
        watch(model, [id = model->id](EditorModel& self, bool) { self.elementDidChange(id); });
    }
    for (const auto& layer : {backdropModel.get(), backgroundModel.get()}) {
        if (!layer) continue;
        if (!layer->isReady()) layer->setupSubscriptions();
        watch(layer, [changed = Weak<EditorPreviewModel>(layer)](EditorModel& self, bool) {
            self.layerDidChange(changed.lock());
        });
    }
    std::vector<Ref<EditorGroupModel>> groups = rootGroup->allGroups();
    groups.push_back(rootGroup);
    for (const auto& group : groups) {
        if (!group->isReady()) group->setupObservers();
        watch(group, [](EditorModel& self, bool) { self.groupDidChange(); });
    }
}

void EditorModel::elementDidChange(const QString& id) {
    registerPageUndo(id);
    isModified.send(true);
}

void EditorModel::groupDidChange() {
    registerPageUndo();
    isModified.send(true);
}

void EditorModel::layerDidChange(const Ref<EditorPreviewModel>& layer) {
    registerElementUndo(*layer);
    isModified.send(true);
}

// The whole page

EditorModel::PageSnapshot EditorModel::snapshot() const {
    PageSnapshot snapshot;
    for (const auto& model : previewModels.get())
        snapshot.elements.push_back(model->makeSnapshot());
    if (backdropModel) snapshot.backdrop = backdropModel->makeSnapshot();
    if (backgroundModel) snapshot.background = backgroundModel->makeSnapshot();
    snapshot.rootGroup = rootGroup->makeSnapshot();
    snapshot.selected = selectedID;
    return snapshot;
}

// All that happens in one step is taken back at once, so that the first snapshot is enough for it.
void EditorModel::registerPageUndo(const std::optional<QString>& changed) {
    if (!undoManager) return;
    auto current = stepUnderWay.number == undoManager->currentStep() ? stepUnderWay.snapshot.lock() : nullptr;
    if (!current) {
        current = std::make_shared<PageSnapshot>(snapshot());
        undoManager->registerUndo(this, [current](EditorModel& page) { page.restorePageSnapshot(*current); });
        stepUnderWay = {undoManager->currentStep(), current};
    }
    if (changed) current->changed.insert(*changed);
}

void EditorModel::restorePageSnapshot(const PageSnapshot& snapshot) {
    const bool wasSelected = selectedID.has_value();
    std::set<QString> known;
    for (const auto& model : previewModels.get())
        known.insert(model->undoID);
    for (const auto& group : rootGroup->allGroups())
        known.insert(group->id);
    registerPageUndo();
    if (const auto inverse = stepUnderWay.snapshot.lock())
        inverse->changed.insert(snapshot.changed.begin(), snapshot.changed.end());

    std::vector<Ref<EditorPreviewModel>> restored;
    for (const auto& wanted : snapshot.elements) {
        const auto present = std::ranges::find(previewModels.get(), wanted->id, &EditorPreviewModel::id);
        if (present == previewModels->end()) {
            restored.push_back(wanted->currentVersion());
        } else {
            (*present)->restore(wanted, snapshot.changed.contains(wanted->id));
            restored.push_back(*present);
        }
    }
    const auto restoredLayer = [](const Ref<EditorPreviewModel>& present, const Ref<EditorPreviewModel>& wanted) {
        if (present && wanted) present->restore(wanted, false);
        return present || !wanted ? present : wanted->currentVersion();
    };
    const auto backdrop = restoredLayer(backdropModel, snapshot.backdrop);
    const auto background = restoredLayer(backgroundModel, snapshot.background);
    snapshot.rootGroup->attach(restored, backdrop, background);
    rootGroup->restore(snapshot.rootGroup);
    backdropModel = backdrop;
    backgroundModel = background;
    previewModels = restored;

    const auto returned =
        std::ranges::find_if(restored, [&](const auto& model) { return !known.contains(model->undoID); });
    treeDidChange();
    if (returned == restored.end()) {
        if (wasSelected && !selectedID && snapshot.selected) select(*snapshot.selected);
        return;
    }
    // Together with its folder, or for itself.
    QString id = (*returned)->id;
    for (auto group = groupWith(id); group && group != rootGroup && !known.contains(group->id); group = groupWith(id))
        id = group->id;
    select(id);
}

// A single element or layer

void EditorModel::registerElementUndo(const EditorPreviewModel& model) {
    if (!undoManager) return;
    undoManager->registerUndo(this,
                              [snapshot = model.makeSnapshot()](EditorModel& page) { page.restoreElement(snapshot); });
}

void EditorModel::restoreElement(const Ref<EditorPreviewModel>& snapshot) {
    const std::vector<Ref<EditorPreviewModel>> all = elementsAndLayers();
    const auto found = std::ranges::find(all, snapshot->undoID, &EditorPreviewModel::undoID);
    if (found == all.end()) return;
    registerElementUndo(**found);
    (*found)->restore(snapshot, true);
    focusedModelID = (*found)->id;
    isModified.send(true);
}

// Layers that are replaced

void EditorModel::registerBackgroundUndo(const Ref<EditorPreviewModel>& old) {
    if (!undoManager) return;
    undoManager->registerUndo(this, [old, clips = videoClips, ratio = originalRatio.get()](EditorModel& page) {
        page.restoreBackground(old, clips, ratio);
    });
}

void EditorModel::restoreBackground(const Ref<EditorPreviewModel>& model, const std::vector<Ref<VideoItem>>& clips,
                                    double ratio) {
    registerBackgroundUndo(backgroundModel);
    showBackground(model);
    videoClips.clear();
    refreshBackgroundMedia();
    // Where there are several clips, none of them says what shape the page had. Their places are those on that shape.
    originalRatio = ratio;
    videoClips = clips;
    syncBackgroundClip();
    previewModelsDidChange();
    clipsChanged.send();
    isModified.send(true);
}

void EditorModel::registerBackdropUndo(const Ref<EditorPreviewModel>& old) {
    if (!undoManager) return;
    undoManager->registerUndo(this, [old](EditorModel& page) { page.restoreBackdrop(old); });
}

void EditorModel::restoreBackdrop(const Ref<EditorPreviewModel>& model) {
    registerBackdropUndo(backdropModel);
    showBackdrop(model);
    previewModelsDidChange();
    isModified.send(true);
}
