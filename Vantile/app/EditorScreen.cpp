#include "Vantile/app/EditorScreen.h"

#include "Vantile/catalogue/model/ItemModel.h"
#include "Vantile/store/Project.h"
#include "platform/ui/UIViewController.h"

namespace {

EditorMaker editorMaker;

} // namespace

void setEditorMaker(EditorMaker maker) {
    editorMaker = std::move(maker);
}

bool canEdit() {
    return editorMaker != nullptr;
}

Ref<UIViewController> makeEditor(const Ref<Project>& project, const EditorStart& start) {
    return editorMaker ? editorMaker(project, start) : nullptr;
}
