/*
 * Fills outlines with smooth edges by computing how much of each pixel they cover. The function
 * fill cuts the visible area into strips and makes one Coverage for each; add turns outlines into
 * lines and notes where coverage changes from one pixel to the next, and filled sums these changes
 * along the rows into an image. All shapes must be added before that. The buffers pass from one
 * Coverage to the next on the same thread.
 */
#include "platform/graphics/Coverage.h"

#include "platform/graphics/ToQt.h"

#include <QBrush>
#include <QPainter>

namespace {

// What lies beyond the left and right edge is pushed together in a column that nobody sees.
constexpr int margin = 1;

// Curves become lines that stray from them by less than this part of a pixel.
constexpr double tolerance = 0.05;

// `bend` is the greatest second difference of the control points.
int pieces(double bend, double share) {
    // The error falls with the square of the number of pieces, hence the root. A bend of 20 and a
    // share of 0.25 give sqrt(100) = 10 pieces.
    return std::clamp(int(std::ceil(std::sqrt(bend * share / tolerance))), 1, 500);
}

double bend(CGPoint a, CGPoint b, CGPoint c) {
    // 0 if b lies halfway between a and c, where the curve is an evenly run line.
    const CGPoint second = a - b * 2 + c;
    return std::sqrt(second.x * second.x + second.y * second.y);
}

// What the brush paints on the covered pixels.
QImage filled(const QBrush& brush, const QTransform& toPixels, const QRect& area, Coverage& coverage) {
    QImage image(area.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.translate(-area.topLeft());
    painter.setTransform(toPixels, true);
    // The brush is laid out in the units of the painter, so the pixels are mapped back to them to
    // learn which rectangle covers the whole image.
    const QTransform back = painter.transform().inverted();
    painter.fillRect(back.mapRect(QRectF(image.rect())), brush);
    painter.resetTransform();
    // Keeps the paint only as far as the alpha of the coverage goes; the black itself does not
    // show.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationIn);
    painter.drawImage(0, 0, coverage.filled(0xFF000000));
    return image;
}

} // namespace

Coverage::Memory& Coverage::kept() {
    thread_local Memory memory;
    return memory;
}

// A row has two cells more than the margins need, as addLine clamps x to the width + 2 and may
// still write the cell after that. The buffers are taken out of the store, so a second Coverage
// alive at the same time gets its own.
Coverage::Coverage(const QRect& pixels)
    : area(pixels)
    , stride(std::size_t(pixels.width()) + 2 * margin + 2)
    , memory(std::exchange(kept(), {})) {
    memory.changes.assign(stride * std::size_t(pixels.height()), 0);
}

Coverage::~Coverage() {
    constexpr std::size_t enough = 1 << 19;
    // Up to 524288 numbers stay for the next one; larger buffers are freed with this object.
    if (memory.changes.capacity() <= enough) kept() = std::move(memory);
}

void Coverage::add(const CGPath& path, const CGAffineTransform& toPixels) {
    CGAffineTransform t = toPixels;
    t.tx += margin - area.x();
    t.ty -= area.y();
    // The sum is finite only if no part is infinite or NaN. Such a transform adds nothing.
    if (!std::isfinite(t.a + t.b + t.c + t.d + t.tx + t.ty)) return;
    CGPoint start, current;
    const auto lineTo = [&](CGPoint to) {
        addLine(current, to);
        current = to;
    };
    for (const CGPath::Element& element : path.elements()) {
        const CGPoint a = applying(element.points[0], t), b = applying(element.points[1], t);
        const CGPoint from = current;
        switch (element.kind) {
        case CGPath::Element::move:
            // An outline left open is closed first. Otherwise its changes would not cancel out,
            // and the rest of the row to its right would stay covered.
            lineTo(start);
            start = current = a;
            break;
        case CGPath::Element::line:
            lineTo(a);
            break;
        case CGPath::Element::quadCurve:
            // A quadratic curve strays from its chords by at most a quarter of the bend over the
            // square of the count; for a cubic one below it is three quarters of the larger bend.
            for (int i = 1, count = pieces(bend(from, a, b), 0.25); i <= count; ++i) {
                const double s = double(i) / count, r = 1 - s;
                lineTo(from * (r * r) + a * (2 * r * s) + b * (s * s));
            }
            break;
        case CGPath::Element::curve: {
            const CGPoint c = applying(element.points[2], t);
            for (int i = 1, count = pieces(std::max(bend(from, a, b), bend(a, b, c)), 0.75); i <= count; ++i) {
                const double s = double(i) / count, r = 1 - s;
                lineTo(from * (r * r * r) + a * (3 * r * r * s) + b * (3 * r * s * s) + c * (s * s * s));
            }
            break;
        }
        case CGPath::Element::close:
            lineTo(start);
        }
    }
    lineTo(start);
}

// The line changes the coverage of all that lies to its right, row by row.
void Coverage::addLine(CGPoint from, CGPoint to) {
    // A level line changes no coverage, and its slope would be a division by 0.
    if (from.y == to.y) return;
    // Lines down add and lines up take away, so that beyond the far side of a shape the sum is 0
    // again.
    const double direction = from.y < to.y ? 1 : -1;
    const CGPoint upper = from.y < to.y ? from : to, lower = from.y < to.y ? to : from;
    const double slope = (lower.x - upper.x) / (lower.y - upper.y), right = area.width() + 2 * margin;
    const int first = int(std::clamp(upper.y, 0.0, double(area.height())));
    const int last = int(std::clamp(lower.y + 1, 0.0, double(area.height())));
    for (int row = first; row < last; ++row) {
        const double top = std::max(upper.y, double(row)), bottom = std::min(lower.y, row + 1.0);
        // A line that ends exactly on the edge of a row does not reach into the next, though
        // `last` counts it.
        if (bottom <= top) break;
        const double height = direction * (bottom - top);
        // What lies left of the strip still counts for all pixels to its right, so it is moved to
        // the edge and not dropped.
        const double x1 = std::clamp(upper.x + (top - upper.y) * slope, 0.0, right);
        const double x2 = std::clamp(upper.x + (bottom - upper.y) * slope, 0.0, right);
        const double left = std::min(x1, x2), width = std::abs(x1 - x2);
        const auto column = std::size_t(left);
        float* cell = memory.changes.data() + std::size_t(row) * stride + column;
        const double start = left - double(column);
        // The piece stays within one pixel. Over a full row from x = 2.25 to 2.75, cells 2 and 3
        // each get 0.5: pixel 2 is half covered, those after it fully.
        if (start + width <= 1) {
            const double beyond = height * (start + width / 2);
            cell[0] += float(height - beyond);
            cell[1] += float(beyond);
            continue;
        }
        // From how much the piece of line covers up to the end of each pixel follows how much of each pixel it covers,
        // and from that the change.
        const double end = start + width;
        double before = 0, beforeThat = 0;
        // Goes on past the end until the change is 0 again. A full row from x = 0 to 2 gives sums
        // of 0.25, 1 and 2, thus changes of 0.25, 0.5 and 0.25, and pixels covered by 0.25, 0.75
        // and 1.
        for (double edge = 1; edge < end + 2; ++edge) {
            const double crossed = std::min(edge, end) - start;
            const double covered = height * (crossed * crossed / (2 * width) + std::max(edge - end, 0.0));
            *cell++ += float(covered - 2 * before + beforeThat);
            beforeThat = std::exchange(before, covered);
        }
    }
}

template <std::size_t count>
void Coverage::sumRows(std::size_t first, const Shades& shades) {
    const auto width = std::size_t(area.width());
    const float* change = memory.changes.data() + first * stride;
    std::uint32_t* pixel = memory.pixels.data() + first * width;
    float covered[count];
    // The sum starts with the margin, which holds all that was pushed in from the left.
    for (std::size_t row = 0; row < count; ++row)
        covered[row] = change[row * stride];
    change += margin;
    for (std::size_t column = 0; column < width; ++column) {
        for (std::size_t row = 0; row < count; ++row) {
            covered[row] += change[row * stride + column];
            // The sign only tells which way the outline runs, and overlapping shapes may add up to
            // more than 1. Half covered gives shade 128.
            pixel[row * width + column] = shades[std::size_t(std::min(std::abs(covered[row]), 1.0f) * 255 + 0.5f)];
        }
    }
}

QImage Coverage::filled(std::uint32_t color) {
    // The colour comes premultiplied, so all four parts shrink alike. The table saves these
    // divisions for each pixel.
    Shades shades;
    for (std::uint32_t alpha = 0; alpha < 256; ++alpha) {
        const auto part = [&](int shift) { return ((color >> shift & 255) * alpha + 127) / 255 << shift; };
        shades[alpha] = part(24) | part(16) | part(8) | part(0);
    }
    const std::size_t width = std::size_t(area.width()), height = std::size_t(area.height());
    // Old pixels need no clearing, since each one in use is written below.
    if (memory.pixels.size() < width * height) memory.pixels.resize(width * height);
    // Each sum waits for the one before, so four rows side by side take the time of one.
    constexpr std::size_t together = 4;
    std::size_t row = 0;
    for (; row + together <= height; row += together)
        sumRows<together>(row, shades);
    for (; row < height; ++row)
        sumRows<1>(row, shades);
    // The image borrows the buffer: it must be drawn before this Coverage goes away or is filled
    // again.
    return {reinterpret_cast<const std::uint8_t*>(memory.pixels.data()), area.width(), area.height(),
            qsizetype(4 * width), QImage::Format_ARGB32_Premultiplied};
}

void fill(QPainter& painter, std::span<const PlacedShape> shapes, const QBrush& brush) {
    const QTransform toPixels = painter.transform();
    // Other modes change what lies beside the shapes, too.
    if (painter.compositionMode() != QPainter::CompositionMode_SourceOver || !toPixels.isAffine()) {
        QPainterPath path;
        for (const PlacedShape& shape : shapes)
            path.addPath(toQt(shape.path.applying(shape.place)));
        path.setFillRule(Qt::WindingFill);
        painter.fillPath(path, brush);
        return;
    }
    // First the place of the shape, then the transform of the painter, which has to be read before
    // it is reset below.
    const auto inPixels = [&](const PlacedShape& shape) { return shape.place.concatenating(fromQt(toPixels)); };
    CGRect ink = CGRect::null();
    for (const PlacedShape& shape : shapes)
        ink = ink.union_(applying(shape.box, inPixels(shape)));
    if (ink.isNull()) return;
    QRectF visible = painter.viewport();
    if (painter.hasClipping()) visible &= toPixels.mapRect(painter.clipBoundingRect());
    const QRect area = (toQt(ink) & visible).toAlignedRect();
    if (area.isEmpty()) return;

    // In strips, so that giant letters need no more memory than others.
    painter.save();
    painter.resetTransform();
    // About 131072 pixels to a strip: 131 rows at a width of 1000, and at least one however wide
    // the area is.
    const int height = std::max((1 << 17) / area.width(), 1);
    for (int top = area.top(); top <= area.bottom(); top += height) {
        const QRect strip = area & QRect(area.left(), top, area.width(), height);
        Coverage coverage(strip);
        // The shapes of a strip share one coverage, so that a translucent colour does not get
        // darker where they overlap.
        for (const PlacedShape& shape : shapes) {
            const CGAffineTransform place = inPixels(shape);
            if (applying(shape.box, place).intersects(fromQt(QRectF(strip)))) coverage.add(shape.path, place);
        }
        // A single colour goes straight into the shades; other brushes have to be painted and then
        // cut to the coverage.
        const bool isPlain = brush.style() == Qt::SolidPattern;
        painter.drawImage(strip.topLeft(), isPlain ? coverage.filled(qPremultiply(brush.color().rgba()))
                                                   : filled(brush, toPixels, strip, coverage));
    }
    painter.restore();
}
