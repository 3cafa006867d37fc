/*
 * Each filter here wraps a function from one colour to another and hands it to a recolouring
 * helper, together with the form in which it wants its colours. Numbers from callers are limited
 * once, while the filter is made, and captured by value, so the work for a pixel is plain
 * arithmetic. Tone curves are likewise turned into polynomials beforehand. Alpha passes through
 * unchanged except in the matrix filters and the mask, which tell the helper when it changes.
 */
#include "platform/filters/ColorFilters.h"

#include "platform/filters/Recolored.h"

namespace filters {

namespace {

// Numbers from callers may be anything.
float sane(double value, double low, double high, double otherwise = 0) {
    // Only NaN differs from itself, and clamp would let it through. Infinities end at the bounds.
    return float(value == value ? std::clamp(value, low, high) : otherwise);
}

// A curve without overshoots through points from left to right, straight beyond them.
class Curve {
public:
    // Limits the points, finds a slope at each of them and turns the four gaps into cubic
    // polynomials. Points are expected from left to right; one that is not is pushed to the right
    // of its predecessor.
    explicit Curve(std::array<CGPoint, 5> points) {
        std::array<double, 4> widths, rises;
        for (std::size_t i = 0; i < 5; ++i) {
            points[i] = {sane(points[i].x, -10, 10), sane(points[i].y, -10, 10)};
            if (i > 0) {
                // Keeps every width above zero, since it is divided by below: two points at x 0.5
                // end up at 0.5 and 0.501.
                points[i].x = std::max(points[i].x, points[i - 1].x + 1e-3);
                widths[i - 1] = points[i].x - points[i - 1].x;
                rises[i - 1] = (points[i].y - points[i - 1].y) / widths[i - 1];
            }
        }
        // The harmonic mean of the two neighbours keeps a rising curve rising.
        std::array<double, 5> slopes{rises[0], 0, 0, 0, rises[3]};
        // Rises of 1 and 3 give a slope of 1.5. Where the curve turns or runs level the slope is
        // 0, which prevents overshoot and also keeps the division away from a rise of zero.
        for (std::size_t i = 1; i < 4; ++i)
            slopes[i] = rises[i - 1] * rises[i] > 0 ? 2 / (1 / rises[i - 1] + 1 / rises[i]) : 0;

        first = float(points[0].x);
        last = float(points[4].x);
        start = float(points[0].y);
        before = float(slopes[0]);
        after = float(slopes[4]);
        for (std::size_t i = 0; i < 4; ++i) {
            // The coefficients are chosen so that a piece starts with slope in, ends with slope
            // out and climbs exactly rise times width. Pieces therefore join without a step or a
            // kink.
            const double width = widths[i], rise = rises[i], in = slopes[i], out = slopes[i + 1];
            pieces[i] = {float(points[i].x), float(width), float(in), float((3 * rise - 2 * in - out) / width),
                         float((in + out - 2 * rise) / (width * width))};
        }
    }

    // Every piece adds as much as the value has gone through it: no branches.
    FILTERS_INLINE float operator()(float x) const {
        // Starts from the first point's height. The two products are zero between the ends and
        // continue the line with the end slopes outside them.
        float y = start + before * least(x - first, 0) + after * most(x - last, 0);
        for (const Piece& piece : pieces) {
            // A piece already passed adds its full climb and one not yet reached adds 0. With
            // points a quarter apart from 0, x = 0.6 goes through two whole pieces and 0.1 of the
            // third.
            const float way = held(x - piece.begin, 0, piece.width);
            y += way * (piece.linear + way * (piece.square + way * piece.cube));
        }
        return y;
    }

private:
    // The polynomial counts from begin, not from 0.
    struct Piece {
        float begin, width, linear, square, cube;
    };
    std::array<Piece, 4> pieces;
    float first, last, start, before, after;
};

// What a photo effect does with gamma-coded colours, in this order.
struct Look {
    float saturation;
    float contrast;
    Color gain;
    Color lift;
};

Look lookOf(PhotoEffect effect) {
    switch (effect) {
    case PhotoEffect::mono:
        return {0, 0, {1, 1, 1, 1}, {}};
    case PhotoEffect::noir:
        return {0, 1.3f, {1, 1, 1, 1}, {}};
    case PhotoEffect::transfer:
        return {0.85f, 0.25f, {1, 0.92f, 0.78f, 1}, {0.03f, 0.03f, 0.06f, 0}};
    case PhotoEffect::instant:
        return {0.7f, 0.1f, {0.86f, 0.82f, 0.7f, 1}, {0.1f, 0.09f, 0.1f, 0}};
    case PhotoEffect::process:
        return {0.8f, 0.3f, {0.88f, 0.95f, 0.96f, 1}, {0.01f, 0.03f, 0.07f, 0}};
    }
    // For a value that is none of the enumerators: nothing changes.
    return {1, 0, {1, 1, 1, 1}, {}};
}

// Works for both kinds of colour, light or gamma-coded, as the form says. Alpha counts as
// unchanged only if its row takes alpha alone and its bias is exactly 0. The resulting alpha is
// held to 0 to 1, while colours may leave that range.
Ref<CIImage> withMatrix(const Ref<CIImage>& image, const ColorMatrix& matrix, Form form) {
    const bool keepsAlpha = matrix.alpha == ColorMatrix::Vector{0, 0, 0, 1} && matrix.bias[3] == 0;
    const auto work = [matrix](Color c) {
        const auto sum = [&](const ColorMatrix::Vector& take, float added) __attribute__((always_inline)) {
            return take[0] * c.red + take[1] * c.green + take[2] * c.blue + take[3] * c.alpha + added;
        };
        return Color{sum(matrix.red, matrix.bias[0]), sum(matrix.green, matrix.bias[1]),
                     sum(matrix.blue, matrix.bias[2]), held(sum(matrix.alpha, matrix.bias[3]), 0, 1)};
    };
    return recolored(image, form, work, keepsAlpha ? Alpha::stays : Alpha::changes);
}

} // namespace

Ref<CIImage> colorMatrix(const Ref<CIImage>& image, const ColorMatrix& matrix) {
    return withMatrix(image, matrix, Form::lightColor);
}

Ref<CIImage> codedColorMatrix(const Ref<CIImage>& image, const ColorMatrix& matrix) {
    return withMatrix(image, matrix, Form::color);
}

Ref<CIImage> exposureAdjust(const Ref<CIImage>& image, double ev) {
    // One step doubles the light: 1 gives a factor of 2, and -1 gives 0.5. The limit of 100 keeps
    // the power within the range of a float.
    const float factor = std::exp2(sane(ev, -100, 100));
    return recolored(image, Form::light,
                     [factor](Color c) { return Color{c.red * factor, c.green * factor, c.blue * factor, c.alpha}; });
}

Ref<CIImage> toneCurve(const Ref<CIImage>& image, const std::array<CGPoint, 5>& points) {
    return recolored(image, Form::lightColor, [curve = Curve(points)](Color light) {
        // The points refer to gamma-coded values, so light is coded before the curve and turned
        // back afterwards.
        const Color c = seen(light);
        return lightOf(Color{curve(c.red), curve(c.green), curve(c.blue), c.alpha});
    });
}

Ref<CIImage> brightnessCurve(const Ref<CIImage>& image, const Ref<CIImage>& soft,
                             const std::array<CGPoint, 5>& points) {
    return recoloredBeside(soft, image, Form::lightColor, [curve = Curve(points)](Color c, Color around) {
        // Luminance alone takes strong blue for nearly black.
        const auto brightness = [](const Color& c) __attribute__((always_inline)) {
            // Averages luminance with the strongest channel. The lower bound makes the root at
            // least 0.001, so dividing by base further down never meets zero.
            return std::sqrt(most((luminance(c) + most(most(c.red, c.green), c.blue)) / 2, 1e-6f));
        };
        // At strong edges the surroundings say nothing, and would leave a glow.
        const float own = brightness(c), other = brightness(around);
        // Full up to a difference of 0.1 and gone from 0.35 on. The surroundings then make up at
        // most 80 percent of the base.
        const float likeness = 1 - smoothStep(0.1f, 0.35f, std::fabs(own - other));
        const float base = mixed(own, other, 0.8f * likeness);
        // The curve works on roots of light, so its change is squared for light itself: a base of
        // 0.5 raised to 0.6 gives 1.2 and a factor of 1.44. One factor for all three channels
        // keeps their proportions.
        const float change = curve(base) / base, factor = change * change;
        return Color{c.red * factor, c.green * factor, c.blue * factor, c.alpha};
    });
}

Ref<CIImage> highlightShadowAdjust(const Ref<CIImage>& image, double highlightAmount, double shadowAmount) {
    // Highlights are neutral at 1, also when the amount is not a number; after the subtraction
    // both run from -1 to 1 around 0.
    const float highlights = sane(highlightAmount, 0, 2, 1) - 1, shadows = sane(shadowAmount, -1, 1);
    return recolored(image, Form::lightColor, [highlights, shadows](Color c) {
        // Both bulges are so low that darker colours never overtake brighter ones.
        const float t = std::sqrt(held(luminance(c), 0, 1)), rest = 1 - t;
        // The shadow part is strongest near black and the highlight part at t = 0.5; both vanish
        // at white. Shadows of 1 give a change of nearly 1.9 in the darkest places, a factor of
        // about 3.6.
        const float change = 1 + 0.9f * rest * (shadows * rest + highlights * t), factor = change * change;
        return Color{c.red * factor, c.green * factor, c.blue * factor, c.alpha};
    });
}

Ref<CIImage> vibrance(const Ref<CIImage>& image, double amount) {
    return recolored(image, Form::lightColor, [strength = sane(amount, -1, 1)](Color c) {
        const float highest = most(most(c.red, c.green), c.blue), lowest = least(least(c.red, c.green), c.blue);
        // 1 for greys and 0 for full colours, so pale colours change most. For (0.8, 0.6, 0.6) it
        // is 0.75, and an amount of 1 moves the channels 1.75 times as far from grey. The lower
        // bound avoids dividing by zero in black.
        const float paleness = 1 - held((highest - lowest) / most(highest, 1e-4f), 0, 1);
        const float gray = luminance(c), factor = 1 + strength * paleness;
        return Color{mixed(gray, c.red, factor), mixed(gray, c.green, factor), mixed(gray, c.blue, factor), c.alpha};
    });
}

Ref<CIImage> vignette(const Ref<CIImage>& image, double intensity, double radius) {
    const CGRect& extent = image->extent();
    const float strength = sane(intensity, -1e3, 1e3) * sane(radius, 0, 1e3);
    // Without finite edges there are no corners to measure from, and a strength of 0 would change
    // nothing.
    if (extent.isInfinite() || extent.isEmpty() || strength == 0) return image;
    // The reciprocal of half the diagonal squared: for 60 by 80 that is 4 / 10000, and a corner at
    // 30 and 40 from the middle gets 2500 times it.
    const auto middleX = float(extent.midX()), middleY = float(extent.midY()),
               perSquare = float(4 / (extent.width() * extent.width() + extent.height() * extent.height()));
    return recoloredByPlace(image, Form::light, [=](float x, float y, Color c) {
        // 1 in the corners.
        const float distance = ((x - middleX) * (x - middleX) + (y - middleY) * (y - middleY)) * perSquare;
        // The distance is already a square, so the darkening grows with its fourth power. At
        // strength 1 the corners keep half their light and places halfway there about 96 percent.
        // A negative strength brightens.
        const float factor = twoToThe(-strength * distance * distance);
        return Color{c.red * factor, c.green * factor, c.blue * factor, c.alpha};
    });
}

Ref<CIImage> photoEffect(const Ref<CIImage>& image, PhotoEffect effect) {
    return recolored(image, Form::color, [look = lookOf(effect)](Color c) {
        const float gray = luminance(c);
        const auto channel = [&](float value, float gain, float lift) __attribute__((always_inline)) {
            const float muted = held(mixed(gray, value, look.saturation), 0, 1);
            // An S-curve that leaves 0, 0.5 and 1 in place. A contrast above 1 goes beyond it:
            // with 1.3, a value of 0.25 becomes about 0.13.
            const float steep = muted * muted * (3 - 2 * muted);
            return lift + gain * mixed(muted, steep, look.contrast);
        };
        return Color{channel(c.red, look.gain.red, look.lift.red), channel(c.green, look.gain.green, look.lift.green),
                     channel(c.blue, look.gain.blue, look.lift.blue), c.alpha};
    });
}

Ref<CIImage> sepiaTone(const Ref<CIImage>& image, double intensity) {
    return recolored(image, Form::color, [part = sane(intensity, 0, 1)](Color c) {
        const float gray = 0.3f * c.red + 0.59f * c.green + 0.11f * c.blue;
        return mixed(c, Color{1.12f * gray, 0.93f * gray, 0.7f * gray, c.alpha}, part);
    });
}

Ref<CIImage> colorPosterize(const Ref<CIImage>& image, double levels) {
    // Six levels make five steps, so 0.33 goes to 0.4. At least two levels remain, so steps is
    // never 0.
    return recolored(image, Form::color, [steps = std::round(sane(levels, 2, 256, 2)) - 1](Color c) {
        const auto nearest = [&](float value) __attribute__((always_inline)) {
            return std::floor(held(value, 0, 1) * steps + 0.5f) / steps;
        };
        return Color{nearest(c.red), nearest(c.green), nearest(c.blue), c.alpha};
    });
}

Ref<CIImage> minimumComponent(const Ref<CIImage>& image) {
    return recolored(image, Form::light, [](Color c) {
        const float lowest = least(least(c.red, c.green), c.blue);
        return Color{lowest, lowest, lowest, c.alpha};
    });
}

Ref<CIImage> maskToAlpha(const Ref<CIImage>& image) {
    const auto work = [](Color c) {
        const float gray = luminance(c);
        // Equal numbers in all four are white at an alpha of gray, as painted colours are
        // multiplied by alpha. Clear places of the input come in as black and stay clear.
        return Color{gray, gray, gray, gray};
    };
    return recolored(image, Form::painted, work, Alpha::changes);
}

} // namespace filters
