/*
 * Stores how a picture was moved, turned and zoomed behind a crop window, and draws the part that
 * the window showed. applyCropInfo sizes its result by the image's own resolution, then repeats
 * the steps in the units of the view.
 */
#include "PhotoEditorKit/model/CropInfo.h"

#include "platform/foundation/Coder.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"

void CropRegion::fields(Coder& c) {
    c.required("topLeft", topLeft);
    c.required("topRight", topRight);
    c.required("bottomLeft", bottomLeft);
    c.required("bottomRight", bottomRight);
}

void CropInfo::fields(Coder& c) {
    c.required("translation", translation);
    c.required("rotation", rotation);
    c.required("scale", scale);
    c.required("cropSize", cropSize);
    c.required("imageViewSize", imageViewSize);
    c.lenient("cropRegion", cropRegion, CropRegion());
}

Ref<UIImage> applyCropInfo(const Ref<UIImage>& image, const CropInfo& crop) {
    const CGSize window = crop.cropSize, shown = crop.imageViewSize, whole = image->size();
    const double zoom = std::abs(crop.scale);
    // An image 4000 wide, shown at 400 behind a window of 200 and zoomed by 2, gives 4000 / 400 ×
    // 200 / 2 = 1000. The shown size and the scale are divisors and must not be 0.
    const CGSize size{std::round(whole.width / shown.width * window.width / zoom),
                      std::round(whole.height / shown.height * window.height / zoom)};
    return UIGraphicsImageRenderer(size, 1).image([&](CGContext& context) {
        context.scaleBy(size.width / window.width, size.height / window.height);
        // The origin goes to the middle of the window, so that turning and zooming happen around
        // the picture's centre. The translation comes before the rotation and so runs along the
        // window's axes, unscaled by the zoom.
        context.translateBy(window.width / 2, window.height / 2);
        context.translateBy(crop.translation.x, crop.translation.y);
        context.rotate(crop.rotation);
        context.scaleBy(crop.scale, crop.scale);
        image->draw(context, {-shown.width / 2, -shown.height / 2, shown.width, shown.height});
    });
}
