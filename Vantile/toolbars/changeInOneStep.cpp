/*
 * Puts a change between `editing` and `finished`, but leaves the state alone if editing is under
 * way, so that a nested call does not end the outer step.
 */
#include "Vantile/toolbars/changeInOneStep.h"

#include "Vantile/document/ModelPlaceble.h"

void changeInOneStep(ModelPlaceble& model, const std::function<void()>& change) {
    auto& state = model.modelChangeState;
    const bool isOpen = state == EditorPreviewModelState::editing;
    if (!isOpen) state = EditorPreviewModelState::editing;
    change();
    if (!isOpen) state = EditorPreviewModelState::finished;
}
