/*
 * Shows an image moved, scaled, turned or in perspective by leading each pixel of the result back
 * to a place in the original. A transform takes one of three ways: shifts by whole pixels reuse
 * them, films are drawn from their bitmap, and the rest is sampled through a projection, from a
 * halved copy if it shrinks enough. Recipes with an input announce the area that they read, and
 * drawing must ask for the same one. Transforms in a row are merged and start again from the first
 * image, so that pixels are not sampled twice.
 */
#include "platform/filters/Placement.h"

#include "platform/filters/EachPixel.h"
#include "platform/filters/Edges.h"
#include "platform/filters/Recipe.h"
#include "platform/filters/Sampler.h"
#include "platform/graphics/Blend.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/PictureSource.h"

#include <array>
#include <numbers>

namespace filters {

namespace {

// Leads a place in the result back to the one in the image: (x, y, 1) times the matrix, divided by the third component.
struct Projection {
    std::array<std::array<double, 3>, 3> rows{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};

    static Projection of(const CGAffineTransform& t) { return {{{{t.a, t.b, 0}, {t.c, t.d, 0}, {t.tx, t.ty, 1}}}}; }

    // First this one, then `next`.
    Projection then(const Projection& next) const {
        Projection result;
        for (std::size_t i = 0; i < 3; ++i) {
            for (std::size_t j = 0; j < 3; ++j)
                result.rows[i][j] =
                    rows[i][0] * next.rows[0][j] + rows[i][1] * next.rows[1][j] + rows[i][2] * next.rows[2][j];
        }
        return result;
    }

    CGPoint operator()(CGPoint p) const {
        const auto sum = [&](std::size_t j) { return p.x * rows[0][j] + p.y * rows[1][j] + rows[2][j]; };
        return {sum(0) / sum(2), sum(1) / sum(2)};
    }

    // How far one goes in the image for each pixel of the result.
    CGSize stepAt(CGPoint p) const {
        // Turned images mix the directions, so the steps to the right and below both count. At
        // half size the result is (2, 2).
        const CGPoint here = (*this)(p), right = (*this)({p.x + 1, p.y}), below = (*this)({p.x, p.y + 1});
        return {std::hypot(right.x - here.x, below.x - here.x), std::hypot(right.y - here.y, below.y - here.y)};
    }

    // The pixels around the places that belong to an area.
    Area around(const Area& area) const {
        // The four corners suffice as long as the divisor keeps its sign over the area, since
        // straight lines then stay straight. The extra pixel at the end leaves room for blending
        // between neighbours.
        double left = 1e30, top = 1e30, right = -1e30, bottom = -1e30;
        for (const CGPoint corner : {CGPoint(area.left, area.top), CGPoint(area.right, area.top),
                                     CGPoint(area.right, area.bottom), CGPoint(area.left, area.bottom)}) {
            const CGPoint place = (*this)(corner);
            left = std::min(left, place.x);
            top = std::min(top, place.y);
            right = std::max(right, place.x);
            bottom = std::max(bottom, place.y);
        }
        return Area::covering(CGRect::fromEdges(left, top, right, bottom)).grownBy(1, 1);
    }
};

Pixels sampled(const Pixels& source, const Area& area, const Projection& toImage, const CGRect& edges) {
    // Small numbers keep their fractions: both areas count from their own corners.
    const Area& seen = source.area();
    // Multiplied in double and cut to float afterwards. At 100000 a float has steps of 1/128,
    // which would show in the sampling.
    const Projection local = Projection::of(CGAffineTransform::translation(area.left, area.top))
                                 .then(toImage)
                                 .then(Projection::of(CGAffineTransform::translation(-seen.left, -seen.top)));
    const auto m = [&](std::size_t i, std::size_t j) { return float(local.rows[i][j]); };
    const float xx = m(0, 0), xy = m(0, 1), xw = m(0, 2), yx = m(1, 0), yy = m(1, 1), yw = m(1, 2), x0 = m(2, 0),
                y0 = m(2, 1), w0 = m(2, 2);
    const Sampler sampler(source);

    Pixels result = Pixels::like(source, Area{0, 0, area.width(), area.height()});
    const CGSize step = local.stepAt({area.width() / 2.0, area.height() / 2.0});
    // Half a step from the border the coverage below reaches 1, so within this rectangle nothing
    // fades.
    const CGRect inside = edges.offsetBy(-seen.left, -seen.top).insetBy(step.width / 2, step.height / 2);
    const CGRect shown = [&] {
        CGRect all = CGRect::null();
        for (const CGPoint corner :
             {CGPoint(0.5, 0.5), CGPoint(area.width() - 0.5, 0.5), CGPoint(area.width() - 0.5, area.height() - 0.5),
              CGPoint(0.5, area.height() - 0.5)})
            all = all.union_(CGRect(local(corner), {}));
        return all;
    }();
    const bool isInside = shown.minX() >= inside.minX() - 1e-3 && shown.minY() >= inside.minY() - 1e-3 &&
                          shown.maxX() <= inside.maxX() + 1e-3 && shown.maxY() <= inside.maxY() + 1e-3;
    // Without perspective the divisor is 1, and inside the edges the coverage is too, so both are
    // spared.
    if (isInside && xw == 0 && yw == 0) {
        eachPlace(result, [=](float x, float y, Color) { return sampler(xx * x + yx * y + x0, xy * x + yy * y + y0); });
    } else {
        // A pixel at the edge counts as far as the image reaches into it.
        const float left = float(edges.minX() - seen.left), top = float(edges.minY() - seen.top),
                    right = float(edges.maxX() - seen.left), bottom = float(edges.maxY() - seen.top),
                    perX = float(1 / std::max(step.width, 1e-6)), perY = float(1 / std::max(step.height, 1e-6));
        // Coverage lowers alpha at the border, so the flag taken over from the source may not
        // stand there.
        result.isOpaque = source.isOpaque && isInside;
        eachPlace(result, [=](float x, float y, Color) {
            const float w = 1 / (xw * x + yw * y + w0);
            const float u = (xx * x + yx * y + x0) * w, v = (xy * x + yy * y + y0) * w;
            // At a step of 1, a place 0.25 inside the left edge counts 0.75, one on the edge 0.5
            // and one 0.5 outside it 0.
            const float coverage = held((u - left) * perX + 0.5f, 0, 1) * held((right - u) * perX + 0.5f, 0, 1) *
                                   held((v - top) * perY + 0.5f, 0, 1) * held((bottom - v) * perY + 0.5f, 0, 1);
            const Color c = sampler(u, v);
            return Color{c.red * coverage, c.green * coverage, c.blue * coverage, c.alpha * coverage};
        });
    }
    result.move(area.left, area.top);
    return result;
}

Recipe projected(const Ref<CIImage>& image, const Projection& toImage, const CGRect& extent) {
    // An image that shrinks to less than half is halved beforehand, or most of its pixels would not count.
    const CGRect& edges = image->extent();
    const CGSize step = toImage.stepAt({extent.midX(), extent.midY()});
    // Rounds to the nearest power of two: a step of 3 gives 2 halvings, which leaves 0.75 cells
    // for each pixel, and 1.2 gives none. NaN and 0 fail the comparison and so stay out of the
    // logarithm.
    const auto halvings = [](double pixels) {
        return pixels > std::numbers::sqrt2 ? int(std::lround(std::log2(pixels))) : 0;
    };
    const int across = std::min(halvings(step.width), 8), down = std::min(halvings(step.height), 8);
    const bool isReduced = across > 0 || down > 0;
    const CGAffineTransform toCells = CGAffineTransform::scale(std::ldexp(1, -across), std::ldexp(1, -down));
    const Projection toPixels = isReduced ? toImage.then(Projection::of(toCells)) : toImage;
    const CGRect cellEdges = !isReduced || edges.isInfinite() ? edges : applying(edges, toCells);
    // Pixels that the border cuts are not read if there are whole ones. Their fade comes from the
    // coverage and could otherwise count twice.
    const Area solid = solidPart(edges);

    Recipe recipe;
    recipe.extent = extent;
    recipe.inputs = {isReduced ? reduced(image->clampedToExtent(), across, down) : image};
    recipe.looksAt = [=](const Area& area, std::size_t) {
        const Area around = toPixels.around(area);
        return isReduced ? around : nearest(around, solid);
    };
    // Holds its own copy of the function, so that what is read matches what was announced, even
    // after the recipe has been moved.
    recipe.draw = [=, looksAt = recipe.looksAt](const Area& area, const Sources& from) {
        return sampled(from.read(0, looksAt(area, 0), Form::light), area, toPixels, cellEdges);
    };
    return recipe;
}

// How far a picture reaches into the pixels at its edges.
struct Reach {
    CGAffineTransform toPicture;
    CGSize size;

    double at(int x, int y) const {
        const CGAffineTransform& t = toPicture;
        // The place is in picture units, and the factors below turn distances into pixels of the
        // result. If an unscaled picture begins at 0.5, pixel 0 has place 0 and counts half.
        const CGPoint place = applying(CGPoint{x + 0.5, y + 0.5}, t);
        const double perX = 1 / std::hypot(t.a, t.c), perY = 1 / std::hypot(t.b, t.d);
        const auto part = [](double way) { return std::clamp(way + 0.5, 0.0, 1.0); };
        return part(place.x * perX) * part((size.width - place.x) * perX) * part(place.y * perY) *
               part((size.height - place.y) * perY);
    }
    bool isWhole(const Area& area) const {
        // The region above this bound is convex, so the four corner pixels speak for those
        // between. 0.999 * 255 still rounds to 255, so leaving the blend out gives the same bytes.
        constexpr double nearly = 1 - 1e-3;
        const int right = area.right - 1, bottom = area.bottom - 1;
        return at(area.left, area.top) > nearly && at(right, area.top) > nearly && at(area.left, bottom) > nearly &&
               at(right, bottom) > nearly;
    }
};

// As layers show it.
Recipe shownFilm(const Ref<CGImage>& film, const CGAffineTransform& toFilm, const CGRect& extent) {
    const Reach reach{toFilm, {double(film->width()), double(film->height())}};
    Recipe recipe;
    recipe.extent = extent;
    recipe.paint = [=](const Canvas& canvas) {
        const PictureSource picture(*film, QTransform(toFilm.a, toFilm.b, toFilm.c, toFilm.d, toFilm.tx, toFilm.ty),
                                    {0, 0, film->width(), film->height()}, {});
        // Under whole, opaque pixels nothing shows through, so rows go straight to the canvas.
        // Otherwise they pass through a buffer, are weakened by their reach and are blended over
        // what is there.
        const bool isWhole = !film->hasAlpha() && reach.isWhole(canvas.area);
        std::vector<Pixel> row(std::size_t(canvas.width()));
        for (int y = canvas.area.top; y < canvas.area.bottom; ++y) {
            picture.read(y, canvas.area.left, canvas.area.right, isWhole ? canvas.row(y) : row.data());
            if (isWhole) continue;
            for (int x = canvas.area.left; Pixel & pixel : row)
                pixel = scaled(pixel, Pixel(std::lround(reach.at(x++, y) * 255)));
            blend(CGBlendMode::normal, canvas.row(y), row.data(), row.size());
        }
        return isWhole;
    };
    recipe.draw = drawnBy(recipe.paint);
    return recipe;
}

bool isWhole(double value) {
    // Within this range a float holds whole numbers exactly, and rounding to int cannot overflow.
    // 3.0000004 counts as whole, 3.01 does not.
    return std::fabs(value) < (1 << 24) && std::fabs(value - std::round(value)) < 1e-6;
}

// The same pixels elsewhere: nothing needs to be sampled.
Recipe shifted(const Ref<CIImage>& image, int dx, int dy) {
    Recipe recipe;
    recipe.extent = image->extent().isInfinite() ? image->extent() : image->extent().offsetBy(dx, dy);
    recipe.inputs = {image};
    recipe.effort = Recipe::Effort::none;
    recipe.looksAt = [=](const Area& area, std::size_t) { return area.movedBy(-dx, -dy); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels pixels = from.read(0, area.movedBy(-dx, -dy));
        pixels.move(dx, dy);
        return pixels;
    };
    // Where the image can paint directly, the canvas is moved the other way instead, so that the
    // image keeps its own coordinates.
    if (image->recipe().paint)
        recipe.paint = [=](const Canvas& canvas) { return image->recipe().paint(canvas.movedBy(-dx, -dy)); };
    if (const auto& mask = image->recipe().mask) recipe.mask = {mask->bytes, mask->left + dx, mask->top + dy};
    return recipe;
}

} // namespace

Ref<CIImage> moved(const Ref<CIImage>& image, const CGAffineTransform& transform) {
    // Scaling by 2 and then by 0.5 thus ends as a shift by nothing, with no pixel sampled.
    const auto& earlier = image->recipe().placement;
    const Ref<CIImage> original = earlier ? earlier->image : image;
    const CGAffineTransform t = earlier ? earlier->transform.concatenating(transform) : transform;

    // Checked before the inverse is taken, which does not exist for a determinant of 0. NaN and
    // infinity end as an empty image as well.
    const double determinant = t.a * t.d - t.b * t.c;
    if (!std::isfinite(determinant) || !std::isfinite(t.tx) || !std::isfinite(t.ty) || std::fabs(determinant) < 1e-12)
        return CIImage::empty();
    const CGRect& edges = original->extent();
    if (edges.isEmpty()) return CIImage::empty();

    const bool isShift = t.a == 1 && t.b == 0 && t.c == 0 && t.d == 1 && isWhole(t.tx) && isWhole(t.ty);
    const CGRect extent = edges.isInfinite() ? edges : applying(edges, t);
    Recipe recipe = isShift                   ? shifted(original, int(std::lround(t.tx)), int(std::lround(t.ty)))
                    : original->recipe().film ? shownFilm(original->recipe().film(), t.inverted(), extent)
                                              : projected(original, Projection::of(t.inverted()), extent);
    recipe.placement = {original, t};
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> perspectiveCorrection(const Ref<CIImage>& image, CGPoint topLeft, CGPoint topRight, CGPoint bottomRight,
                                   CGPoint bottomLeft, std::optional<CGSize> size) {
    const auto [width, height] =
        size.value_or(CGSize{std::max(distance(topLeft, topRight), distance(bottomLeft, bottomRight)),
                             std::max(distance(topLeft, bottomLeft), distance(topRight, bottomRight))});

    // The unit square becomes the four corners.
    const CGPoint skew = topLeft - topRight + bottomRight - bottomLeft;
    const CGPoint right = topRight - bottomRight, left = bottomLeft - bottomRight;
    // 0 if the last three corners lie on one line. Then g and h are not finite and the check below
    // turns the part away.
    const double determinant = right.x * left.y - left.x * right.y;
    const double g = (skew.x * left.y - left.x * skew.y) / determinant;
    const double h = (right.x * skew.y - skew.x * right.y) / determinant;
    // All corners must lie before the eye, else the part is no convex one.
    const bool isPart = std::isfinite(g) && std::isfinite(h) && 1 + g > 0 && 1 + h > 0 && 1 + g + h > 0;
    // Callers get null here, not an empty image. From 0.5 on, the rounded sides are at least 1 and
    // can be divided by; NaN fails the comparison.
    if (!isPart || !(width >= 0.5) || !(height >= 0.5)) return nullptr;

    // In the example above, (0, 1) in the unit square gives (2, 4, 2), which divided is (1, 2),
    // the bottom left corner.
    const Projection fromUnit{
        {{{topRight.x - topLeft.x + g * topRight.x, topRight.y - topLeft.y + g * topRight.y, g},
          {bottomLeft.x - topLeft.x + h * bottomLeft.x, bottomLeft.y - topLeft.y + h * bottomLeft.y, h},
          {topLeft.x, topLeft.y, 1}}}};
    // Whole pixels, so that no edge is left half covered.
    const CGRect extent(0, 0, std::round(width), std::round(height));
    const auto toUnit = CGAffineTransform::scale(1 / extent.width(), 1 / extent.height());
    return make<CIImage>(projected(image, Projection::of(toUnit).then(fromUnit), extent));
}

} // namespace filters
