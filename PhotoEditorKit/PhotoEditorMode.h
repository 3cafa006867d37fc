#pragma once

#include "PhotoEditorKit/ModeToolbar.h"

class PhotoEditorViewController;
struct UIKey;

// One way to work on the photo. The screen has one at a time; it keeps the others for when they are chosen again. What
// a mode leaves as it is here suits it already.
//
// `begin` puts the mode's own views into `screen.stage()`, `end` takes them out again. Everything that lasts stands in
// `screen.session()`.
class PhotoEditorMode : public Object {
public:
    explicit PhotoEditorMode(PhotoEditorViewController& screen)
        : screen(screen) {}

    virtual ModeToolbar::Mode kind() const = 0;
    // The photo is shown as a whole first.
    virtual bool needsWholePhoto() const { return false; }
    // One finger paints, so it takes two to move the photo; and what lies around it stays in reach meanwhile.
    virtual bool paints() const { return false; }
    // The buttons for undo and redo have their place at the top.
    virtual bool showsHistory() const { return true; }
    // In a wide window there is a panel for the ruler and what belongs to it.
    virtual bool usesPanel() const { return true; }
    // Pins the mode's own views anew, where the window has room for them now.
    virtual void arrange() {}

    virtual void begin() = 0;
    // Without changes that were not yet put into the session when another photo takes the place of this one. The whole
    // photo is shown again afterwards. `next` is where the person goes, or nothing when the photo is done.
    virtual void end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) = 0;

    // Goes on once nothing is looked for any more that belongs to its changes.
    virtual void whenReady(std::function<void()> go) { go(); }
    // Before it ends with its changes: what takes so long that it is done in the background, while the screen waits.
    virtual std::function<void()> lastWork() { return {}; }

    // The two buttons at the top.
    virtual void finish();
    virtual void cancel();

    virtual bool canUndo() const;
    virtual bool canRedo() const;
    virtual void undo();
    virtual void redo();
    // Something would be lost that the session doesn't hold yet.
    virtual bool isTouched() const { return canUndo(); }

    // What the ruler under the photo does.
    virtual void rulerBegan() {}
    virtual void rulerChanged(double) {}
    virtual void rulerEnded() {}

    // What no control has taken.
    virtual bool keyPressed(const UIKey&) { return false; }

    // The place is in the points of the photo's view. Usually a tap shows the original for a while.
    virtual void photoTapped(CGPoint place);
    // The photo lies elsewhere, or the screen has another size.
    virtual void photoMoved() {}
    // Something else applies, or another step of the history.
    virtual void sessionChanged() {}

protected:
    // The screen owns the mode.
    PhotoEditorViewController& screen;
};
