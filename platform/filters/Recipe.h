#pragma once

#include "platform/filters/CIImage.h"
#include "platform/filters/Canvas.h"
#include "platform/filters/Pixels.h"

#include <QImage>

#include <functional>
#include <optional>
#include <vector>

namespace filters {

class Rendering;
struct Recipe;

// What a step makes its pixels from.
class Sources {
public:
    Sources(const Recipe& recipe, const Rendering& rendering, Form wanted)
        : wanted(wanted)
        , recipe(recipe)
        , rendering(rendering) {}

    // What the pixels will be turned into: a step that can give this at once spares the work.
    const Form wanted;

    // Clear where the input has nothing. Without a form, in the one that the input has.
    Pixels read(std::size_t input, const Area& area) const;
    Pixels read(std::size_t input, const Area& area, Form form) const;
    // On all cores, for steps that work at once.
    Pixels readAll(std::size_t input, const Area& area, Form form) const;

private:
    const Recipe& recipe;
    const Rendering& rendering;
};

// How an image comes about. Every filter is a function that returns an image with one of these, or with several that
// build on one another.
struct Recipe {
    CGRect extent;
    std::vector<Ref<CIImage>> inputs;

    // Draws a part of the extent, in whatever form the step has it. Steps run side by side.
    std::function<Pixels(const Area&, const Sources&)> draw;

    // Puts a part of the extent over what is there, in the bytes of bitmaps, and tells whether nothing of that is left.
    // Pictures that are only placed, cut out and laid over each other can do that; it is many times faster than
    // numbers.
    std::function<bool(const Canvas&)> paint;

    // What the step looks at of an input in order to draw an area. By default the same pixels.
    std::function<Area(const Area&, std::size_t input)> looksAt;
    // Neighbouring tiles look at the same pixels: better work them out beforehand.
    bool looksAgain = false;

    enum class Effort {
        none,    // hands on what others made; never kept
        inTiles, // kept only if several steps look at it
        atOnce,  // draws all that is asked for in one call, on all cores by itself
    };
    Effort effort = Effort::inTiles;

    // Set for a moved image, so that moving it again samples the original only once.
    struct Placement {
        Ref<CIImage> image;
        CGAffineTransform transform;
    };
    std::optional<Placement> placement;

    // A picture of a film as it is stored. Moving it works in bytes, too, as layers do.
    std::function<Ref<CGImage>()> film;

    // A mask of bytes, and where its top left corner lies.
    struct Mask {
        QImage bytes;
        int left, top;
    };
    std::optional<Mask> mask;
};

// As far as the image reaches into the canvas. It must be one that paints.
inline bool paint(const CIImage& image, const Canvas& canvas) {
    const Canvas covered = canvas.part(Area::covering(image.extent()));
    return !covered.area.isEmpty() && image.recipe().paint(covered) && covered.area == canvas.area;
}

// The numbers of what is painted in bytes.
inline auto drawnBy(std::function<bool(const Canvas&)> paint) {
    return [paint = std::move(paint)](const Area& area, const Sources& from) {
        std::vector<Pixel> bytes(std::size_t(area.width()) * std::size_t(area.height()));
        const bool isOpaque = paint({area, bytes.data(), area.width()});
        Pixels pixels(area, isOpaque && isLight(from.wanted) ? Form::light : Form::painted);
        pixels.readBytes(bytes.data(), area.width(), !isOpaque);
        return pixels;
    };
}

} // namespace filters
