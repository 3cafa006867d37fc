/*
 * Builds the images between two pictures for a given time from 0 to 1: swipes, bars, a flash, a
 * ripple and a turning page. Each function returns the first image up to time 0 or for an
 * unbounded extent, and the target from time 1 on; between them it returns a recipe with both as
 * inputs. The geometry is worked out once, when the recipe is made, and captured by value, so
 * tiles can be drawn independently. Way measures places along a direction, which the swipes and
 * Curl compare with a moving front.
 */
#include "platform/filters/Transitions.h"

#include "platform/filters/Crossfade.h"
#include "platform/filters/EachPixel.h"
#include "platform/filters/Recipe.h"
#include "platform/filters/Sampler.h"
#include "platform/graphics/UIColor.h"

#include <numbers>

namespace filters {

namespace {

// How far a rectangle reaches in a direction.
struct Way {
    Way(const CGRect& rect, double angle)
        : x(float(std::cos(angle)))
        , y(float(std::sin(angle))) {
        // Each axis adds its smaller or larger product by itself, which gives the outermost
        // corners for any angle. A rectangle of 100 by 50 at the origin reaches from 0 to 100 at
        // angle 0, and from -100 to 0 at angle π.
        begin = float(std::min(rect.minX() * x, rect.maxX() * x) + std::min(rect.minY() * y, rect.maxY() * y));
        end = float(std::max(rect.minX() * x, rect.maxX() * x) + std::max(rect.minY() * y, rect.maxY() * y));
    }
    FILTERS_INLINE float along(float px, float py) const { return px * x + py * y; }
    // The same as `along` for an angle a quarter turn further, so its values fit the range of a
    // Way made with that angle.
    FILTERS_INLINE float across(float px, float py) const { return py * x - px * y; }

    float x, y, begin, end;
};

// How much of the target is seen at a place: part(x, y).
template <class Part>
Ref<CIImage> wipe(const Ref<CIImage>& image, const Ref<CIImage>& target, Part part) {
    Recipe recipe;
    recipe.extent = image->extent().union_(target->extent());
    recipe.inputs = {image, target};
    recipe.draw = [part](const Area& area, const Sources& from) {
        Pixels parts(area, Form::light);
        // Only alpha carries the part. It is held here, so the callers may give numbers below 0
        // and above 1.
        eachPlace(parts, [part](float x, float y, Color) { return Color{0, 0, 0, held(part(x, y), 0, 1)}; });
        return crossfade(from, 0, 1, parts);
    };
    return make<CIImage>(std::move(recipe));
}

FILTERS_INLINE Color lit(const Color& c, float light) {
    return {c.red * light, c.green * light, c.blue * light, c.alpha};
}

// For 0…1, good to a thousandth.
FILTERS_INLINE float arcSine(float x) {
    // Beyond 1 the root has no value, so x must be held before the call.
    return std::numbers::pi_v<float> / 2 -
           std::sqrt(1 - x) * (1.5707288f + x * (-0.2121144f + x * (0.0742610f - 0.0187293f * x)));
}

// A page that is flat up to the fold, goes once round half a roll there and then lies upside down.
class Curl {
public:
    // At time 0 the fold is at the near end of the page. At time 1 it is one roll past the far
    // end, so every place is at least a roll behind it and the page is gone. The radius is at
    // least 1 because depths are divided by it.
    Curl(const CGRect& extent, double angle, double radius, double time)
        : page(Area::covering(extent))
        , way(extent, angle)
        , roll(float(std::clamp(radius, 1.0, 1e5)))
        , fold(way.begin + float(time) * (way.end + roll - way.begin)) {}

    // What of the page lies above an area, in its lower and in its upper layer. May be more than needed.
    Area lower(const Area& area) const { return within(area, -longest(area)); }
    Area upper(const Area& area) const {
        Area mirrored;
        for (const int x : {area.left, area.right}) {
            for (const int y : {area.top, area.bottom}) {
                // The upper layer runs backwards, so the area is mirrored at the fold. The bend is
                // left out here and allowed for by `within` afterwards, which takes the largest in
                // the area.
                const float shift = 2 * behind(float(x), float(y)) - pi * roll;
                const CGPoint corner{x + way.x * shift, y + way.y * shift};
                mirrored = mirrored.union_(Area::covering({corner.x - 1, corner.y - 1, 2, 2}));
            }
        }
        return within(mirrored, longest(area));
    }

    Pixels draw(const Area& area, const Sources& from) const {
        const Area lower = this->lower(area), upper = this->upper(area);
        // The corner furthest along the way is the least behind the fold, the opposite one the
        // most. Together they tell whether a tile is touched by the roll at all.
        const float nearest =
            behind(float(way.x > 0 ? area.right : area.left), float(way.y > 0 ? area.bottom : area.top));
        // Here the page is still flat and nothing has been turned over it.
        if (furthest(area) <= 0 && upper.isEmpty()) return from.read(0, area);
        // From two rolls behind the fold on, both the page and its shadow have ended.
        if (nearest >= 2 * roll) return from.read(1, area);

        const auto read = [&](std::size_t input, const Area& part) {
            if (!part.isEmpty()) return from.read(input, part, Form::light);
            // The sampler needs at least one pixel to read. This one counts as opaque so that a
            // layer that is not there does not make the result transparent.
            Pixels unseen = Pixels::clear({0, 0, 1, 1}, Form::light);
            unseen.isOpaque = true;
            return unseen;
        };
        const Pixels front = read(0, lower), back = read(2, upper);
        Pixels result = from.read(1, area, Form::light);
        result.isOpaque = result.isOpaque && front.isOpaque && back.isOpaque;
        const Sampler frontAt(front), backAt(back);
        const auto frontX = float(front.area().left), frontY = float(front.area().top), backX = float(back.area().left),
                   backY = float(back.area().top);
        eachPlace(result, [=, *this](float x, float y, Color ground) {
            const float depth = behind(x, y), sine = held(depth / roll, 0, 1), extra = bend(depth);
            // Both layers follow a half circle. With a roll of 100, the page right at the fold
            // shows its own place below and the one 314 before the fold above; 100 behind the
            // fold, the layers meet at 157 before it.
            const Spot low = spot(x, y, -extra), high = spot(x, y, 2 * depth - pi * roll + extra);
            const float isPage = depth > roll ? 0.0f : 1.0f;
            // The roll is darker where it turns away, and the target lies in its shadow.
            const float shadow = 0.5f * held(2 - depth / roll, 0, 1);
            const Color page = lit(frontAt(low.x - frontX, low.y - frontY), 1 - 0.4f * sine),
                        reverse = lit(backAt(high.x - backX, high.y - backY), 1 - 0.55f * sine * sine);
            // From the bottom up: the target, the part still lying or rising, then the reverse
            // side that has come over it.
            return mixed(mixed(lit(ground, 1 - shadow), page, isPage * low.part), reverse, isPage * high.part);
        });
        return result;
    }

private:
    static constexpr float pi = std::numbers::pi_v<float>;

    // A place on the page, and how far the page reaches there.
    struct Spot {
        float x, y, part;
    };
    FILTERS_INLINE Spot spot(float x, float y, float shift) const {
        const float u = x + way.x * shift, v = y + way.y * shift;
        // Falls from 1 to 0 within one pixel around the border, which smooths the edges of the
        // page even where it is slanting.
        const float across = held(u - float(page.left) + 0.5f, 0, 1) * held(float(page.right) - u + 0.5f, 0, 1),
                    down = held(v - float(page.top) + 0.5f, 0, 1) * held(float(page.bottom) - v + 0.5f, 0, 1);
        return {u, v, across * down};
    }

    // How far the fold is beyond a place.
    FILTERS_INLINE float behind(float x, float y) const { return fold - way.along(x, y); }
    float furthest(const Area& area) const {
        // The bend never shrinks with depth, so its value at this corner holds for the whole area.
        return behind(float(way.x > 0 ? area.left : area.right), float(way.y > 0 ? area.top : area.bottom));
    }
    // By how much the page is longer on the roll than it looks from above.
    FILTERS_INLINE float bend(float depth) const {
        // Beyond a full roll the sine stays at 1 and the bend keeps its largest value. On the flat
        // side there is none.
        const float sine = held(depth / roll, 0, 1);
        return depth > 0 ? (arcSine(sine) - sine) * roll : 0;
    }
    float longest(const Area& area) const { return bend(furthest(area)); }

    // The area and all that lies up to so far along the way, as far as the page reaches.
    Area within(const Area& area, float along) const {
        const float x = way.x * along, y = way.y * along;
        // Rounded outwards, with one more pixel for the neighbours that the sampler mixes in.
        return Area{area.left + int(std::floor(std::min(x, 0.0f))), area.top + int(std::floor(std::min(y, 0.0f))),
                    area.right + int(std::ceil(std::max(x, 0.0f))), area.bottom + int(std::ceil(std::max(y, 0.0f)))}
            .grownBy(1, 1)
            .intersection(page);
    }

    Area page;
    Way way;
    float roll, fold;
};

bool isBounded(const CGRect& rect) {
    // An infinite extent would leave no usable way for a front to travel.
    return !rect.isEmpty() && rect.width() < 1e6 && rect.height() < 1e6;
}

} // namespace

Ref<CIImage> swipeTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, const CGRect& extent, double angle,
                             double width, double time) {
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const Way way(extent, angle);
    // The way is longer by the soft edge, so that the far end is fully covered at time 1. With an
    // extent of 100, a width of 20 and time 0.5 the front is at 60: the target is full up to 40,
    // half seen at 50 and unseen from 60 on.
    const float soft = std::max(float(width), 1.0f), front = way.begin + float(time) * (way.end - way.begin + soft);
    return wipe(image, target, [=](float x, float y) { return (front - way.along(x, y)) / soft; });
}

Ref<CIImage> barsSwipeTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, double angle, double width,
                                 double barOffset, double time) {
    const CGRect& extent = image->extent();
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const Way way(extent, angle), sideways(extent, angle + std::numbers::pi / 2);
    const float bar = std::max(float(width), 1.0f), offset = std::max(float(barOffset), 0.0f);
    // The number of the last bar, counted from 0. Each bar starts `offset` later than the one
    // before, and the front goes that much further so that the last one arrives in time. For 100
    // by 100, bars of 30 and an offset of 10, the front travels 130; half-way, bar 0 is at 65 and
    // bar 3 at 35.
    const float last = std::floor((sideways.end - sideways.begin) / bar);
    const float front = way.begin + float(time) * (way.end - way.begin + last * offset);
    return wipe(image, target, [=](float x, float y) {
        const float number = std::floor((way.across(x, y) - sideways.begin) / bar);
        // The half centres the edge of a bar, one pixel wide, on its front.
        return front - number * offset - way.along(x, y) + 0.5f;
    });
}

Ref<CIImage> flashTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, CGPoint center,
                             const CGRect& extent, const UIColor& color, double time) {
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const auto x0 = float(center.x), y0 = float(center.y), t = float(time),
               radius = float(std::hypot(extent.width(), extent.height()) / 2);
    const Color light{decoded(float(color.red())), decoded(float(color.green())), decoded(float(color.blue())), 1};
    // The light spreads from the centre, covers everything half-way and fades from everywhere.
    const float strength = t < 0.5f ? 2 * t : 2 - 2 * t, part = smoothStep(0.45f, 0.55f, t);
    Recipe recipe;
    recipe.extent = image->extent().union_(target->extent());
    recipe.inputs = {image, target};
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels result = from.read(part < 1 ? 0 : 1, area, Form::light);
        if (0 < part && part < 1) {
            const Pixels other = from.read(1, area, Form::light);
            eachPixel(result, [part](Color a, Color b) { return mixed(a, b, part); }, other);
            result.isOpaque = result.isOpaque && other.isOpaque;
        }
        eachPlace(result, [=](float x, float y, Color c) {
            const float distance = std::sqrt((x - x0) * (x - x0) + (y - y0) * (y - y0)) / radius;
            // At time 0.25 the strength is 0.5, which gives 0.375 at the centre and 0.25 one
            // radius away. At full strength everything within the radius is covered.
            return mixed(c, light, held(strength * strength * (1 + strength * (1 - distance)), 0, 1));
        });
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> rippleTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, CGPoint center,
                              const CGRect& extent, double width, double scale, double time) {
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const auto x0 = float(center.x), y0 = float(center.y), wave = float(std::clamp(width, 1.0, 4096.0)),
               // More would fold the picture over itself.
        bend = float(std::clamp(scale, -wave / 8.0, wave / 8.0));
    const double furthest = std::hypot(std::max(center.x - extent.minX(), extent.maxX() - center.x),
                                       std::max(center.y - extent.minY(), extent.maxY() - center.y));
    // The extra wave lets even the furthest corner be passed completely at time 1.
    const float front = float(time) * (float(furthest) + wave);
    // No pixel is shifted by more than the bend, and the sampler mixes in one neighbour. A wave of
    // 80 allows a bend of 10, so the reach is 11 at most.
    const int reach = int(std::ceil(std::fabs(bend))) + 1;

    Recipe recipe;
    recipe.extent = image->extent().union_(target->extent());
    // Shifted places may lie just outside the extent; clamping gives them the colours of the edge
    // instead of clear ones.
    recipe.inputs = {image->cropped(extent)->clampedToExtent(), target->cropped(extent)->clampedToExtent()};
    recipe.looksAt = [=](const Area& area, std::size_t) { return area.grownBy(reach, reach); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        // Most of the page lies before the wave or behind it.
        const float outside = std::hypot(x0 - held(x0, float(area.left), float(area.right)),
                                         y0 - held(y0, float(area.top), float(area.bottom))),
                    inside = std::hypot(std::max(x0 - float(area.left), float(area.right) - x0),
                                        std::max(y0 - float(area.top), float(area.bottom) - y0));
        if (outside >= front) return from.read(0, area);
        if (inside <= front - wave) return from.read(1, area);

        const Pixels before = from.read(0, area.grownBy(reach, reach), Form::light),
                     after = from.read(1, area.grownBy(reach, reach), Form::light);
        const Sampler earlier(before), later(after);
        const auto left = float(area.left - reach), top = float(area.top - reach);
        Pixels result = Pixels::like(before, area);
        result.isOpaque = before.isOpaque && after.isOpaque;
        eachPlace(result, [=](float x, float y, Color) {
            const float dx = x - x0, dy = y - y0, distance = std::sqrt(dx * dx + dy * dy);
            // 0 at the front of the wave, 1 where it has passed.
            const float passed = held((front - distance) / wave, 0, 1);
            // One full swing, flattened to 0 at both ends so that the wave joins the still picture
            // without a step. A quarter through it is 0.75, half-way 0, at three quarters -0.75.
            const float slope = cosineOf(2 * std::numbers::pi_v<float> * (passed - 0.25f)) * passed * (1 - passed) * 4;
            // Divided by the distance because dx and dy are not of length 1; the lower bound
            // avoids dividing by 0 at the centre.
            const float shift = bend * slope / most(distance, 1);
            const float u = x + dx * shift - left, v = y + dy * shift - top;
            const float shine = 1 + 0.35f * slope;
            return lit(mixed(earlier(u, v), later(u, v), smoothStep(0, 1, passed)), shine);
        });
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> pageCurlTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, const Ref<CIImage>& backside,
                                const CGRect& extent, double angle, double radius, double time) {
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const Curl curl(extent, angle, radius, time);
    Recipe recipe;
    recipe.extent = extent;
    // Without a backside the image itself shows through, mirrored. The order matters: Curl reads
    // the page as 0, the target as 1 and the reverse as 2.
    recipe.inputs = {image, target, backside ? backside : image};
    recipe.looksAt = [=](const Area& area, std::size_t input) {
        // The same functions by which Curl::draw chooses its areas, so planning and reading cannot
        // drift apart.
        return input == 0 ? curl.lower(area) : input == 1 ? area : curl.upper(area);
    };
    recipe.draw = [=](const Area& area, const Sources& from) { return curl.draw(area, from); };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
