/*
 * Turns an image into coarse patterns in two ways. The mosaics map a place to the middle of its
 * cell and sample a reduced copy of the image there, so one lookup stands for many pixels; they
 * differ in the function that finds the middle. The grain and the dots recolour a pixel from its
 * own colour and place. Chance comes from noise on whole-number coordinates, so areas drawn apart
 * agree where they meet.
 */
#include "platform/filters/Mosaics.h"

#include "platform/filters/Noise.h"
#include "platform/filters/Placement.h"
#include "platform/filters/Recolored.h"
#include "platform/filters/Sampler.h"

#include <numbers>

namespace filters {

namespace {

struct Place {
    float x, y;
};

// Every pixel takes the colour around the middle of its cell. `middleOf` counts in cells, from the centre on.
template <class MiddleOf>
Ref<CIImage> mosaic(const Ref<CIImage>& image, CGPoint center, double size, double reach, MiddleOf middleOf) {
    // The negated comparison turns away NaN as well.
    if (!(size >= 1) || image->extent().isEmpty() || !std::isfinite(center.x) || !std::isfinite(center.y)) return image;
    size = std::min({size, 4096.0, 2 * std::max(image->extent().width(), image->extent().height())});
    // The reduced cells are the largest power of two within the size, up to 256: a size of 20
    // gives 4 halvings, cells of 16.
    const int times = std::min(int(std::log2(size)), 8);
    // A middle may lie this far from its pixel. Seeds need a reach of 2, since one in the next
    // square can be almost two squares away.
    const int further = int(std::ceil(size * reach)) + 1;
    const auto cellsAround = [=](const Area& area) {
        // The shift rounds down, for negative numbers too, so a cell that is just begun at the
        // right or bottom is dropped; growing by one takes it in again.
        const Area pixels = area.grownBy(further, further);
        return Area{pixels.left >> times, pixels.top >> times, pixels.right >> times, pixels.bottom >> times}.grownBy(
            1, 1);
    };
    const auto x0 = float(center.x), y0 = float(center.y), scale = float(size), perCell = std::ldexp(1.0f, -times);

    Recipe recipe;
    recipe.extent = image->extent();
    // Going on beyond the edges keeps transparency out of cells that the border cuts.
    recipe.inputs = {reduced(image->clampedToExtent(), times, times)};
    recipe.looksAt = [=](const Area& area, std::size_t) { return cellsAround(area); };
    recipe.looksAgain = true;
    recipe.draw = [=](const Area& area, const Sources& from) {
        const Pixels cells = from.read(0, cellsAround(area), Form::light);
        const Sampler sampler(cells);
        const auto left = float(cells.area().left), top = float(cells.area().top);
        Pixels result = Pixels::like(cells, area);
        eachPlace(result, [=](float x, float y, Color) {
            // With squares of 20 around 0, x = 33.5 is 1.675 cells; the middle 1.5 is pixel 30,
            // which is 30 / 16 = 1.875 in the reduced image.
            const Place middle = middleOf((x - x0) / scale, (y - y0) / scale);
            return sampler((middle.x * scale + x0) * perCell - left, (middle.y * scale + y0) * perCell - top);
        });
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace

Ref<CIImage> pixellate(const Ref<CIImage>& image, CGPoint center, double scale) {
    return mosaic(image, center, scale, 1,
                  [](float x, float y) { return Place{std::floor(x) + 0.5f, std::floor(y) + 0.5f}; });
}

Ref<CIImage> hexagonalPixellate(const Ref<CIImage>& image, CGPoint center, double scale) {
    // The middles of hexagons lie on two grids of rectangles, each in the middle of the other's; the nearer one counts.
    return mosaic(image, center, scale, 1, [](float x, float y) {
        constexpr float tall = std::numbers::sqrt3_v<float>;
        // The place (0.4, 0.3) has a squared distance of 0.25 to (0, 0) on the first grid and 0.33
        // to (0.5, 0.87) on the other, so it goes to the first.
        const float column = std::floor(x + 0.5f), row = std::floor(y / tall + 0.5f) * tall;
        const float otherColumn = std::floor(x) + 0.5f, otherRow = (std::floor(y / tall) + 0.5f) * tall;
        const float distance = (x - column) * (x - column) + (y - row) * (y - row);
        const float otherDistance = (x - otherColumn) * (x - otherColumn) + (y - otherRow) * (y - otherRow);
        return distance < otherDistance ? Place{column, row} : Place{otherColumn, otherRow};
    });
}

Ref<CIImage> crystallize(const Ref<CIImage>& image, CGPoint center, double radius) {
    // One seed somewhere in each square; a splinter is what lies nearest to its seed.
    return mosaic(image, center, radius, 2, [](float x, float y) {
        const float column = std::floor(x), row = std::floor(y);
        Place nearest{column, row};
        float shortest = 1e9f;
        for (int i = 0; i < 9; ++i) {
            const float besideX = column + float(i % 3 - 1), besideY = row + float(i / 3 - 1);
            const std::uint32_t bits = noise(int(besideX), int(besideY));
            const Place seed{besideX + share(bits, 0), besideY + share(bits, 1)};
            const float distance = (x - seed.x) * (x - seed.x) + (y - seed.y) * (y - seed.y);
            // Must come before the shortest distance is updated, as it compares with the old one.
            nearest = distance < shortest ? seed : nearest;
            shortest = least(distance, shortest);
        }
        return nearest;
    });
}

Ref<CIImage> dither(const Ref<CIImage>& image, double intensity, double size) {
    // NaN and negative intensities give no grain; an intensity of 1 gives up to 0.125 either way.
    const float strength = intensity > 0 ? float(std::min(intensity, 10.0)) * 0.25f : 0;
    const auto perPixel = float(1 / size);
    return recoloredByPlace(image, Form::color, [=](float x, float y, Color c) {
        const std::uint32_t bits = noise(int(std::floor(x * perPixel)), int(std::floor(y * perPixel)));
        const float grain = (share(bits, 2) - 0.5f) * strength;
        return Color{c.red + grain, c.green + grain, c.blue + grain, c.alpha};
    });
}

Ref<CIImage> dotScreen(const Ref<CIImage>& image, CGPoint center, double width, double angle, double sharpness) {
    // Widths below 1 and NaN count as 1.
    const double perDot = 2 * std::numbers::pi / (width >= 1 ? width : 1);
    const auto x0 = float(center.x), y0 = float(center.y), cosine = float(std::cos(angle) * perDot),
               sine = float(std::sin(angle) * perDot),
               softness = float(0.02 + 0.25 * (1 - std::clamp(sharpness == sharpness ? sharpness : 1, 0.0, 1.0)));
    return recoloredByPlace(image, Form::color, [=](float x, float y, Color c) {
        const float u = (x - x0) * cosine + (y - y0) * sine, v = (y - y0) * cosine - (x - x0) * sine;
        // Black stays black and white stays white, whatever the softness.
        const float gray = mixed(-softness, 1 + softness, held(luminance(c), 0, 1));
        // 0 in the middle of a dot and 1 midway between four of them, so a brighter gray passes
        // the threshold farther out.
        const float needed = 0.5f - 0.25f * (cosineOf(u) + cosineOf(v));
        const float dot = smoothStep(needed - softness, needed + softness, gray);
        return Color{dot, dot, dot, c.alpha};
    });
}

} // namespace filters
