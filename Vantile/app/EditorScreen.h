#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class ItemModel;
class Project;
class UIViewController;

// What a person wants to begin with.
struct EditorStart {
    // The first thing on the page.
    Ref<ItemModel> item = {};
    // The captions of its film.
    bool showsSubtitles = false;
    // The person has been told that the project is damaged.
    bool isDamageKnown = false;
    // Elements stand in a room, not on a page.
    bool isInRoom = false;
};

// The screen in which a project is edited. The editor stands above
// the screens that open it, so it is the program that puts its maker here; while there is none, nothing offers to edit.
using EditorMaker = std::function<Ref<UIViewController>(const Ref<Project>& project, const EditorStart& start)>;

void setEditorMaker(EditorMaker maker);
bool canEdit();
Ref<UIViewController> makeEditor(const Ref<Project>& project, const EditorStart& start = {});
