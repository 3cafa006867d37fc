/*
 * Draws strokes of ink into a bitmap. For each stroke, `wayOf` makes a dense, smooth path out of
 * the points that were seen, `Cover` collects how strongly that path covers each pixel, and
 * `paint` mixes the ink over what the target already holds. Strokes are painted in their order, so
 * later ones lie on top. Copies of a drawing share one constant list, and `transformed` changes a
 * copy of it.
 */
#include "platform/graphics/PKDrawing.h"

#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"

#include <QImage>

namespace {

// A hand moves in curves, but is only seen now and then: this is the way between the places where it was seen, in steps
// of two points. A mere dot stays one.
std::vector<PKStrokePoint> wayOf(const std::vector<PKStrokePoint>& seen) {
    std::vector<PKStrokePoint> way;
    // Past the end the last point is given again, so the end of a stroke needs no case of its own.
    // The result is a copy, which the references below keep alive.
    const auto at = [&](std::size_t place) { return seen[std::min(place, seen.size() - 1)]; };
    for (std::size_t i = 0; i < seen.size(); ++i) {
        const PKStrokePoint &before = at(i > 0 ? i - 1 : 0), &from = seen[i], &to = at(i + 1), &after = at(i + 2);
        // The direction at a point is half the way between its two neighbours. The next piece
        // leaves with the direction in which this one arrives, so the curve has no corner where
        // they meet.
        const CGPoint leaving = (to.location - before.location) * 0.5,
                      arriving = (after.location - from.location) * 0.5;
        // Points 9 apart get ceil(4.5) = 5 steps. At least one is needed for the last point, which
        // is at distance 0 from itself and would be missing otherwise.
        const int steps = int(std::clamp(std::ceil(distance(from.location, to.location) / 2), 1.0, 64.0));
        for (int step = 0; step < steps; ++step) {
            const double t = double(step) / steps, rest = 1 - t;
            // A cubic Hermite curve. Halfway, at t = 0.5, both ends count one half, `leaving` adds
            // an eighth and `arriving` takes an eighth away. t = 1 isn't reached, since the next
            // piece begins with that point.
            way.push_back({.location = from.location * ((1 + 2 * t) * rest * rest) + leaving * (t * rest * rest) +
                                       to.location * (t * t * (3 - 2 * t)) - arriving * (t * t * rest),
                           .width = from.width * rest + to.width * t,
                           .opacity = from.opacity * rest + to.opacity * t});
        }
    }
    return way;
}

CGRect boundsOf(const std::vector<PKStrokePoint>& way) {
    // A path without points keeps the null rectangle, by which `bounds` tells an empty drawing.
    CGRect bounds = CGRect::null();
    for (const PKStrokePoint& point : way) {
        const double radius = point.width / 2;
        bounds = bounds.union_(CGRect(point.location, {}).insetBy(-radius, -radius));
    }
    return bounds;
}

// How much ink each pixel gets from one stroke, which never covers itself twice.
class Cover {
public:
    Cover(int width, int height)
        : width(width)
        , height(height)
        , covers(std::size_t(width) * std::size_t(height)) {}

    // A piece of line with round ends, in pixels.
    void add(const PKStrokePoint& from, const PKStrokePoint& to) {
        // One pixel more than the larger radius leaves room for the soft edge.
        const double reach = std::max(from.width, to.width) / 2 + 1;
        const CGRect box =
            CGRect::fromEdges(std::min(from.location.x, to.location.x), std::min(from.location.y, to.location.y),
                              std::max(from.location.x, to.location.x), std::max(from.location.y, to.location.y))
                .insetBy(-reach, -reach)
                .intersection({0, 0, double(width), double(height)});
        if (box.isEmpty()) return;

        const CGPoint way = to.location - from.location;
        const double length = way.x * way.x + way.y * way.y;
        // `length` is the square of the length. For a dot it is 0, and `perLength` 0 then keeps t
        // at 0 in place of a division by zero, which leaves a circle around the first point.
        const float wayX = float(way.x), wayY = float(way.y), perLength = length > 0 ? float(1 / length) : 0;
        const float radius = float(from.width / 2), growth = float(to.width / 2) - radius;
        const float opacity = float(from.opacity), change = float(to.opacity) - opacity;
        const int left = int(box.minX()), right = int(std::ceil(box.maxX()));
        for (int y = int(box.minY()); y < int(std::ceil(box.maxY())); ++y) {
            float* row = covers.data() + std::size_t(y) * std::size_t(width);
            const float offX = float(0.5 - from.location.x), offY = float(y + 0.5 - from.location.y);
            for (int x = left; x < right; ++x) {
                const float across = float(x) + offX;
                // Where on the piece the nearest place to this pixel's centre lies. Cutting it to
                // 0…1 makes the ends round.
                const float t = std::min(std::max((across * wayX + offY * wayY) * perLength, 0.0f), 1.0f);
                const float here = radius + growth * t, dx = across - wayX * t, dy = offY - wayY * t;
                // How deep the centre lies inside the edge, plus half a pixel. With a radius of 3,
                // a centre 2.5 away gets 1, one 3 away 0.5 and one 3.5 away 0.
                const float inside = here + 0.5f - std::sqrt(dx * dx + dy * dy);
                // A line finer than a pixel is paler instead.
                const float cover = std::min(std::min(inside, here * 2), 1.0f) * (opacity + change * t);
                // The strongest cover stays and nothing is added up, or the places where pieces
                // overlap would be darker. Covers below zero lose to the 0 with which each pixel
                // begins.
                row[x] = std::max(row[x], cover);
            }
        }
    }

    const float* row(int y) const { return covers.data() + std::size_t(y) * std::size_t(width); }

private:
    const int width;
    const int height;
    std::vector<float> covers;
};

// The roughness of the paper, 0…1, always the same at the same place.
double grain(double x, double y) {
    // Mixes a corner of the grid into a number of 16 bits and brings it to 0…1. The arithmetic is
    // unsigned, as it has to wrap around.
    const auto at = [](int column, int row) {
        std::uint32_t mixed = std::uint32_t(column) * 0x9E3779B1u ^ std::uint32_t(row) * 0x85EBCA77u;
        mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
        return double((mixed ^ (mixed >> 12)) & 0xFFFF) / 0xFFFF;
    };
    // `floor`, since a cast would round towards zero: -0.3 belongs to column -1, with 0.7 across.
    const double left = std::floor(x), top = std::floor(y), across = x - left, down = y - top;
    const int column = int(left), row = int(top);
    // The four corners count by their nearness, so the grain changes without steps.
    return (at(column, row) * (1 - across) + at(column + 1, row) * across) * (1 - down) +
           (at(column, row + 1) * (1 - across) + at(column + 1, row + 1) * across) * down;
}

double inkOf(PKInkType type, double cover, CGPoint place) {
    switch (type) {
    case PKInkType::pen:
        return cover;
    case PKInkType::marker:
        return cover * 0.6;
    case PKInkType::pencil:
        // Grain takes away from the cover. Where it is 0.8, a full cover leaves (1.5 - 0.8) · 0.9
        // = 0.63, and a cover of 0.4 leaves nothing.
        return std::clamp(cover * 1.5 - grain(place.x * 1.4, place.y * 1.4), 0.0, 1.0) * 0.9;
    }
    return 0;
}

void paint(const PKStroke& stroke, const CGRect& rect, double scale, QImage& target) {
    std::vector<PKStrokePoint> way = wayOf(stroke.points);
    const CGRect all = boundsOf(way).offsetBy(-rect.origin.x, -rect.origin.y);
    // The stroke's box in pixels of the target, with one more on each side for soft edges, cut to
    // the picture. `Cover` is only as large as this.
    const CGRect touched = CGRect(all.origin * scale, all.size * scale)
                               .insetBy(-1, -1)
                               .intersection({0, 0, double(target.width()), double(target.height())})
                               .integral();
    if (touched.isEmpty()) return;
    const int left = int(touched.minX()), top = int(touched.minY());

    Cover cover(int(touched.width()), int(touched.height()));
    for (PKStrokePoint& point : way) {
        // From here on the points count in pixels from the corner of `touched`, as `Cover` does.
        point.location = (point.location - rect.origin) * scale - touched.origin;
        point.width *= scale;
    }
    // The last point is paired with itself, so that a single point still gives a dot.
    for (std::size_t i = 0; i < way.size(); ++i)
        cover.add(way[i], way[std::min(i + 1, way.size() - 1)]);

    const UIColor& color = stroke.ink.color;
    for (int y = 0; y < int(touched.height()); ++y) {
        auto* pixels = reinterpret_cast<QRgb*>(target.scanLine(top + y)) + left;
        const float* covers = cover.row(y);
        for (int x = 0; x < int(touched.width()); ++x) {
            if (covers[x] <= 0) continue;
            // Back to the drawing's own places, so that the grain stays where it is whichever part
            // of the drawing is shown.
            const CGPoint place = CGPoint{left + x + 0.5, top + y + 0.5} * (1 / scale) + rect.origin;
            const double ink = color.alpha() * inkOf(stroke.ink.type, double(covers[x]), place), rest = 1 - ink;
            // Ink over what lies beneath, in premultiplied colours. With ink 0.5, full red over a
            // clear pixel gives int(127.5 + 0.5) = 128, and alpha, whose own value is 1, gives the
            // same.
            const auto mixed = [&](double own, int beneath) { return int(own * ink * 255 + beneath * rest + 0.5); };
            pixels[x] = qRgba(mixed(color.red(), qRed(pixels[x])), mixed(color.green(), qGreen(pixels[x])),
                              mixed(color.blue(), qBlue(pixels[x])), mixed(1, qAlpha(pixels[x])));
        }
    }
}

} // namespace

PKDrawing::PKDrawing(std::vector<PKStroke> strokes)
    : shared(std::make_shared<const std::vector<PKStroke>>(std::move(strokes))) {}

const std::vector<PKStroke>& PKDrawing::strokes() const {
    // Lasts as long as the program, so that a reference can be given even without a list.
    static const std::vector<PKStroke> none;
    return shared ? *shared : none;
}

CGRect PKDrawing::bounds() const {
    CGRect bounds = CGRect::null();
    for (const PKStroke& stroke : strokes())
        bounds = bounds.union_(boundsOf(wayOf(stroke.points)));
    // Edges are soft.
    return bounds.isNull() ? CGRect() : bounds.insetBy(-0.5, -0.5).integral();
}

Ref<UIImage> PKDrawing::image(const CGRect& rect, double scale) const {
    // The small step back keeps rounding errors from adding a row: 100.0000001 stays 100, while
    // 100.5 becomes 101.
    const double width = std::ceil(rect.width() * scale - 0.001), height = std::ceil(rect.height() * scale - 0.001);
    if (!isBearable(width, height)) return nullptr;
    QImage picture(int(width), int(height), QImage::Format_ARGB32_Premultiplied);
    if (picture.isNull()) return nullptr;
    picture.fill(Qt::transparent);
    for (const PKStroke& stroke : strokes())
        paint(stroke, rect.standardized(), scale, picture);
    return make<UIImage>(make<CGImage>(std::move(picture)), scale);
}

PKDrawing PKDrawing::transformed(const CGAffineTransform& transform) const {
    // The root of the change in area, since a width is only one number: 2 times wider and 8 times
    // higher gives 4, turning alone gives 1.
    const double growth = std::sqrt(std::abs(transform.a * transform.d - transform.b * transform.c));
    std::vector<PKStroke> moved = strokes();
    for (PKStroke& stroke : moved) {
        for (PKStrokePoint& point : stroke.points) {
            point.location = applying(point.location, transform);
            point.width *= growth;
        }
    }
    return PKDrawing(std::move(moved));
}

bool PKDrawing::operator==(const PKDrawing& other) const {
    // The same list needs no comparison. No list and an empty list are equal, as `strokes` gives
    // an empty one for both.
    return (shared == other.shared || strokes() == other.strokes()) && foreign == other.foreign;
}
