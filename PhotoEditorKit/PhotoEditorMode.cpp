#include "PhotoEditorKit/PhotoEditorMode.h"

#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"

void PhotoEditorMode::finish() {
    whenReady(weakly(this, [](PhotoEditorMode& self) { self.screen.deliver(); }));
}

void PhotoEditorMode::cancel() {
    screen.leave();
}

bool PhotoEditorMode::canUndo() const {
    return screen.session().canUndo();
}

bool PhotoEditorMode::canRedo() const {
    return screen.session().canRedo();
}

void PhotoEditorMode::undo() {
    screen.session().undo();
}

void PhotoEditorMode::redo() {
    screen.session().redo();
}

void PhotoEditorMode::photoTapped(CGPoint) {
    screen.toggleOriginal();
}
