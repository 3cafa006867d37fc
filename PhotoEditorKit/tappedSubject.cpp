#include "PhotoEditorKit/tappedSubject.h"

#include "platform/filters/Blurs.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/ColorFilters.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/vision/ClickedThing.h"

bool isCutOff(const UIImage& subject, const CGRect& part, CGSize picture) {
    constexpr double much = 0.03;
    const QRect place = QRectF(part.minX(), part.minY(), part.width(), part.height()).toRect();
    const QImage thing = subject.cgImage()->pixels().convertToFormat(QImage::Format_Alpha8);
    const int right = thing.width() - 1, bottom = thing.height() - 1;
    int column[2] = {}, row[2] = {};
    for (int y = 0; y <= bottom; ++y) {
        column[0] += thing.constScanLine(y)[0] > 127;
        column[1] += thing.constScanLine(y)[right] > 127;
    }
    for (int x = 0; x <= right; ++x) {
        row[0] += thing.constScanLine(0)[x] > 127;
        row[1] += thing.constScanLine(bottom)[x] > 127;
    }
    return (place.left() > 0 && column[0] > much * bottom) ||
           (place.right() + 1 < int(picture.width) && column[1] > much * bottom) ||
           (place.top() > 0 && row[0] > much * right) ||
           (place.bottom() + 1 < int(picture.height) && row[1] > much * right);
}

Ref<UIImage> tappedSubject(const Ref<CGImage>& picture, CGPoint point, double growth) {
    const Ref<CGImage> thing = clickedThing(picture, point);
    if (!thing) return nullptr;
    const Ref<CIImage> mask = filters::maskToAlpha(make<CIImage>(thing));
    const double radius = growth * std::max(picture->width(), picture->height());
    const Ref<CIImage> grown = radius > 0 ? filters::morphologyMaximum(mask, radius) : mask;
    const Ref<CGImage> painted = CIContext().createCGImage(grown, mask->extent());
    return painted ? make<UIImage>(painted) : nullptr;
}
