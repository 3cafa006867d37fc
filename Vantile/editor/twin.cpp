/*
 * Copies elements and folders under new ids, so that copy and source can be told apart. A folder
 * takes its children along as twins, since its tree names them by id.
 */
#include "Vantile/editor/twin.h"

#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "platform/foundation/UUID.h"

namespace {

void moveBeside(Published<CGRect>& place) {
    place.modify([](CGRect& frame) { frame.origin = frame.origin + CGPoint{besideSource, besideSource}; });
}

} // namespace

Ref<EditorPreviewModel> twin(const EditorPreviewModel& element) {
    const auto copy = element.copy();
    copy->id = uuidString();
    return copy;
}

Ref<EditorPreviewModel> twinBeside(const EditorPreviewModel& element) {
    const auto copy = twin(element);
    moveBeside(copy->normFrame);
    return copy;
}

Ref<EditorGroupModel> twin(const EditorGroupModel& folder) {
    const auto copy = folder.copy();
    copy->id = uuidString();
    copy->previewTree.clear();
    std::vector<Ref<EditorPreviewModel>> elements;
    for (const QString& id : folder.previewTree) {
        const auto element = folder.previewModel(id);
        // An id without a model is left out, so the new tree names only elements that were copied.
        if (!element) continue;
        elements.push_back(twin(*element));
        copy->previewTree.push_back(elements.back()->id);
    }
    copy->previewModels = elements;
    // Comes after the new models are set, so that it works on the twins.
    copy->rebuildTree();
    copy->subscribeToChildren();
    moveBeside(copy->normFrame);
    return copy;
}
