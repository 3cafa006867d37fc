#include "Vantile/collage/CollageHistory.h"

#include "Vantile/collage/CollageVCModel.h"
#include "Vantile/items/CollageInfo.h"
#include "platform/foundation/UndoManager.h"

CollageHistory::CollageHistory(const Ref<CollageCanvasView>& canvas, const Ref<CollageVCModel>& model)
    : canvas(canvas)
    , model(model)
    , steps(make<UndoManager>()) {
    canvas->arrivalBegan =
        weakly(this, [](CollageHistory& self) { self.stepsBeforeArrival = self.steps->stepsToUndo(); });
}

void CollageHistory::begin() {
    steps->removeAllActions();
    settled = shared = present();
}

void CollageHistory::beginWithMedia() {
    steps->removeAllActions();
    shared.cells = canvas->contents();
    settled = shared;
    keepStep();
}

void CollageHistory::keepStep() {
    State next = present();
    if (next == settled) return;
    steps->registerUndo(this, [former = settled](CollageHistory& self) { self.show(former); });
    settled = std::move(next);
    if (didChange) didChange();
}

void CollageHistory::undo() {
    keepStep();
    steps->undo();
    if (didChange) didChange();
}

void CollageHistory::redo() {
    keepStep();
    steps->redo();
    if (didChange) didChange();
}

int CollageHistory::currentStep() const {
    return steps->currentStep();
}

bool CollageHistory::isArrivalLast() const {
    return !canvas->isComplete() && steps->stepsToUndo() <= stepsBeforeArrival;
}

bool CollageHistory::canUndo() const {
    return steps->canUndo();
}

bool CollageHistory::canRedo() const {
    return steps->canRedo();
}

bool CollageHistory::hasUnsharedChanges() const {
    return !(present() == shared);
}

CollageHistory::State CollageHistory::present() const {
    return {canvas->contents(), model->color, model->dividerWidth, model->canvasCorner};
}

void CollageHistory::show(const State& state) {
    steps->registerUndo(this, [former = settled](CollageHistory& self) { self.show(former); });
    canvas->setContents(state.cells);
    model->color = state.color;
    model->dividerWidth = state.dividerWidth;
    model->canvasCorner = state.canvasCorner;
    settled = state;
}
