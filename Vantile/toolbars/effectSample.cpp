/*
 * Renders a small picture with an effect applied and decides how such a picture lies in its cell.
 * The source is shrunk before the effect sees it, the pixels are drawn on a background queue, and
 * only the finished image goes back to the main queue.
 */
#include "Vantile/toolbars/effectSample.h"

#include "PellamFoundation/Images.h"
#include "Vantile/items/FilterBasicInfo.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/CIImage.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/graphics/UIViewContentMode.h"

#include <QImage>

#include <algorithm>

void makeEffectSample(const FilterBasicInfo& effect, const Ref<UIImage>& source, double side,
                      std::function<void(const Ref<UIImage>&)> made) {
    static constexpr double screenScale = 2;
    const double shorter = std::min(source->size().width, source->size().height) * source->scale();
    // Measured in pixels: a side of 60 and a shorter edge of 1200 give 2 * 60 / 1200 = 0.1. The
    // inner max avoids a division by zero, and the outer min keeps small pictures from being
    // enlarged.
    const double scale = std::min(1.0, screenScale * side / std::max(shorter, 1.0));
    const Ref<CIImage> small = make<CIImage>(source->cgImage())->transformed(CGAffineTransform::scale(scale, scale));
    const Ref<CIImage> changed = effect.apply(small);
    if (!changed) return;
    DispatchQueue::global().async([made = std::move(made), changed] {
        const Ref<CGImage> pixels = CIContext().createCGImage(changed, changed->extent());
        if (!pixels) return;
        DispatchQueue::main().async([made, pixels] { made(make<UIImage>(pixels, screenScale)); });
    });
}

UIViewContentMode sampleMode(const Ref<UIImage>& sample) {
    const Ref<CGImage> picture = sample ? sample->cgImage() : nullptr;
    if (!picture) return UIViewContentMode::scaleAspectFill;
    const double ratio = aspectRatio(sample);
    const QImage& pixels = picture->pixels();
    const bool hasClearCorner =
        qAlpha(pixels.pixel(0, 0)) < 255 || qAlpha(pixels.pixel(pixels.width() - 1, pixels.height() - 1)) < 255;
    // Taking the larger of the ratio and its inverse treats tall and wide alike: 0.4 counts as 2.5
    // and is shown whole.
    return hasClearCorner || std::max(ratio, 1 / ratio) > 2 ? UIViewContentMode::scaleAspectFit
                                                            : UIViewContentMode::scaleAspectFill;
}
