#pragma once

#include "OrvaneKit/GestureActions.h"
#include "OrvaneKit/ImagePreview.h"
#include "OrvaneKit/ViewStyle.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIImageView.h"

namespace styling {

void setImageInsets(UIImageView& view, double inset);
// Only by a quarter or half a turn; other angles change nothing.
void turn(UIImageView& view, int degrees);
void castSoftShadow(UIImageView& view);

template <class Style>
class ImageViewStyle : public ViewStyle<Style> {
public:
    Style image(const Ref<UIImage>& image) const { return this->with(&UIImageView::setImage, image); }
    Style highlightedImage(const Ref<UIImage>& image) const {
        return this->with(&UIImageView::setHighlightedImage, image);
    }
    // Pictures that follow each other once the view starts animating. A duration of 0 is a thirtieth of a second for
    // each, a count of 0 for ever.
    Style animationImages(const std::vector<Ref<UIImage>>& images) const {
        return this->with(&UIImageView::setAnimationImages, images);
    }
    Style highlightedAnimationImages(const std::vector<Ref<UIImage>>& images) const {
        return this->with(&UIImageView::setHighlightedAnimationImages, images);
    }
    Style animationDuration(double seconds) const { return this->with(&UIImageView::setAnimationDuration, seconds); }
    Style animationRepeatCount(int count) const { return this->with(&UIImageView::setAnimationRepeatCount, count); }
    // Of the asset catalogue, or else a symbol.
    Style imageNamed(const QString& name) const { return image(UIImage::named(name)); }
    Style systemImage(const QString& name, double pointSize, UIImageSymbolWeight weight,
                      UIImageSymbolScale scale) const {
        return image(UIImage::system(name, {pointSize, weight, scale}));
    }
    // With room around the symbol.
    Style systemImage(const QString& name, double pointSize, UIImageSymbolWeight weight, UIImageSymbolScale scale,
                      double inset) const {
        return systemImage(name, pointSize, weight, scale)
            .contentMode(UIViewContentMode::scaleAspectFit)
            .imageInsets(inset);
    }
    Style imageInsets(double inset) const { return this->with(&styling::setImageInsets, inset); }
    Style contentMode(UIViewContentMode mode) const { return this->with(&UIImageView::setContentMode, mode); }

    Style rotate(int degrees) const { return this->with(&styling::turn, degrees); }
    Style softShadow() const { return this->with(&styling::castSoftShadow); }

    // A tap shows the image alone on the screen.
    Style previewImageOnTap() const {
        return this->with([](UIImageView& view) { ::previewImageOnTap(view); });
    }
    // Ends the chain.
    Ref<UITapGestureRecognizer> tap(std::function<void()> callback, int taps = 1, int touches = 1) const {
        return addTapGesture(
            *static_cast<const Style&>(*this).base,
            [callback = std::move(callback)](UITapGestureRecognizer&) { callback(); }, taps, touches);
    }
};

} // namespace styling
