/*
 * Paints the visible part of an image on a background queue and puts it into one layer.
 * requestRender describes what is needed, paint works it out, and show takes it over on the main
 * queue and goes on with the next request, if there is one. Meanwhile the layer is only moved and
 * stretched, by means of shownPart and shownSize, which describe the picture it holds and not the
 * one asked for.
 */
#include "PhotoEditorKit/MetalImageView.h"

#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/Clock.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"

namespace {

// Turns fractions of a rectangle into its coordinates, and inPartsOf does the reverse. For a whole
// at x = 100 that is 800 wide, a part from 0.25 with width 0.5 starts at 300 and is 400 wide.
CGRect part(const CGRect& whole, const CGRect& of) {
    return {whole.minX() + of.minX() * whole.width(), whole.minY() + of.minY() * whole.height(),
            of.width() * whole.width(), of.height() * whole.height()};
}

CGRect inPartsOf(const CGRect& whole, const CGRect& rect) {
    return {(rect.minX() - whole.minX()) / whole.width(), (rect.minY() - whole.minY()) / whole.height(),
            rect.width() / whole.width(), rect.height() / whole.height()};
}

} // namespace

MetalImageView::MetalImageView() {
    setBackgroundColor(UIColor::black());
    setClipsToBounds(true);
    layer()->addSublayer(picture);
}

void MetalImageView::setImageSize(CGSize size) {
    if (size == imageSize) return;
    // Changes displayedRect at once but neither moves the layer nor asks for a picture; that takes
    // a requestRender.
    imageSize = size;
}

void MetalImageView::setContentInsets(const UIEdgeInsets& next) {
    if (next == insets) return;
    insets = next;
    place();
    requestRender();
}

void MetalImageView::setZoom(double scale, CGPoint panInPoints) {
    if (scale == zoom && panInPoints == pan) return;
    zoom = scale;
    pan = panInPoints;
    // Only moves and stretches the present picture. Whoever zooms must call requestRender for a
    // sharper one.
    place();
}

CGRect MetalImageView::displayedRect(double zoom, CGPoint pan) const {
    return placeOf(imageSize, zoom, pan);
}

CGRect MetalImageView::placeOf(CGSize image, double zoom, CGPoint pan) const {
    const CGRect room = bounds().inset(insets);
    if (room.isEmpty() || image.width <= 0 || image.height <= 0) return CGRect::null();
    // Zoom 1 fits the image into the room. In a room of 400 × 600, an image of 4000 × 3000 gets
    // the factor 0.1 and is 400 × 300; at zoom 2 it is 800 × 600 and reaches 200 points beyond
    // each side.
    const CGSize size = image * (zoom * std::min(room.width() / image.width, room.height() / image.height));
    return {{room.midX() + pan.x - size.width / 2, room.midY() + pan.y - size.height / 2}, size};
}

void MetalImageView::place() {
    const CGRect whole = placeOf(shownSize, zoom, pan);
    if (!whole.isNull()) picture->setFrame(part(whole, shownPart));
}

void MetalImageView::layoutSubviews() {
    place();
    requestRender();
}

std::optional<MetalImageView::Request> MetalImageView::request() const {
    const CGRect whole = displayedRect();
    const CGRect visible = whole.intersection(bounds());
    if (visible.isEmpty() || !imageProvider) return std::nullopt;
    const Ref<CIImage> image = imageProvider();
    if (!image || image->extent().isEmpty()) return std::nullopt;
    return Request{image, imageSize, inPartsOf(whole, visible), visible.size * screenScale};
}

void MetalImageView::requestRender() {
    // If begin declines, nothing is painted now; show asks finish for a further request once the
    // current picture is done.
    if (const auto next = request(); next && pictures.begin(*next)) paint(*next);
}

void MetalImageView::paint(const Request& request) {
    renderQueue.async([request, weak = Weak<MetalImageView>(this)] {
        const double start = Clock::current().mediaTime();
        Ref<CIImage> image = request.image;
        // Widened to whole pixels, then kept inside the image.
        CGRect rect = part(image->extent(), request.part).integral().intersection(image->extent());
        // A picture with many more pixels than the screen is made smaller here, where nobody waits for it.
        const double scale = request.size.width / rect.width();
        // A part 4000 pixels wide for 1000 on the screen gives 0.25 and is shrunk first. From 0.7
        // upwards the layer does the scaling.
        if (scale < 0.7) {
            image = image->transformed(CGAffineTransform::scale(scale, scale));
            rect = applying(rect, CGAffineTransform::scale(scale, scale)).integral().intersection(image->extent());
        }
        const Ref<CGImage> painted = CIContext().createCGImage(image, rect);
        const double seconds = Clock::current().mediaTime() - start;
        Request done = request;
        // Rounding has moved the edges a little, so the part is worked out again from what was
        // really painted. With the requested part, the picture would sit slightly off.
        done.part = inPartsOf(image->extent(), rect);
        DispatchQueue::main().async([done, painted, seconds, weak] {
            if (const auto self = weak.lock()) self->show(done, painted, seconds);
        });
    });
}

void MetalImageView::show(const Request& request, const Ref<CGImage>& painted, double seconds) {
    // A failed painting keeps the old picture along with its part and size. finish is still called
    // below, so later requests are not held up.
    if (painted) {
        shownPart = request.part;
        shownSize = request.wholeSize;
        picture->setContents(painted);
        place();
    }
    if (seconds > 0 && frameTimeHandler) frameTimeHandler(seconds);
    if (const auto next = pictures.finish()) {
        pictures.begin(*next);
        paint(*next);
    }
}
