#pragma once

#include "platform/foundation/Object.h"

class EditorGroupModel;
class Error;
class PreviewRenderView;
class PreviewView;
class UIContextMenuConfiguration;

// What a canvas asks of its screen.
class BaseEditorViewDelegate {
public:
    // A tap beside the tool that is open.
    virtual void closePresentedSheet() = 0;
    virtual void projectWasNotSaved(const Error& reason) = 0;

    // Comes before each of these. What can be done there needs a history, which a text has only when it is written.
    virtual void menuWillOpen() {}
    // Menus for what is held. Nothing where there is none.
    virtual Ref<UIContextMenuConfiguration> elementMenu(const Ref<PreviewRenderView>& element) = 0;
    virtual Ref<UIContextMenuConfiguration> backgroundMenu() = 0;
    virtual Ref<UIContextMenuConfiguration> canvasMenu() = 0;
    // For one of the films behind the page.
    virtual Ref<UIContextMenuConfiguration> clipMenu(int /*clip*/) { return nullptr; }
    virtual Ref<UIContextMenuConfiguration> groupMenu(const Ref<EditorGroupModel>&) { return nullptr; }

protected:
    ~BaseEditorViewDelegate() = default;
};

class EditorViewStatusDelegate {
public:
    // An item was tapped twice.
    virtual void showEditToolbar(const Ref<PreviewView>& item) = 0;
    // A place for something new was tapped.
    virtual void showAddSheet() {}

protected:
    ~EditorViewStatusDelegate() = default;
};
