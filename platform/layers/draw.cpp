/*
 * Turns a layer tree at one time into pixels, or into an answer about them. Each function works
 * out a transform and an area in pixels, has `prepare` make a scene from them, and then paints
 * that scene or just measures its steps. The bitmaps use the pixel numbers of the scene, not those
 * of the target, so results are moved to the target's corner at the end.
 */
#include "platform/layers/draw.h"

#include "platform/graphics/CGContext.h"
#include "platform/layers/paint.h"

#include <QImage>
#include <QPainter>

#include <cmath>
#include <cstring>
#include <stdexcept>

namespace {

// Where a region comes to lie in a picture.
struct View {
    QTransform toTarget;
    QRect area;

    // The part of it for which a target of that size has room.
    View within(QSize target) const { return {toTarget, {area.topLeft(), area.size().boundedTo(target)}}; }
};

View view(const CGRect& region, double scale) {
    // The pixels keep the numbers that they have in the picture of the whole tree, so that a part looks like that part.
    const double left = region.minX() * scale, top = region.minY() * scale;
    // The small slack absorbs rounding: a corner at 2.9999999999 counts as 3, and a width of
    // 3.0000000001 does not become 4.
    const QPoint corner(int(std::floor(left + 1e-6)), int(std::floor(top + 1e-6)));
    const QSize size(int(std::ceil(region.width() * scale - 1e-6)), int(std::ceil(region.height() * scale - 1e-6)));
    // Moves the region's corner onto a whole pixel. If it falls on 10.4, the corner pixel is 10
    // and everything shifts by -0.4.
    return {QTransform::fromScale(scale, scale) * QTransform::fromTranslate(corner.x() - left, corner.y() - top),
            {corner, size}};
}

} // namespace

void draw(const LayerTree& tree, double time, QImage& target, double scale, const CGRect& region, const Slots& slots) {
    if (target.format() != QImage::Format_ARGB32_Premultiplied)
        throw std::invalid_argument("layers are drawn on premultiplied ARGB");
    const auto [toTarget, area] = view(region, scale).within(target.size());
    if (area.isEmpty()) return;

    const Scene scene = prepare(tree, time, toTarget, area, slots);
    // Glass can make the scene larger than the wanted area. Only if its size equals that of the
    // target can the target's own memory be painted on; it is moved out here and handed back
    // below.
    const bool isWhole = scene.area.size() == target.size();
    Bitmap bitmap = painted(scene, scene.area, isWhole ? std::move(target) : QImage());
    if (isWhole) {
        target = std::move(bitmap.image);
        return;
    }
    // Copies only the wanted part, row by row, so pixels of the target beyond the region keep
    // their values.
    for (int y = 0; y < area.height(); ++y) {
        std::memcpy(target.scanLine(y), std::as_const(bitmap).at(area.left(), area.top() + y),
                    std::size_t(area.width()) * sizeof(Pixel));
    }
}

bool drawInFront(const LayerTree& tree, double time, double scale, const CGRect& region, const QString& slot,
                 const Ref<CGImage>& picture, const std::function<void(Bitmap& part)>& read,
                 const std::function<void(const Bitmap& part)>& write) {
    const auto [toTarget, area] = view(region, scale).within({picture->width(), picture->height()});
    const Scene scene = prepare(tree, time, toTarget, area, {{slot, picture}});
    // Has to be settled before any painting, as parts that were already written could not be taken
    // back.
    if (!liesOn(scene, *picture)) return false;
    paintInFront(scene, read, write);
    return true;
}

CGRect shownPart(const LayerTree& tree, double time, double scale, const CGRect& region) {
    const auto [toTarget, area] = view(region, scale);
    if (area.isEmpty()) return {};
    QRect shown;
    const Scene scene = prepare(tree, time, toTarget, area, {});
    // Steps may reach beyond the wanted area, so each is cut to it first.
    for (const Step& step : scene.steps)
        shown |= step.area & area;
    // Back from pixels to points: at scale 2, with the region at 10 and its area at 20, a step
    // that begins at pixel 26 gives 10 + 6 / 2 = 13.
    const QPoint corner = shown.topLeft() - area.topLeft();
    return {region.minX() + corner.x() / scale, region.minY() + corner.y() / scale, shown.width() / scale,
            shown.height() / scale};
}

void render(const LayerTree& tree, CGContext& context, double time) {
    context.paint(context.boundingBoxOfClip(), [&](QPainter& painter) {
        const QRect all(0, 0, painter.device()->width(), painter.device()->height());
        const QRect area =
            painter.hasClipping() ? all & painter.transform().mapRect(painter.clipBoundingRect()).toAlignedRect() : all;
        if (area.isEmpty()) return;
        const Scene scene = prepare(tree, time, painter.transform(), area, {});
        const Bitmap bitmap = painted(scene, area);
        // The bitmap is already in pixels of the device, and the transform would otherwise apply
        // twice.
        painter.resetTransform();
        painter.drawImage(area.topLeft(), bitmap.image);
    });
}

double alpha(const LayerTree& tree, double time, CGPoint point) {
    const QRect pixel(0, 0, 1, 1);
    // Puts the point in the middle of the only pixel that is painted, whose alpha is then the
    // answer.
    const QTransform toTarget = QTransform::fromTranslate(0.5 - point.x, 0.5 - point.y);
    const Scene scene = prepare(tree, time, toTarget, pixel, {});
    return double(*painted(scene, pixel, {}, true).at(0, 0) >> 24) / 255;
}
