#include "PhotoEditorKit/tappedSubject.h"

#include "platform/filters/Blurs.h"
#include "platform/filters/CIContext.h"
#include "platform/filters/ColorFilters.h"
#include "platform/foundation/Error.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/media/CVPixelBuffer.h"
#include "platform/vision/SubjectMask.h"
#include "platform/vision/VNGenerateForegroundInstanceMaskRequest.h"

namespace {

// Its number; 0 is the ground.
int thingAt(const VNInstanceMaskObservation& things, CGPoint point) {
    const QImage labels = things.instanceMask()->image()->pixels();
    return labels.constScanLine(
        std::clamp(int(point.y * labels.height()), 0,
                   labels.height() - 1))[std::clamp(int(point.x * labels.width()), 0, labels.width() - 1)];
}

struct Look {
    // At what was found there.
    Look(const Ref<CGImage>& picture, const Ref<CGImage>& mask)
        : handler(picture)
        , things(mask ? make<VNInstanceMaskObservation>(mask) : nullptr) {}
    explicit Look(const Ref<CGImage>& picture)
        : handler(picture) {
        const auto request = make<VNGenerateForegroundInstanceMaskRequest>();
        try {
            handler.perform({request});
        } catch (const Error&) {
            return;
        }
        if (!request->results().empty()) things = request->results().front();
    }

    Ref<CGImage> thingUnder(CGPoint point) const {
        const int thing = things ? thingAt(*things, point) : 0;
        return thing == 0 ? nullptr : things->scaledMask({thing}, handler)->image();
    }
    // With their rims, of which each look sees a little more or less.
    QImage all() const {
        if (!things) return {};
        const auto mask = make<CIImage>(things->scaledMask(things->allInstances(), handler)->image());
        const double rim = 0.012 * std::max(mask->extent().width(), mask->extent().height());
        const Ref<CGImage> grown = CIContext().createCGImage(filters::morphologyMaximum(mask, rim), mask->extent());
        return grown ? grown->pixels().convertToFormat(QImage::Format_Grayscale8) : QImage();
    }

    VNImageRequestHandler handler;
    Ref<VNInstanceMaskObservation> things;
};

// Whether it goes on beyond a side where the picture does, too.
bool isCutOff(const QImage& thing, const QRect& place, QSize picture) {
    constexpr double much = 0.03;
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
           (place.right() + 1 < picture.width() && column[1] > much * bottom) ||
           (place.top() > 0 && row[0] > much * right) ||
           (place.bottom() + 1 < picture.height() && row[1] > much * right);
}

// A horse beside its rider is overlooked until one comes closer, and a walker on a far hill until one comes very near.
// What was seen from afar, `others`, is no part of it.
Ref<CGImage> thingSeenFromNear(const Ref<CGImage>& picture, CGPoint point, const QImage& others) {
    const QSize size(int(picture->width()), int(picture->height()));
    const QPoint tapped(std::clamp(int(point.x * size.width()), 0, size.width() - 1),
                        std::clamp(int(point.y * size.height()), 0, size.height() - 1));
    for (const double part : {0.35, 0.5, 0.7, 0.15}) {
        const int side = int(part * std::max(size.width(), size.height()));
        const QSize seen = size.boundedTo({side, side});
        const QRect place(QPoint(std::clamp(tapped.x() - seen.width() / 2, 0, size.width() - seen.width()),
                                 std::clamp(tapped.y() - seen.height() / 2, 0, size.height() - seen.height())),
                          seen);
        const auto near = picture->cropping(CGRect(place.x(), place.y(), place.width(), place.height()));
        const CGPoint there{double(tapped.x() - place.x()) / place.width(),
                            double(tapped.y() - place.y()) / place.height()};
        const auto found = near ? Look(near).thingUnder(there) : nullptr;
        if (!found || isCutOff(found->pixels(), place, size)) continue;
        QImage whole(size, QImage::Format_Grayscale8);
        whole.fill(0);
        const QImage thing = found->pixels();
        for (int y = 0; y < thing.height(); ++y) {
            uchar* row = whole.scanLine(place.y() + y) + place.x();
            std::copy_n(thing.constScanLine(y), thing.width(), row);
            if (others.isNull()) continue;
            const uchar* elsewhere = others.constScanLine(place.y() + y) + place.x();
            for (int x = 0; x < thing.width(); ++x)
                row[x] = std::min(row[x], uchar(255 - elsewhere[x]));
        }
        if (whole.constScanLine(tapped.y())[tapped.x()] > 127) return make<CGImage>(whole);
    }
    return nullptr;
}

} // namespace

bool isCutOff(const UIImage& subject, const CGRect& part, CGSize picture) {
    const QRect place = QRectF(part.minX(), part.minY(), part.width(), part.height()).toRect();
    return isCutOff(subject.cgImage()->pixels().convertToFormat(QImage::Format_Alpha8), place,
                    QSize(int(picture.width), int(picture.height)));
}

Ref<UIImage> tappedSubject(const Ref<CGImage>& picture, CGPoint point, double growth) {
    const Look look(picture);
    Ref<CGImage> thing = look.thingUnder(point);
    if (thing) {
        if (const auto alone = maskOfThingAlone(picture, thing, point)) thing = alone;
    }
    // A passer-by, whom somebody wants to erase.
    if (!thing) thing = Look(picture, maskBehindSubject(picture)).thingUnder(point);
    if (!thing) thing = thingSeenFromNear(picture, point, look.all());
    if (!thing) return nullptr;
    const Ref<CIImage> mask = filters::maskToAlpha(make<CIImage>(thing));
    const double radius = growth * std::max(picture->width(), picture->height());
    const Ref<CIImage> grown = radius > 0 ? filters::morphologyMaximum(mask, radius) : mask;
    const Ref<CGImage> painted = CIContext().createCGImage(grown, mask->extent());
    return painted ? make<UIImage>(painted) : nullptr;
}
