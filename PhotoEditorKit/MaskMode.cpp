#include "PhotoEditorKit/MaskMode.h"

#include "PhotoEditorKit/CaptionLabel.h"
#include "PhotoEditorKit/EditSession.h"
#include "PhotoEditorKit/MaskPainter.h"
#include "PhotoEditorKit/PhotoEditorViewController.h"
#include "PhotoEditorKit/PhotoZoom.h"
#include "PhotoEditorKit/photoEditorText.h"
#include "PhotoEditorKit/tappedSubject.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

namespace {

// The selection is not sharper than that.
constexpr double searchSide = 1024;

} // namespace

MaskMode::MaskMode(PhotoEditorViewController& screen)
    : AdjustMode(screen)
    , painter(make<MaskPainter>(screen)) {
    painter->onChange = [this] { this->screen.session().selectRegion(painter->canvas().maskImage()); };
}

MaskMode::~MaskMode() = default;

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

// Looks for it in what is seen of the photo only: nearer, smaller things count, too.
void MaskMode::photoTapped(CGPoint place) {
    const CGRect photo = screen.photo().displayedRect(), visible = photo.intersection(screen.photo().bounds());
    if (!visible.contains(place)) return;
    const CGPoint point{(place.x - visible.minX()) / visible.width(), (place.y - visible.minY()) / visible.height()};
    const auto within = [&](CGSize size) {
        return CGRect{(visible.minX() - photo.minX()) / photo.width() * size.width,
                      (visible.minY() - photo.minY()) / photo.height() * size.height,
                      visible.width() / photo.width() * size.width, visible.height() / photo.height() * size.height};
    };
    const auto say = [this](const char* text, std::optional<double> seconds = {}) {
        screen.caption().show(photoEditorText(QString::fromUtf8(text)), seconds);
    };
    say("Finding subject…");
    const Ref<MaskCanvas> canvas(&painter->canvas());
    const Ref<CIImage> seen = screen.zoom().isZoomed() ? screen.session().base()->image() : screen.session().previewBase();
    const CGRect part = within(seen->extent().size);
    DispatchQueue::global(QualityOfService::userInitiated)
        .async([=, rect = within(canvas->size()), weak = Weak<MaskMode>(this)] {
            const double scale = std::min(searchSide / std::max(part.width(), part.height()), 1.0);
            const auto smaller = CGAffineTransform::scale(scale, scale);
            const Ref<CGImage> pixels = CIContext().createCGImage(seen->transformed(smaller), applying(part, smaller));
            const Ref<UIImage> subject = pixels ? tappedSubject(pixels, point) : nullptr;
            DispatchQueue::main().async([=] {
                const auto self = weak.lock();
                // The person may have left the mode, or come back to it.
                if (!self || !self->painter->isUsing(*canvas)) return;
                if (subject) self->painter->addSubject(subject, rect);
                say(subject ? "Subject selected" : "No subject found", 0.8);
            });
        });
}
