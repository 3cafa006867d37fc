/*
 * Turns strokes, clicks and menu choices into edits of a MaskCanvas, and shows the result in red
 * over the photo. Finished edits go through commit, which records a snapshot, redraws and tells
 * onChange. Edits need the canvas that begin makes and end drops. Searches for a subject run in
 * the background and answer on the main queue, where an answer waits in `found` while a stroke is
 * under way. `searches` lists those still open, and `next` holds what is to happen once none is
 * left.
 */
#include "PhotoEditorKit/MaskPainter.h"

#include "OrvaneKit/MenuEntries.h"
#include "PellamComponents/KeyBrush.h"
#include "PhotoEditorKit/ButtonPill.h"
#include "PhotoEditorKit/CaptionLabel.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/MetalImageView.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/PhotoZoom.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "PhotoEditorKit/tappedSubject.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIPanGestureRecognizer.h"

using namespace Qt::StringLiterals;

namespace {

// In points of the screen, however near the photo is.
constexpr double brushRadius = 26;
constexpr double selectionAlpha = 0.45;
constexpr double captionSeconds = 0.8;
// The selection is not sharper than that.
constexpr double searchSide = 1024;

QString text(const char* words) {
    return photoEditorText(QString::fromUtf8(words));
}

} // namespace

MaskPainter::MaskPainter(PhotoEditorViewController& screen)
    : screen(screen)
    , overlay(make<UIView>())
    , selection(make<CALayer>())
    , tools(make<ButtonPill>())
    , eyeButton(tools->add("eye.fill", text("Mask")))
    , brushButton(tools->add("paintbrush.pointed.fill", text("Brush")))
    , moreButton(tools->add("ellipsis", localized("editor.more")))
    , brush(make<UIPanGestureRecognizer>(this, &MaskPainter::brushed))
    , keyBrush(make<KeyBrush>()) {
    overlay->setBackgroundColor(UIColor::named(u"systemRed"_s));
    overlay->setUserInteractionEnabled(false);
    // As the mask of the red view, this layer lets red through only where the selection is opaque,
    // so a new selection needs only new contents here.
    overlay->layer()->setMask(selection);
    eyeButton->on(UIControlEvents::touchUpInside, [this] { setHidden(!isHidden); });
    brushButton->on(UIControlEvents::touchUpInside, [this] { setErasing(!isErasing); });
    brush->maximumNumberOfTouches = 1;
    brush->mouseThreshold = 1;
    // The key brush reports places in its own coordinates, and its frame is only the visible part
    // of the photo. touch and selectSubject expect coordinates of the photo's view, so each place
    // is converted first.
    const auto onPhoto = [this](void (MaskPainter::*act)(CGPoint)) {
        return [=, this](CGPoint place) { (this->*act)(this->screen.photo().convertFrom(keyBrush.get(), place)); };
    };
    keyBrush->setSize(2 * brushRadius);
    keyBrush->paint = onPhoto(&MaskPainter::touch);
    keyBrush->click = onPhoto(&MaskPainter::selectSubject);
}

// May be called again without end: the canvas is replaced, while the views stay attached and keep
// their brush and eye settings. Open searches are not stopped, but they hold the old canvas and so
// their results are dropped.
void MaskPainter::begin() {
    next = nullptr;
    ownCanvas = make<MaskCanvas>(screen.session().base()->size());
    if (!overlay->superview()) {
        screen.ground().addSubview(overlay);
        screen.stage().addSubview(tools);
        screen.photo().addGestureRecognizer(brush);
        screen.photo().addSubview(keyBrush);
        setErasing(false);
        // setErasing has just shown its caption, which would announce a choice that nobody made,
        // so this has to come after it.
        screen.caption().hide();
        setHidden(false);
    }
    show();
}

void MaskPainter::end() {
    next = nullptr;
    overlay->removeFromSuperview();
    tools->removeFromSuperview();
    screen.photo().removeGestureRecognizer(brush);
    keyBrush->removeFromSuperview();
    ownCanvas = nullptr;
}

void MaskPainter::arrange() {
    tools->removePins();
    screen.placeAtTopRight(*tools);
}

// The overlay covers the whole photo, even where it reaches beyond the view, so that the mask
// stays aligned. The key brush gets only the visible part.
void MaskPainter::place() {
    const CGRect photo = screen.photo().displayedRect();
    if (photo.isNull()) return;
    overlay->setFrame(photo);
    selection->setFrame(overlay->bounds());
    keyBrush->setFrame(photo.intersection(screen.photo().bounds()));
}

// A null image from the canvas means that there is nothing to show, and the overlay is hidden
// altogether.
void MaskPainter::show() {
    place();
    const Ref<UIImage>& all = ownCanvas->combined();
    selection->setContents(all ? all->cgImage() : nullptr);
    overlay->setHidden(!all);
}

void MaskPainter::setBrushEnabled(bool isEnabled) {
    brush->setEnabled(isEnabled);
    keyBrush->setUserInteractionEnabled(isEnabled);
}

// The closed eye wins: while isHidden is set, even `true` leaves the overlay transparent. That is
// why setHidden can pass `true` in both cases.
void MaskPainter::setSelectionVisible(bool isVisible) {
    UIView::animate(0.2, [&] { overlay->setAlpha(isVisible && !isHidden ? selectionAlpha : 0); });
}

void MaskPainter::setHidden(bool hides) {
    isHidden = hides;
    ButtonPill::setSymbol(*eyeButton, hides ? "eye.slash.fill" : "eye.fill");
    setSelectionVisible(true);
}

void MaskPainter::setErasing(bool erases) {
    isErasing = erases;
    ButtonPill::setSymbol(*brushButton, erases ? "eraser.fill" : "paintbrush.pointed.fill");
    brushButton->setSelected(erases);
    screen.caption().show(text(erases ? "Erase" : "Draw"), captionSeconds);

    // The menu is built anew on each change so that its tick follows the tool. Clear and Invert
    // commit, so each is a step that can be undone.
    const auto draw = menuEntry(text("Draw"), "paintbrush.pointed.fill", [this] { setErasing(false); });
    const auto erase = menuEntry(text("Erase"), "eraser.fill", [this] { setErasing(true); });
    draw->isOn = !erases;
    erase->isOn = erases;
    const auto clear = menuEntry(text("Clear"), "trash", [this] {
        canvas().clear();
        commit();
    });
    const auto invert = menuEntry(text("Invert"), "circle.righthalf.filled", [this] {
        canvas().invert();
        commit();
    });
    moreButton->setMenu(make<UIMenu>(UIMenuElements{
        make<UIMenu>(text("Brush"), nullptr, UIMenuElements{draw, erase}, UIMenu::Display::inline_), clear, invert}));
}

void MaskPainter::brushed(UIPanGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const CGPoint finger = recognizer.locationIn(&screen.photo());
    switch (recognizer.state()) {
    case State::began:
        // The way that told the stroke from a tap belongs to it.
        lastPoint.reset();
        // Kept so that a cancelled gesture can put back the layers as they were, without a
        // snapshot.
        beforeStroke = canvas().currentLayers();
        // With the finger at (110, 50) and a translation of (10, 0), the stroke starts at (100,
        // 50), and the next call joins that to (110, 50).
        stroke(finger - recognizer.translationIn(&screen.photo()));
        stroke(finger);
        break;
    case State::changed:
        stroke(finger);
        break;
    case State::cancelled:
        select(beforeStroke);
        break;
    default:
        commit();
    }
    if (isPainting()) return;
    // The list is emptied before its entries run, so each result is handled once. They come after
    // the commit above, which keeps the stroke and a found subject separate snapshots.
    for (const auto& show : std::exchange(found, {}))
        show();
}

bool MaskPainter::isPainting() const {
    using State = UIGestureRecognizer::State;
    return brush->state() == State::began || brush->state() == State::changed;
}

void MaskPainter::stroke(CGPoint finger) {
    const CGRect photo = screen.photo().displayedRect();
    if (photo.isNull()) return;
    // Turns points of the screen into pixels of the canvas. A canvas 4000 wide shown 400 points
    // wide gives 10, so the radius of 26 becomes 260 pixels; shown 800 wide, it becomes 130.
    // Without a last point, the stroke starts and ends at the same place and leaves a dot.
    const double scale = canvas().size().width / photo.width();
    const CGPoint point = (finger - photo.origin) * scale, from = lastPoint.value_or(point);
    lastPoint = point;
    if (isErasing) {
        canvas().erase(from, point, brushRadius * scale);
    } else {
        canvas().paint(from, point, brushRadius * scale);
    }
    show();
}

void MaskPainter::touch(CGPoint place) {
    // During a drag this would reset the drag's last point and commit half a stroke.
    if (isPainting()) return;
    lastPoint.reset();
    stroke(place);
    commit();
}

// Looks for it in what is seen of the photo only: nearer, smaller things count, too.
void MaskPainter::selectSubject(CGPoint place) {
    const CGRect photo = screen.photo().displayedRect(), visible = photo.intersection(screen.photo().bounds());
    if (!visible.contains(place)) return;
    // From 0 to 1 within the visible part, because only that part is handed to the search.
    const CGPoint point{(place.x - visible.minX()) / visible.width(), (place.y - visible.minY()) / visible.height()};
    // The visible part in pixels of an image of the given size. If the photo starts at x = -100,
    // is 800 wide and shows 400 of that, an image 4000 wide gives x = 500 and a width of 2000. It
    // serves both the searched image and the canvas, whose sizes may differ.
    const auto within = [&](CGSize size) {
        return CGRect{(visible.minX() - photo.minX()) / photo.width() * size.width,
                      (visible.minY() - photo.minY()) / photo.height() * size.height,
                      visible.width() / photo.width() * size.width, visible.height() / photo.height() * size.height};
    };
    const auto say = [this](const char* text, std::optional<double> seconds = {}) {
        screen.caption().show(photoEditorText(QString::fromUtf8(text)), seconds);
    };
    say("Finding subject…");
    const int search = ++lastSearch;
    // Numbers are appended in rising order, so the last one is the newest click, which
    // giveUpSearch relies on. The history buttons are updated whenever this list changes.
    searches.push_back(search);
    screen.updateHistoryButtons();
    // Held by the result as well, so the old canvas stays alive and comparing it with the current
    // one tells reliably whether begin or end came between.
    const Ref<MaskCanvas> canvas = ownCanvas;
    const Ref<CIImage> seen =
        screen.zoom().isZoomed() ? screen.session().base()->image() : screen.session().previewBase();
    const CGRect part = within(seen->extent().size);
    // Both axes are divided by the width, so the spot can be found again after a zoom. In a photo
    // 400 wide at (0, 40), a click at (100, 190) gives (0.25, 0.375); once it is 800 wide at
    // (-200, 0), that is (0, 300).
    const CGPoint spot = (place - photo.origin) * (1 / photo.width());
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([=, growth = growth, marksSpots = marksSpots && screen.zoom().isZoomed(), rect = within(canvas->size()),
                weak = Weak<MaskPainter>(this)] {
            // Only ever shrinks: a part of 4000 × 3000 gets 0.256 and becomes 1024 × 768, while
            // one of 800 × 600 stays as it is.
            const double scale = std::min(searchSide / std::max(part.width(), part.height()), 1.0);
            const auto smaller = CGAffineTransform::scale(scale, scale);
            const Ref<CGImage> pixels = CIContext().createCGImage(seen->transformed(smaller), applying(part, smaller));
            const Ref<UIImage> subject = pixels ? tappedSubject(pixels, point, growth) : nullptr;
            // Also false if nothing was found, so with marksSpots a failed search marks the spot,
            // too.
            const bool isWhole = subject && !isCutOff(*subject, part, seen->extent().size);
            const auto show = [=](MaskPainter& self) {
                // The person may have left the mode, or come back to it.
                if (self.ownCanvas != canvas) return;
                if (marksSpots && !isWhole) {
                    const CGRect now = self.screen.photo().displayedRect();
                    self.touch(now.origin + spot * now.width());
                    return self.screen.caption().hide();
                }
                if (subject) {
                    self.canvas().addSubject(subject, rect);
                    self.commit();
                }
                say(subject ? "Subject selected" : "No subject found", subject ? 0.8 : 3);
            };
            DispatchQueue::main().async([weak, show, search] {
                const auto self = weak.lock();
                if (!self) return;
                const auto arrive = [&self = *self, show, search] {
                    // A search that was given up is no longer listed, and its late result is
                    // dropped. The check runs on arrival, so giving up still counts while the
                    // result waits for a stroke to end.
                    if (std::ranges::find(self.searches, search) == self.searches.end()) return;
                    show(self);
                    // After show, so that a waiting action finds the new selection in place.
                    self.endSearch(search);
                };
                self->isPainting() ? self->found.push_back(arrive) : arrive();
            });
        });
}

void MaskPainter::afterSearch(std::function<void()> act) {
    // One action can wait at a time: a later one replaces it.
    isSearching() ? void(next = std::move(act)) : act();
}

void MaskPainter::giveUpSearch() {
    screen.caption().hide();
    // Needs an open search, since back() of an empty list is undefined. If it was the last one
    // open, the waiting action runs now.
    endSearch(searches.back());
}

void MaskPainter::endSearch(int search) {
    std::erase(searches, search);
    screen.updateHistoryButtons();
    // With searches 3 and 4 open, ending 3 leaves the action waiting, and ending 4 runs it. `next`
    // is cleared before the call, so the action may set a new one.
    if (!isSearching() && next) std::exchange(next, nullptr)();
}

void MaskPainter::commit() {
    // The snapshot comes first, so onChange finds the edit already in the canvas's history.
    canvas().pushSnapshot();
    show();
    if (onChange) onChange();
}

// Unlike commit, this neither records a snapshot nor calls onChange, so going back to earlier
// layers adds no step.
void MaskPainter::select(const MaskCanvas::Layers& selection) {
    canvas().show(selection);
    show();
}

void MaskPainter::undo() {
    // With nothing to undo, onChange is not called.
    if (!canvas().undo()) return;
    show();
    if (onChange) onChange();
}

void MaskPainter::redo() {
    if (!canvas().redo()) return;
    show();
    if (onChange) onChange();
}
