/*
 * Changes an image view in place, for the steps of ImageViewStyle that need more than a plain
 * setter.
 */
#include "OrvaneKit/ImageViewStyle.h"

#include <numbers>

void styling::setImageInsets(UIImageView& view, double inset) {
    // The insets belong to the image, so it has to be set first.
    if (view.image()) view.setImage(view.image()->withAlignmentRectInsets({inset, inset, inset, inset}));
}

void styling::turn(UIImageView& view, int degrees) {
    // Adds to the turn that the view already has: 90 twice makes 180.
    if (degrees == 90 || degrees == 180)
        view.setTransform(view.transform().rotatedBy(degrees * std::numbers::pi / 180));
}

void styling::castSoftShadow(UIImageView& view) {
    view.layer()->setShadowColor(UIColor::gray(0, 0.09));
    view.layer()->setShadowOffset({0, 4});
    view.layer()->setShadowOpacity(1);
    view.layer()->setShadowRadius(4);
}
