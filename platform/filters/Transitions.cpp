#include "platform/filters/Transitions.h"

#include "platform/filters/EachPixel.h"
#include "platform/filters/Parallel.h"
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
        begin = float(std::min(rect.minX() * x, rect.maxX() * x) + std::min(rect.minY() * y, rect.maxY() * y));
        end = float(std::max(rect.minX() * x, rect.maxX() * x) + std::max(rect.minY() * y, rect.maxY() * y));
    }
    FILTERS_INLINE float along(float px, float py) const { return px * x + py * y; }
    FILTERS_INLINE float across(float px, float py) const { return py * x - px * y; }

    float x, y, begin, end;
};

// work(x, y, pixel of the image, pixel of the target)
template <class Work>
Ref<CIImage> transition(const Ref<CIImage>& image, const Ref<CIImage>& target, Work work) {
    Recipe recipe;
    recipe.extent = image->extent().union_(target->extent());
    recipe.inputs = {image, target};
    recipe.draw = [work](const Area& area, const Sources& from) {
        Pixels result = from.read(0, area, Form::light);
        const Pixels other = from.read(1, area, Form::light);
        result.isOpaque = result.isOpaque && other.isOpaque;
        eachPlace(result, work, other);
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

// A place on the page, and how far the page reaches there.
struct Spot {
    float x, y, part;
};

FILTERS_INLINE Color lit(const Color& c, float light) {
    return {c.red * light, c.green * light, c.blue * light, c.alpha};
}

// For 0…1, good to a thousandth.
FILTERS_INLINE float arcSine(float x) {
    return std::numbers::pi_v<float> / 2 -
           std::sqrt(1 - x) * (1.5707288f + x * (-0.2121144f + x * (0.0742610f - 0.0187293f * x)));
}

bool isBounded(const CGRect& rect) {
    return !rect.isEmpty() && rect.width() < 1e6 && rect.height() < 1e6;
}

} // namespace

Ref<CIImage> swipeTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, const CGRect& extent, double angle,
                             double width, double time) {
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const Way way(extent, angle);
    const float soft = std::max(float(width), 1.0f), front = way.begin + float(time) * (way.end - way.begin + soft);
    return transition(image, target, [=](float x, float y, Color from, Color to) {
        return mixed(from, to, held((front - way.along(x, y)) / soft, 0, 1));
    });
}

Ref<CIImage> barsSwipeTransition(const Ref<CIImage>& image, const Ref<CIImage>& target, double angle, double width,
                                 double barOffset, double time) {
    const CGRect& extent = image->extent();
    if (!(time > 0) || !isBounded(extent)) return image;
    if (time >= 1) return target;
    const Way way(extent, angle), sideways(extent, angle + std::numbers::pi / 2);
    const float bar = std::max(float(width), 1.0f), offset = std::max(float(barOffset), 0.0f);
    const float last = std::floor((sideways.end - sideways.begin) / bar);
    const float front = way.begin + float(time) * (way.end - way.begin + last * offset);
    return transition(image, target, [=](float x, float y, Color from, Color to) {
        const float number = std::floor((way.across(x, y) - sideways.begin) / bar);
        return mixed(from, to, held(front - number * offset - way.along(x, y) + 0.5f, 0, 1));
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
    return transition(image, target, [=](float x, float y, Color from, Color to) {
        const float distance = std::sqrt((x - x0) * (x - x0) + (y - y0) * (y - y0)) / radius;
        const float glow = held(strength * strength * (1 + strength * (1 - distance)), 0, 1);
        const Color picture = mixed(from, to, part);
        return mixed(picture, light, glow);
    });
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
    const float front = float(time) * (float(furthest) + wave);
    const int reach = int(std::ceil(std::fabs(bend))) + 1;

    Recipe recipe;
    recipe.extent = image->extent().union_(target->extent());
    recipe.inputs = {image->cropped(extent)->clampedToExtent(), target->cropped(extent)->clampedToExtent()};
    recipe.looksAt = [=](const Area& area, std::size_t) { return area.grownBy(reach, reach); };
    recipe.draw = [=](const Area& area, const Sources& from) {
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
            const float slope = cosineOf(2 * std::numbers::pi_v<float> * (passed - 0.25f)) * passed * (1 - passed) * 4;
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
    const Way way(extent, angle);
    const float roll = float(std::clamp(radius, 1.0, 1e5)), pi = std::numbers::pi_v<float>;
    // The page is flat up to here, then goes once round half a roll and lies upside down.
    const float fold = way.begin + float(time) * (way.end + roll - way.begin);
    const Area all = Area::covering(extent);

    Recipe recipe;
    recipe.extent = extent;
    recipe.inputs = {image, target, backside ? backside : image};
    recipe.effort = Recipe::Effort::atOnce;
    recipe.looksAt = [=](const Area&, std::size_t) { return all; };
    recipe.draw = [=](const Area& area, const Sources& from) {
        const Pixels front = from.readAll(0, all, Form::light), below = from.readAll(1, all, Form::light),
                     back = from.readAll(2, all, Form::light);
        const Sampler frontAt(front), belowAt(below), backAt(back);
        const auto left = float(all.left), top = float(all.top), right = float(all.right), bottom = float(all.bottom);
        Pixels result(area, Form::light);
        inTiles(area, area.width(), 16, [&](const Area& tile) {
            Pixels part(tile, Form::light);
            eachPlace(part, [=](float x, float y, Color) {
                const float behind = fold - way.along(x, y);
                // What of the page lies above this place, after so much of it has gone round the roll.
                const auto follow = [&](float length) __attribute__((always_inline)) {
                    const float u = x + way.x * (behind - length), v = y + way.y * (behind - length);
                    const float isThere = held(u - left + 0.5f, 0, 1) * held(right - u + 0.5f, 0, 1) *
                                          held(v - top + 0.5f, 0, 1) * held(bottom - v + 0.5f, 0, 1);
                    return Spot{u - left, v - top, behind > roll ? 0 : isThere};
                };
                const float sine = held(behind / roll, 0, 1), rise = arcSine(sine) * roll;
                const bool isRolled = behind > 0;
                const Spot lower = follow(isRolled ? rise : behind),
                           upper = follow(pi * roll - (isRolled ? rise : behind));

                // The roll is darker where it turns away, and the target lies in its shadow.
                const float shadow = 0.5f * held(2 - behind / roll, 0, 1);
                const Color ground = lit(belowAt(x - left, y - top), 1 - shadow),
                            page = lit(frontAt(lower.x, lower.y), 1 - 0.4f * sine),
                            reverse = lit(backAt(upper.x, upper.y), 1 - 0.55f * sine * sine);
                return mixed(mixed(ground, page, lower.part), reverse, upper.part);
            });
            result.copy(part);
        });
        result.isOpaque = front.isOpaque && below.isOpaque && back.isOpaque;
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
