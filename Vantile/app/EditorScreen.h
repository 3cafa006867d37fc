#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class ItemModel;
class Project;
class UIViewController;

// The screen in which a project is edited, with `initialItem` as the first thing on its page. The editor stands above
// the screens that open it, so it is the program that puts its maker here; while there is none, nothing offers to edit.
using EditorMaker =
    std::function<Ref<UIViewController>(const Ref<Project>& project, const Ref<ItemModel>& initialItem)>;

void setEditorMaker(EditorMaker maker);
bool canEdit();
Ref<UIViewController> makeEditor(const Ref<Project>& project, const Ref<ItemModel>& initialItem = nullptr);
