#include "platform/ui/UIImageView.h"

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

void UIImageView::setImage(const Ref<UIImage>& image) {
    if (normal == image) return;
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
    return highlighted && whenHighlighted ? whenHighlighted : normal;
}

Ref<UIImage> UIImageView::picture() const {
    const Ref<UIImage> image = shownImage();
    return image && image->isTemplate() ? image->withTintColor(tintColor()) : image;
}

void UIImageView::display() {
    const Ref<UIImage> image = picture();
    CALayer& shown = *layer();
    shown.setDrawing(nullptr);
    shown.setContentsGravity(ContentsGravity::resize);
    if (!image || bounds().isEmpty()) return shown.setContents(nullptr);
    if (image->capInsets() != UIEdgeInsets()) return UIView::display();
    if (image->vectorImage()) {
        shown.setContents(nullptr);
        return shown.setDrawing(std::make_shared<VectorDrawing>(image->vectorImage(), placeOf(*image, bounds(), mode)));
    }
    if (image->alignmentRectInsets() != UIEdgeInsets()) return UIView::display();
    shown.setContentsGravity(gravityOf(mode));
    shown.setContentsScale(image->scale());
    shown.setContents(upright(image)->cgImage());
}
