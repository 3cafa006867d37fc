/*
 * Lets adjustments apply to a part of the photo: what the painter selects becomes the session's
 * region, and the inherited mode adjusts that. Undo works on a list of its own, where each step
 * holds the layers of the selection together with the adjustments. When the mode ends, the region
 * is either dropped or made part of the picture, for a large photo from pixels that lastWork() has
 * arranged to be painted beforehand.
 */
#include "PhotoEditorKit/MaskMode.h"

#include "PhotoEditorKit/CaptionLabel.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/MaskPainter.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/RulerSlider.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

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
    // The first call of sessionChanged() with a region then stores the start at place 0, where
    // end() has left the cursor.
    steps.clear();
    painter->begin();
    screen.session().beginRegion();
    AdjustMode::begin();
    screen.setFinishButton(u"Apply"_s);
    showHint();
    screen.showTutorial(u"pek.tutorial.mask.shown"_s, localized("photoEditorKit.tutorial_mask") + u'\n' +
                                                          localized("photoEditorKit.tutorial_pinch_zoom"));
}

void MaskMode::end(bool keepsChanges, std::optional<ModeToolbar::Mode> next) {
    AdjustMode::end(keepsChanges, next);
    // Taken out in any case, so that a later visit can't apply these pixels. Without them the
    // session paints now.
    const auto ready = std::exchange(painted, nullptr);
    if (!keepsChanges) {
        screen.session().cancelRegion();
    } else if (ready) {
        screen.session().applyRegion(*ready);
    } else {
        screen.session().applyRegion();
    }
    painter->end();
    steps.clear();
    cursor = 0;
}

std::function<void()> MaskMode::lastWork() {
    // Nobody feels it with fewer pixels.
    constexpr double many = 4e6;
    const EditSession& session = screen.session();
    const CGSize size = session.base()->size();
    // 3000 by 2000 is 6 million pixels and is painted ahead; 2000 by 1500 is 3 million and left to
    // end().
    const auto paint = size.width * size.height < many ? nullptr : session.regionPainter();
    if (!paint) return {};
    painted = std::make_shared<EditSession::PaintedRegion>();
    // The work and the mode share the place for the result. The work has to be through before
    // end() reads it.
    return [paint, result = painted] { *result = paint(); };
}

// What was just clicked on is changed as well.
void MaskMode::whenReady(std::function<void()> go) {
    painter->afterSearch(std::move(go));
}

bool MaskMode::mayAdjust() const {
    return painter->canvas().combined() != nullptr;
}

void MaskMode::showHint() {
    constexpr double seconds = 3;
    screen.caption().show(photoEditorText(u"Select an area · then adjust"_s), seconds);
}

void MaskMode::showName() {
    mayAdjust() ? AdjustMode::showName() : showHint();
}

// Whatever has changed, a stroke or a value, is a step.
void MaskMode::sessionChanged() {
    const auto& adjustments = screen.session().regionAdjustments();
    if (!adjustments) return;
    AdjustMode::sessionChanged();
    const Step now{painter->canvas().currentLayers(), *adjustments};
    // A restored step can come back here unchanged. Storing it would cut off what redo leads to.
    if (!steps.empty() && now == steps[cursor]) return;
    // With four steps and the cursor at 1, two are kept and the new one lands at 2, where the
    // cursor now points.
    if (!steps.empty()) steps.resize(++cursor);
    steps.push_back(now);
    constexpr std::size_t mostSteps = 24;
    if (steps.size() <= mostSteps) return;
    steps.erase(steps.begin());
    // The places have moved down by one: at the twenty-fifth step the cursor goes from 24 to 23.
    --cursor;
}

bool MaskMode::canUndo() const {
    return cursor > 0 || painter->isSearching();
}

bool MaskMode::canRedo() const {
    return cursor + 1 < steps.size();
}

void MaskMode::undo() {
    // Comes before the cursor is read, as a change that ends with the gesture could add a step.
    screen.ruler().endGesture();
    if (painter->isSearching()) return painter->giveUpSearch();
    if (canUndo()) goTo(cursor - 1);
}

void MaskMode::redo() {
    if (canRedo()) goTo(cursor + 1);
}

void MaskMode::goTo(std::size_t step) {
    // Set first, because sessionChanged() compares with the step at the cursor. The painter
    // follows before the session, which gets its mask from the painter's canvas.
    cursor = step;
    painter->select(steps[cursor].selection);
    screen.session().restoreRegion(steps[cursor].adjustments, painter->canvas().maskImage());
    configureRuler();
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
