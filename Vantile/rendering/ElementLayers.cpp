/*
 * Turns the stored settings of an element into properties of its layers: contents, tint,
 * animation, mask, shadow, corners and glass. Pictures are tinted and set upright before their
 * pixels reach a layer, because a CGImage carries no orientation of its own. Outlines come from
 * `outlineImage`: `shapeMask` grows its shape with it, and `outlineAnimation` has it run on one
 * frame after another. The functions keep nothing between calls, so a changed setting shows only
 * once its function is called again.
 */
#include "Vantile/rendering/ElementLayers.h"

#include "PellamFoundation/Images.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/document/EditorGroupModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/ElementImages.h"
#include "Vantile/items/Backdrop.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/items/CompositionFilterInfo.h"
#include "Vantile/items/GlassinessInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/UIBackdropView.h"
#include "animated-image/ImageAnimationCache.h"
#include "animated-image/ZqImage.h"
#include "gradients/Tinting.h"
#include "platform/filters/Blurs.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/ColorFilters.h"
#include "platform/filters/Compositing.h"
#include "platform/layers/CAShapeLayer.h"

#include <algorithm>
#include <cmath>

namespace {

// Outlines a frame only when it is asked for; durations, loop count and frame order are passed
// through from the source.
class OutlinedFrames final : public Object, public ZqAnimatedImage {
public:
    OutlinedFrames(const Ref<UIImage>& image, const UIColor& color, double radius)
        : frames(ownDecoder(image))
        , width(image->size().width)
        , color(color)
        , radius(radius) {}

    int animatedImageFrameCount() const override { return frames->animatedImageFrameCount(); }
    int animatedImageLoopCount() const override { return frames->animatedImageLoopCount(); }
    // By this, players tell what takes too long for a screen. An outline takes as long as several frames.
    qint64 animatedImageBytesPerFrame() const override { return 4 * frames->animatedImageBytesPerFrame(); }
    double animatedImageDurationAtIndex(int index) const override {
        return frames->animatedImageDurationAtIndex(index);
    }
    int animatedImageFirstNeededAtIndex(int index) const override {
        return frames->animatedImageFirstNeededAtIndex(index);
    }
    Ref<UIImage> animatedImageFrameAtIndex(int index) const override {
        // A radius of 30 on a picture 600 wide becomes 15 on a frame 300 wide, so the rim keeps
        // its proportion. A missing frame or outline gives null.
        const Ref<UIImage> frame = frames->animatedImageFrameAtIndex(index);
        // It may have fewer pixels than the picture.
        const auto outline = frame ? outlineImage(frame, color, radius * frame->size().width / width) : nullptr;
        return outline ? make<UIImage>(outline) : nullptr;
    }

private:
    // Whoever plays the picture itself reads on from frame to frame, and would have to go back each time.
    static Ref<ZqAnimatedImage> ownDecoder(const Ref<UIImage>& image) {
        // Decodes the file's data a second time. If the picture is no `ZqImage`, or its data gives
        // no image, the picture itself is the source.
        const auto file = as<ZqImage>(image);
        const auto own = file ? ZqImage::fromData(file->animatedImageData()) : nullptr;
        return own ? Ref<ZqAnimatedImage>(own) : as<ZqAnimatedImage>(image);
    }

    const Ref<ZqAnimatedImage> frames;
    const double width;
    const UIColor color;
    const double radius;
};

} // namespace

// A backdrop gives its colour even to a moving picture, a sticker only to a still one, and other
// items give none.
std::optional<Gradient> tint(const Ref<ItemIdentifiable>& item, const Ref<UIImage>& picture) {
    if (const auto backdrop = as<Backdrop>(item)) return backdrop->tintColor;
    const auto sticker = as<Sticker>(item);
    return sticker && !isMoving(picture) ? sticker->tintColor.get() : std::nullopt;
}

// Without a picture the contents are cleared and the scale returns to 1, so nothing of an earlier
// picture stays behind.
void showPicture(CALayer& layer, const Ref<UIImage>& picture, const Ref<ItemIdentifiable>& item) {
    const Ref<UIImage> shown = picture ? upright(tinted(picture, tint(item, picture))) : nullptr;
    layer.setContents(shown ? shown->cgImage() : nullptr);
    layer.setContentsScale(shown ? shown->scale() : 1);
}

void playFrames(CALayer& layer, const ImageAnimation& frames, const Ref<ItemIdentifiable>& item) {
    const auto sticker = as<Sticker>(item);
    // The repeat count and duration are set on a copy, which leaves the animation held by `frames`
    // as it was.
    const auto animation = frames.animation->copy();
    animation->repeatCount = sticker ? sticker->repeatCount.get() : HUGE_VAL;
    // At speed 2, frames that last 3 seconds in all are played in 1.5.
    animation->duration = frames.totalTime / (sticker ? sticker->animationSpeed.get() : 1);
    layer.add(*animation, frameAnimation);
}

// Spreads the opaque parts by the radius, then lays the colour over the result. With a radius of 0
// the picture is merely filled with the colour.
Ref<CGImage> outlineImage(const Ref<UIImage>& image, const UIColor& color, double radius) {
    const Ref<UIImage> picture = upright(image);
    if (!picture->cgImage()) return nullptr;
    auto grown = make<CIImage>(picture->cgImage());
    if (radius > 0) {
        // Around hair and fur a cut-out leaves a breath of its ground, which is not to be outlined as well.
        constexpr float faint = 0.2f, contrast = 1 / (1 - 2 * faint);
        // An alpha a becomes (a − 0.2) / 0.6: 0.2 falls to 0, 0.5 stays as it is, and 0.8 already
        // reaches 1.
        filters::ColorMatrix clearer{.alpha = {0, 0, 0, contrast}, .bias = {0, 0, 0, -faint * contrast}};
        // Under a colour that covers them, the picture's own need not grow, which is most of the work.
        if (color.alpha() == 1) clearer.red = clearer.green = clearer.blue = {};
        // The radius is in points and the filter counts pixels: 10 points at scale 2 are 20.
        grown = filters::morphologyMaximum(filters::colorMatrix(grown, clearer), radius * picture->scale());
    }
    // Source atop keeps the alpha of `grown`, so the colour shows only where the shape is. A plain
    // colour has no edges, hence the picture is cut to the extent of `grown`.
    const auto colored = filters::blended(CGBlendMode::sourceAtop, make<CIImage>(color), grown);
    return make<CIContext>()->createCGImage(colored, grown->extent());
}

ImageAnimation outlineAnimation(const Ref<UIImage>& image, const UIColor& color, double radius,
                                std::function<void()> arrived) {
    return imageAnimation(make<OutlinedFrames>(image, color, radius), 1, 1, std::move(arrived));
}

bool shapeMask(CAShapeLayer& mask, const BaseAdditionalInfo& settings, CGSize box, double outline) {
    const Ref<Sticker> sticker = settings.mask;
    // A hidden mask counts as none. The function then returns before it has touched the layer.
    Ref<UIImage> shape = sticker && !settings.maskIsHidden ? sticker->shape() : nullptr;
    if (!shape) return false;
    if (settings.maskIsInverted) shape = sticker->invertedImage();
    if (shape && outline > 0) {
        // Any opaque colour would do, since only the alpha of a mask counts.
        const auto grown = outlineImage(shape, UIColor::white(), outline);
        shape = grown ? make<UIImage>(grown) : nullptr;
    }
    mask.setContents(shape ? upright(shape)->cgImage() : nullptr);
    const CGRect frame = aspectFitRect({{}, box}, shape ? aspectRatio(shape) : 1);
    mask.setFrame(frame);
    if (!settings.maskIsInverted) {
        // A path left from an inverted mask would go on filling everything around the shape.
        mask.setPath(std::nullopt);
        return true;
    }
    // All around the picture is seen, wherever the mask is moved to. The hole is a little smaller than the picture, so
    // that no gap shows.
    constexpr double farAway = 10536;
    CGPath around;
    around.append(CGPath::rect(CGRect({}, box).insetBy(-farAway, -farAway)));
    // With the even-odd rule, what lies in both rectangles stays unfilled, and there the contents
    // alone decide. For a picture of 200 by 100 the hole runs from 1, 1 to 199, 99 before it is
    // rounded.
    around.append(CGPath::rect(roundedInward(CGRect({}, frame.size).insetBy(1, 1))));
    mask.setPath(around);
    mask.setFillRule(FillRule::evenOdd);
    return true;
}

CATransform3D maskTransform(const CATransform3D& transform, CGSize stored, CGSize shown) {
    CATransform3D result = transform;
    // Only the shift is converted; turn and size stay. A shift of 20 stored for a width of 100
    // becomes 60 at a width of 300. An empty stored side is skipped, as it would be a divisor.
    if (stored.width > 0) result.m41 *= shown.width / stored.width;
    if (stored.height > 0) result.m42 *= shown.height / stored.height;
    return result;
}

void castShadow(CALayer& layer, const BaseAdditionalInfo& settings, double scale) {
    layer.setShadowOpacity(settings.shadowEnabled ? settings.shadowOpacity.get() : 0);
    // Opacity 0 hides the shadow by itself, so its other properties may keep old values.
    if (!settings.shadowEnabled) return;
    layer.setShadowColor(settings.shadowColor->color);
    layer.setShadowOffset(settings.shadowOffset * scale);
    layer.setShadowRadius(settings.shadowRadius * scale);
}

double folderScale(const EditorPreviewModel& element) {
    const Ref<EditorGroupModel> folder = element.group.lock();
    return folder ? decomposed(folder->transform).scale[0] : 1;
}

void showGlass(UIBackdropView& pane, UIView& holder, const Ref<GlassinessInfo>& info, const Ref<CALayer>& shape,
               double pageScale) {
    // The shape moves in it, and has an outline and a shadow. No more is painted than that.
    constexpr double farAway = 10000;
    // The bounds reach equally far to all sides of zero, and their middle lies on the holder's
    // origin. Coordinates in the pane therefore equal those in the holder, and `shape` needs no
    // conversion.
    pane.setBounds(CGRect().insetBy(-farAway, -farAway));
    pane.setCenter({});
    pane.setGlassinessInfo(info, pageScale);
    pane.layer()->setMask(shape);
    // Light that shines out from behind the glass, all round.
    const bool isClear = info->materialType == GlassinessInfo::MaterialType::materialClearGlass;
    holder.layer()->setShadowOpacity(isClear ? 1 : 0);
    holder.layer()->setShadowColor(UIColor::white());
    holder.layer()->setShadowOffset({});
    holder.layer()->setShadowRadius(pageScale);
}

void roundCorners(CALayer& layer, double radius, CGSize size) {
    // A radius of 0.5 on a layer of 200 by 100 gives 50, which makes its short ends half circles.
    layer.setCornerRadius(radius * std::min(size.width, size.height));
    layer.setMasksToBounds(radius > 0);
}

QString compositingFilter(const CompositionFilterInfo& info) {
    return info.isActive() ? rawValue(info.compositionType) : QString();
}
