#include "PhotoEditorKit/MaskMode.h"

#include "PhotoEditorKit/CaptionLabel.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/MaskPainter.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "platform/foundation/Localized.h"

MaskMode::MaskMode(PhotoEditorViewController& screen)
    : AdjustMode(screen)
    , painter(make<MaskPainter>(screen)) {
    painter->onChange = [this] { this->screen.session().selectRegion(painter->canvas().maskImage()); };
}

MaskMode::~MaskMode() = default;

void MaskMode::arrange() {
    painter->arrange();
}

void MaskMode::begin() {
    painter->begin();
    screen.session().beginRegion();
    AdjustMode::begin();
    screen.setFinishButton(QStringLiteral("Apply"));
    screen.caption().show(photoEditorText(QStringLiteral("Select an area · then adjust")), 0.8);
    screen.showTutorial(QStringLiteral("pek.tutorial.mask.shown"),
                        localized(QStringLiteral("photoEditorKit.tutorial_mask")) + u'\n' +
                            localized(QStringLiteral("photoEditorKit.tutorial_pinch_zoom")));
}

void MaskMode::end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) {
    AdjustMode::end(keepsChanges, next);
    if (keepsChanges) {
        screen.session().applyRegion();
    } else {
        screen.session().cancelRegion();
    }
    painter->end();
}

bool MaskMode::canUndo() const {
    return painter->canvas().canUndo();
}

bool MaskMode::canRedo() const {
    return painter->canvas().canRedo();
}

void MaskMode::undo() {
    painter->undo();
}

void MaskMode::redo() {
    painter->redo();
}

void MaskMode::photoMoved() {
    painter->place();
}

void MaskMode::rulerIsMoving(bool isMoving) {
    painter->setSelectionVisible(!isMoving);
}

void MaskMode::photoTapped(CGPoint place) {
    painter->selectSubject(place);
}
