#pragma once

#include "Vantile/collage/CollageCanvasView.h"
#include "platform/graphics/UIColor.h"

class CollageVCModel;
class UndoManager;

// What a person did to a collage: one act, one step.
class CollageHistory final : public Object {
public:
    CollageHistory(const Ref<CollageCanvasView>& canvas, const Ref<CollageVCModel>& model);

    // The collage is as it was found.
    void begin();
    // So are its cells, now that they are filled. Whoever was quick has chosen a colour or a line before.
    void beginWithMedia();
    // After each act: what is different now is a step.
    void keepStep();
    void undo();
    void redo();
    int currentStep() const;
    // Nothing was done since somebody began to read what is still to come into a cell.
    bool isArrivalLast() const;
    bool canUndo() const;
    bool canRedo() const;
    // Either of the two has changed.
    std::function<void()> didChange;

    // Whether there is more than was found or has been shared.
    bool hasUnsharedChanges() const;
    void beginSharing() { handedOver = settled; }
    // As it was then.
    void collageWasShared() { shared = handedOver; }

private:
    struct State {
        std::vector<CollageCanvasView::Content> cells;
        UIColor color;
        double dividerWidth = 0, canvasCorner = 0;

        bool operator==(const State&) const = default;
    };
    State present() const;
    void show(const State& state);

    const Ref<CollageCanvasView> canvas;
    const Ref<CollageVCModel> model;
    const Ref<UndoManager> steps;
    std::size_t stepsBeforeArrival = 0;
    // After the last act, and when nothing was to be lost.
    State settled, shared;
    // What is being shared.
    State handedOver;
};
