/*
 * Decides which picture an image view shows and how it reaches the layer. Changes of picture, mode
 * or tint ask for a new display, which takes picture(): the still image, the highlighted one or
 * the current frame as shownImage picks it, tinted if it is a template. Plain bitmaps go to the
 * layer as contents and vectors as a drawing, while pictures with cap insets, and bitmaps with
 * margins, go through UIView::display. The timer in beat drives the frames, and its presence is
 * what counts as animating.
 */
#include "platform/ui/UIImageView.h"

#include "platform/foundation/Timer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/VectorDrawing.h"

#include <algorithm>

namespace {

using ContentMode = UIViewContentMode;

// Without the margins that do not count.
CGSize sizeOf(const UIImage& image) {
    const UIEdgeInsets& margins = image.alignmentRectInsets();
    return {image.size().width - margins.left - margins.right, image.size().height - margins.top - margins.bottom};
}

// Where the whole image goes, so that its counting part lies in `room` as the mode says.
CGRect placeOf(const UIImage& image, const CGRect& room, ContentMode mode) {
    const CGSize size = sizeOf(image);
    if (size.width <= 0 || size.height <= 0) return room;
    double across = room.width() / size.width, down = room.height() / size.height;
    if (mode == ContentMode::center) across = down = 1;
    if (mode == ContentMode::scaleAspectFit) across = down = std::min(across, down);
    if (mode == ContentMode::scaleAspectFill) across = down = std::max(across, down);
    const UIEdgeInsets& margins = image.alignmentRectInsets();
    // The margins are scaled too and stick out of the room. A 24 by 24 image with margins of 2 has
    // a counting part of 20 by 20; in a 40 by 40 room it is scaled by 2 and goes to (-4, -4) at 48
    // by 48.
    return {room.midX() - size.width * across / 2 - margins.left * across,
            room.midY() - size.height * down / 2 - margins.top * down, image.size().width * across,
            image.size().height * down};
}

ContentsGravity gravityOf(ContentMode mode) {
    switch (mode) {
    case ContentMode::scaleToFill:
        break;
    case ContentMode::scaleAspectFit:
        return ContentsGravity::resizeAspect;
    case ContentMode::scaleAspectFill:
        return ContentsGravity::resizeAspectFill;
    case ContentMode::center:
        return ContentsGravity::center;
    }
    return ContentsGravity::resize;
}

} // namespace

UIImageView::UIImageView(const Ref<UIImage>& image)
    : UIView({{}, image ? sizeOf(*image) : CGSize()})
    , normal(image) {
    setUserInteractionEnabled(false);
    setNeedsDisplay();
}

UIImageView::~UIImageView() {
    if (beat) beat->invalidate();
}

void UIImageView::setImage(const Ref<UIImage>& image) {
    if (normal == image) return;
    // Pictures of the same size are swapped without a new layout. The highlighted image has no
    // part in the intrinsic size, so its setter does not check.
    const CGSize before = intrinsicContentSize();
    normal = image;
    imageChanged();
    if (intrinsicContentSize() != before) invalidateIntrinsicContentSize();
}

void UIImageView::setHighlightedImage(const Ref<UIImage>& image) {
    if (whenHighlighted == image) return;
    whenHighlighted = image;
    imageChanged();
}

void UIImageView::setHighlighted(bool isHighlighted) {
    if (highlighted == isHighlighted) return;
    highlighted = isHighlighted;
    imageChanged();
}

// Pictures that follow each other

void UIImageView::setAnimationImages(const std::vector<Ref<UIImage>>& images) {
    if (beat) stopAnimating();
    normalFrames = images;
    imageChanged();
}

void UIImageView::setHighlightedAnimationImages(const std::vector<Ref<UIImage>>& images) {
    if (beat) stopAnimating();
    highlightedFrames = images;
    imageChanged();
}

void UIImageView::setAnimationDuration(double seconds) {
    duration = seconds;
    // Restarts, since the interval is fixed when the timer is made; the round begins again at the
    // first picture.
    if (beat) startAnimating();
}

const std::vector<Ref<UIImage>>& UIImageView::frames() const {
    return highlighted && !highlightedFrames.empty() ? highlightedFrames : normalFrames;
}

void UIImageView::startAnimating() {
    stopAnimating();
    if (frames().empty()) return;
    constexpr double usual = 1 / 30.0;
    // A duration of 2 seconds over 4 pictures gives 0.5 for each.
    const double interval = duration > 0 ? duration / double(frames().size()) : usual;
    beat = make<Timer>(interval, Timer::repeating, weakly(this, [](UIImageView& self) { self.showNextFrame(); }));
    setNeedsDisplay();
}

void UIImageView::showNextFrame() {
    ++framesShown;
    // The frames can run out in mid-animation, when the highlight goes and there are no normal
    // ones. With 4 pictures and 2 rounds it stops once framesShown is 8.
    if (frames().empty() || (rounds > 0 && framesShown >= frames().size() * std::size_t(rounds)))
        return stopAnimating();
    setNeedsDisplay();
}

void UIImageView::stopAnimating() {
    framesShown = 0;
    if (!beat) return;
    std::exchange(beat, nullptr)->invalidate();
    setNeedsDisplay();
}

void UIImageView::setContentMode(ContentMode next) {
    if (mode == next) return;
    mode = next;
    setNeedsDisplay();
}

CGSize UIImageView::intrinsicContentSize() const {
    return normal ? sizeOf(*normal) : UIView::intrinsicContentSize();
}

CGSize UIImageView::sizeThatFits(CGSize) const {
    return normal ? sizeOf(*normal) : CGSize();
}

void UIImageView::draw(CGContext& context, const CGRect& rect) {
    picture()->draw(context, placeOf(*picture(), rect, mode));
}

Ref<UIImage> UIImageView::shownImage() const {
    // framesShown counts on over the rounds, so it is wrapped: 7 with 3 pictures is index 1. That
    // also keeps the index in range when the highlight switches to a shorter list.
    if (beat && !frames().empty()) return frames()[framesShown % frames().size()];
    return highlighted && whenHighlighted ? whenHighlighted : normal;
}

Ref<UIImage> UIImageView::picture() const {
    const Ref<UIImage> image = shownImage();
    return image && image->isTemplate() ? image->withTintColor(tintColor()) : image;
}

void UIImageView::display() {
    const Ref<UIImage> image = picture();
    CALayer& shown = *layer();
    // A drawing from an earlier vector must not stay behind when a bitmap follows; the vector
    // branch clears the contents for the same reason.
    shown.setDrawing(nullptr);
    shown.setContentsGravity(ContentsGravity::resize);
    if (!image || bounds().isEmpty()) return shown.setContents(nullptr);
    if (image->capInsets() != UIEdgeInsets()) return UIView::display();
    if (image->vectorImage()) {
        shown.setContents(nullptr);
        return shown.setDrawing(std::make_shared<VectorDrawing>(image->vectorImage(), placeOf(*image, bounds(), mode)));
    }
    // Gravity places the whole bitmap and knows nothing of margins, so such pictures cannot be
    // handed over as plain contents.
    if (image->alignmentRectInsets() != UIEdgeInsets()) return UIView::display();
    shown.setContentsGravity(gravityOf(mode));
    shown.setContentsScale(image->scale());
    shown.setContents(upright(image)->cgImage());
}
