#include "PhotoEditorKit/AdjustMode.h"

#include "PhotoEditorKit/CaptionLabel.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/RulerSlider.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "platform/ui/KeyboardFocus.h"

void AdjustMode::begin() {
    screen.tiles().delegate = this;
    screen.setToolsHidden(false);
    configureRuler();
    sessionChanged();
    expectEntry(screen.tiles());
}

void AdjustMode::end(bool, std::optional<ModeToolbar::Mode>) {
    screen.setToolsHidden(true);
}

AdjustmentKind AdjustMode::selected() const {
    return screen.tiles().selectedKind();
}

double AdjustMode::selectedValue() const {
    const auto& values = screen.session().currentValues().storage;
    const auto found = values.find(selected());
    return found == values.end() ? 0 : found->second;
}

void AdjustMode::configureRuler() {
    const auto [lowest, highest] = range(selected());
    screen.ruler().configure(lowest, highest, 0, selectedValue());
    screen.ruler().setAccessibilityLabel(photoEditorText(title(selected())));
    allowRuler();
}

void AdjustMode::allowRuler() {
    const EditSession& session = screen.session();
    const bool isOn = selected() == AdjustmentKind::auto_ ? session.isAutoOn()
                                                          : !session.currentValues().disabled.contains(selected());
    const bool isAllowed = isOn && mayAdjust();
    screen.ruler().scrubbingEnabled = isAllowed;
    screen.ruler().setAlpha(isAllowed ? 1 : 0.4);
}

void AdjustMode::showName() {
    screen.caption().show(photoEditorText(title(selected())).toUpper());
}

void AdjustMode::undo() {
    screen.ruler().endGesture();
    PhotoEditorMode::undo();
    screen.ruler().setValue(selectedValue(), true);
}

void AdjustMode::redo() {
    PhotoEditorMode::redo();
    screen.ruler().setValue(selectedValue(), true);
}

void AdjustMode::rulerBegan() {
    screen.session().beginLiveEdit();
    screen.tiles().setLiveValue(screen.ruler().value());
    rulerIsMoving(true);
    showName();
}

void AdjustMode::rulerChanged(double value) {
    screen.session().setValue(selected(), value);
    screen.tiles().setLiveValue(value);
    screen.redraw();
}

void AdjustMode::rulerEnded() {
    screen.session().commitLiveEdit();
    screen.tiles().setLiveValue({});
    rulerIsMoving(false);
    screen.redraw();
}

void AdjustMode::rulerIsMoving(bool isMoving) {
    screen.setHistoryHidden(isMoving);
}

void AdjustMode::sessionChanged() {
    screen.tiles().setValues(screen.session().currentValues(), screen.session().isAutoOn());
    if (!screen.isScrubbing()) allowRuler();
}

void AdjustMode::didSelect(AdjustmentTilesView&, AdjustmentKind) {
    screen.ruler().endGesture();
    screen.endShowingOriginal();
    configureRuler();
    showName();
}

void AdjustMode::didReselect(AdjustmentTilesView&, AdjustmentKind kind) {
    screen.endShowingOriginal();
    screen.ruler().endGesture();
    if (!mayAdjust()) return showName();
    EditSession& session = screen.session();
    if (kind == AdjustmentKind::auto_) {
        session.toggleAuto();
    } else {
        session.setEnabled(kind, session.currentValues().disabled.contains(kind));
    }
    configureRuler();
    showName();
}
