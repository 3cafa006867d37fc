/*
 * Lets a person paint over things in a photo and have them removed, one removal after the other,
 * until the visit ends. A state goes from waiting, while the model may still have to come, to
 * painting, then to removing and back; answers that arrive later check it before they touch
 * anything. Each removal adds a picture to a list of steps, and the current one is put into the
 * session's present step so that it is seen. When the visit ends, the session gets its first
 * picture back and then, if changes are kept, the current one as a single new step.
 */
#include "PhotoEditorKit/EraseMode.h"

#include "PhotoEditorKit/AdjustmentTilesView.h"
#include "PhotoEditorKit/CaptionLabel.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/LaMaImageInpenting.h"
#include "PhotoEditorKit/MaskPainter.h"
#include "PhotoEditorKit/MetalImageView.h"
#include "PhotoEditorKit/ModelDownloadView.h"
#include "PhotoEditorKit/ModelDownloader.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/RulerSlider.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

// Counts pictures, not removals: the photo as it was at first is one of them. So seven removals
// can be taken back in full; the eighth pushes that first picture out.
constexpr std::size_t mostSteps = 8;
constexpr int megabytes = 99;
constexpr double hintSeconds = 3, failureSeconds = 0.8;

} // namespace

EraseMode::EraseMode(PhotoEditorViewController& screen)
    : PhotoEditorMode(screen)
    , painter(make<MaskPainter>(screen))
    , downloader(make<ModelDownloader>())
    , downloadView(make<ModelDownloadView>()) {
    // No rim of the thing may be left.
    painter->growth = 0.004;
    painter->marksSpots = true;
    // With four pictures and current at 1, a stroke leaves two, and redo ends there. A canvas with
    // nothing to undo leaves the list alone, so merely going back keeps the way forward.
    painter->onChange = [this] {
        // Who paints anew after going back doesn't want what was removed then.
        if (painter->canvas().canUndo()) steps.resize(current + 1);
        updateButtons();
    };
    downloadView->onAction = [this] { download(); };
}

EraseMode::~EraseMode() = default;

void EraseMode::arrange() {
    painter->arrange();
    downloadView->removePins();
    screen.placeAcrossTools(*downloadView);
}

// Until the answer about the model is there, the state stays at waiting, and updateButtons() shows
// Erase switched off.
void EraseMode::begin() {
    state = State::waiting;
    updateButtons();
    if (downloader->isReady()) return start();
    downloader->checkAvailable(weakly(this, [](EraseMode& self, bool isAvailable) {
        // The answer may come after the mode was left, or when an earlier one has already put up
        // the view and begun a download.
        if (self.state != State::waiting || self.downloadView->superview()) return;
        if (isAvailable) {
            self.start();
        } else {
            self.wait();
        }
    }));
}

void EraseMode::wait() {
    downloadView->showPrompt(megabytes);
    screen.stage().addSubview(downloadView);
    // Begins without a press. The view's action calls the same function, so it also serves for
    // another try.
    download();
}

void EraseMode::download() {
    // Both callbacks hold the mode weakly and ask for its state, so progress or an ending that
    // arrives after end() changes nothing on the screen.
    const auto isWaiting = [weak = Weak<EraseMode>(this)] {
        const auto self = weak.lock();
        return self && self->state == State::waiting ? self : nullptr;
    };
    downloadView->showProgress(0);
    downloader->download(
        [isWaiting](double part) {
            if (const auto self = isWaiting()) self->downloadView->showProgress(part);
        },
        [isWaiting](const std::optional<Error>& error) {
            const auto self = isWaiting();
            if (!self) return;
            // The state stays at waiting after a failure, so the answers to a further try are
            // still heard.
            if (error) return self->downloadView->showFailure();
            self->downloadView->removeFromSuperview();
            self->start();
        });
}

void EraseMode::start() {
    state = State::painting;
    clicked.clear();
    original = screen.session().base();
    steps = {original};
    current = 0;
    painter->begin();
    painter->setBrushEnabled(true);
    updateButtons();
    screen.caption().show(photoEditorText(u"Paint what to remove · then Erase"_s), hintSeconds);
    screen.showTutorial(u"pek.tutorial.cleanup.shown"_s, localized("photoEditorKit.tutorial_cleanup") + u' ' +
                                                             localized("photoEditorKit.tutorial_pinch_zoom"));
}

void EraseMode::end(bool keepsChanges, std::optional<ModeToolbar::Mode>) {
    downloadView->removeFromSuperview();
    // Set to off first, so that late answers are dropped. Someone who leaves while waiting has no
    // steps yet, and the painter has not begun.
    if (std::exchange(state, State::off) == State::waiting) return;
    painter->end();
    const Ref<BasePicture> result = steps[current], before = std::exchange(original, nullptr);
    steps.clear();
    if (result == before) return;
    // While the mode was open, show() put its pictures into the session's present step. That step
    // has to get its own picture back before the result becomes a new one, or undo would lead to
    // the result again.
    screen.session().replaceCurrentBase(before);
    if (keepsChanges) screen.session().replaceBase(result);
}

bool EraseMode::hasSelection() const {
    return state == State::painting && painter->canvas().combined();
}

// With nothing to remove, the photo is done.
void EraseMode::updateButtons() {
    const bool isDone = state == State::painting && !hasSelection();
    screen.setFinishButton(isDone ? u"Done"_s : u"Erase"_s, state == State::painting);
    screen.setCancelEnabled(state != State::removing);
    screen.updateHistoryButtons();
}

void EraseMode::finish() {
    // What was just clicked on goes, too. Where it is all that there is, the button did not say so yet.
    painter->afterSearch(weakly(this, [erases = hasSelection()](EraseMode& self) {
        if (self.hasSelection() != erases) return;
        erases ? self.remove() : self.PhotoEditorMode::finish();
    }));
}

// Who waits for the eraser goes on without it. Whether it has to come is found out unseen.
void EraseMode::cancel() {
    // While the download view is up, nothing has been changed that could be discarded. During a
    // removal the call does nothing, in keeping with the button that updateButtons() switches off.
    if (downloadView->superview()) {
        screen.choose(ModeToolbar::Mode::adjust);
    } else if (state != State::removing) {
        PhotoEditorMode::cancel();
    }
}

void EraseMode::remove() {
    const auto selection = painter->canvas().exportMask();
    // Layers can exist with nothing selected in them, as after erasing all that was painted. Then
    // the state must not change, since no answer would come to change it back.
    if (!selection) return;
    state = State::removing;
    painter->setBrushEnabled(false);
    updateButtons();
    screen.caption().show(photoEditorText(u"Removing…"_s));
    if (!inpainter) inpainter = make<LaMaImageInpenting>();
    Ref<UIImage> first;
    // For the first removal the current picture is the original itself, so it isn't passed twice.
    // Later ones send it along, unless it is lost.
    if (steps[current] != original && !original->isLost()) {
        first = original->uiImage();
        original->rest();
    }
    // The callback keeps the canvas from which the mask came, so that no other one can get its
    // address meanwhile. A person who left and came back may be removing again, and then the state
    // alone would not tell the old answer from the new.
    inpainter->inpaint(steps[current]->uiImage(), selection->mask, selection->spared, first,
                       [weak = Weak<EraseMode>(this), canvas = Ref(&painter->canvas())](
                           const Ref<UIImage>& result, const std::optional<Error>& error) {
                           const auto self = weak.lock();
                           // The person may have left the mode, or come back to it.
                           if (!self || self->state != State::removing || &self->painter->canvas() != canvas.get())
                               return;
                           if (error) print(u"The object could not be removed: "_s + error->localizedDescription());
                           self->removed(result);
                       });
}

void EraseMode::removed(const Ref<UIImage>& result) {
    state = State::painting;
    painter->setBrushEnabled(true);
    if (result) {
        steps.resize(current + 1);
        steps.push_back(make<BasePicture>(result->cgImage()));
        // A ninth picture drops the first, and only then is the index for show() worked out: 7,
        // not 8.
        if (steps.size() > mostSteps) steps.erase(steps.begin());
        show(steps.size() - 1);
        screen.caption().show(photoEditorText(u"Removed · paint to erase more"_s), hintSeconds);
    } else {
        // Without a result the painter doesn't begin anew, so the selection is still there for
        // another try.
        updateButtons();
        screen.caption().show(photoEditorText(u"Erase failed"_s), failureSeconds);
    }
    // The photo may have been moved or zoomed since the clicks, so they are turned back with its
    // present place. A spot at 0.5, 0.25 in a photo at 20, 100 that is 400 wide becomes 220, 200.
    const CGRect photo = screen.photo().displayedRect();
    for (const CGPoint place : std::exchange(clicked, {}))
        painter->selectSubject(photo.origin + place * photo.width());
}

void EraseMode::show(std::size_t step) {
    current = step;
    screen.session().replaceCurrentBase(steps[current]);
    for (const Ref<BasePicture>& each : steps)
        if (each != steps[current]) each->rest();
    painter->begin();
    updateButtons();
}

// What was just clicked on goes first, then what is painted, then what was removed.
bool EraseMode::canUndo() const {
    return state == State::painting && (painter->isSearching() || painter->canvas().canUndo() || current > 0);
}

bool EraseMode::canRedo() const {
    return state == State::painting && (painter->canvas().canRedo() || current + 1 < steps.size());
}

// Call it only when canUndo() holds: in the last branch a current of 0 would wrap around. Likewise
// redo() relies on canRedo() to stay inside the list.
void EraseMode::undo() {
    if (painter->isSearching()) {
        painter->giveUpSearch();
    } else if (painter->canvas().canUndo()) {
        painter->undo();
    } else {
        show(current - 1);
    }
}

void EraseMode::redo() {
    if (painter->canvas().canRedo()) {
        painter->redo();
    } else {
        show(current + 1);
    }
}

// The oldest steps are forgotten, so the first that is left may show a change.
bool EraseMode::isTouched() const {
    // After eight removals the list begins with the result of the first. Back at that place
    // canUndo() is false, yet the photo is changed, which the comparison with the original finds
    // out.
    return state == State::removing || canUndo() || (state == State::painting && steps[current] != original);
}

void EraseMode::photoTapped(CGPoint place) {
    if (state == State::painting) painter->selectSubject(place);
    if (state != State::removing) return;
    const CGRect photo = screen.photo().displayedRect();
    // Both coordinates are divided by the width, so one factor leads to the pixels of the canvas.
    // A tap 100 across and 200 down in a photo 400 wide is 0.25, 0.5, or 256, 512 on a canvas 1024
    // wide. What is already going is not noted again.
    const CGPoint spot = (place - photo.origin) * (1 / photo.width());
    const MaskCanvas& going = painter->canvas();
    if (!going.isSelected(spot * going.size().width)) clicked.push_back(spot);
}

void EraseMode::photoMoved() {
    if (state == State::painting || state == State::removing) painter->place();
}
