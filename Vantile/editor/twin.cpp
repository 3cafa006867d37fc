#include "Vantile/editor/twin.h"

#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "platform/foundation/UUID.h"

Ref<EditorPreviewModel> twin(const EditorPreviewModel& element) {
    const auto copy = element.copy();
    copy->id = uuidString();
    return copy;
}

Ref<EditorGroupModel> twin(const EditorGroupModel& folder) {
    const auto copy = folder.copy();
    copy->id = uuidString();
    copy->previewTree.clear();
    std::vector<Ref<EditorPreviewModel>> elements;
    for (const QString& id : folder.previewTree) {
        const auto element = folder.previewModel(id);
        if (!element) continue;
        elements.push_back(twin(*element));
        copy->previewTree.push_back(elements.back()->id);
    }
    copy->previewModels = elements;
    copy->rebuildTree();
    copy->subscribeToChildren();
    copy->normFrame.modify([](CGRect& frame) { frame.origin = frame.origin + CGPoint{besideSource, besideSource}; });
    return copy;
}
